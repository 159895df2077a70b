#include "game/pictures/GalleryManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "game/common/GameNames.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/AnalyticsStatistics.h"
#include "game/player/statistics/CommonStatistics.h"
#include "game/player/statistics/GameStatistics.h"

namespace Game {

using Engine::DateTime;
using GameFramework::Core::StorageManager;

DESCRIBED(GalleryManager)

// Each collection has an achievement of its own, whose id is this with the collection's after it.
static constexpr const char* CategoryKey = "CompleteArtworksOfCategory";
static constexpr double HoursAsNew = 24;

void GalleryManager::OnApplicationPause(bool isPaused) {
    if (isPaused) StorageManager::Instance().Save();
}

void GalleryManager::Initialize() {
    const auto& settings = *gallerySettings;
    entries.assign(settings.GalleryTagDescriptions().begin(), settings.GalleryTagDescriptions().end());
    artworkCollections.clear();
    Calendar::Pictures artworksByName;
    for (const Entry& entry : entries) {
        if (!entry.artworkCollection) continue;
        artworkCollections.push_back(entry.artworkCollection);
        auto artworks = entry.artworkCollection->Artworks();
        std::erase_if(artworks, [this](const auto& artwork) { return !Prepare(*artwork); });
        for (const auto& artwork : artworks) artworksByName.emplace(artwork->Name(), artwork);
        entry.artworkCollection->SetArtworks(std::move(artworks));
    }
    std::erase_if(entries, [this](const Entry& entry) {
        bool isTag =
            entry.collectionType == CollectionType::Category || entry.collectionType == CollectionType::Popular;
        return isTag && GetArtworksByMatcher(entry.galleryMatcher).empty();
    });
    if (artworksByName.empty()) throw Engine::InvalidDataError("There are no pictures.");
    calendar = calendarSettings
        ? Calendar(calendarSettings, std::move(artworksByName), settings.DailyTag(), CommonStats().FirstLaunchTime())
        : Calendar();
    UpdateDictionary();
    CheckNewArtworks();
    CheckCategoriesAchievement();
}

bool GalleryManager::Prepare(Artwork& artwork) {
    if (meshesByNames.contains(artwork.Name())) return true;
    auto picture = artwork.GetValue<MeshData>();
    auto mesh = picture ? picture->Mesh() : Engine::Ref<Engine::Mesh>();
    if (!mesh) {
        Engine::Log::Warning("The picture '" + artwork.Name() + "' can't be used and isn't in the gallery.");
        return false;
    }
    meshesByNames[artwork.Name()] = mesh;
    if (auto state = artwork.GetValue<SerializedStateData>()) {
        state->FitTo(*mesh);
        ApplyMeshProgress(*mesh, state->Progress);
    }
    return true;
}

Engine::Ref<Engine::Mesh> GalleryManager::MeshByName(const std::string& artworkName) const {
    auto found = meshesByNames.find(artworkName);
    return found == meshesByNames.end() ? Engine::Ref<Engine::Mesh>() : found->second;
}

void GalleryManager::ApplyMeshProgress(Engine::Mesh& mesh, const std::vector<float>& progress) {
    auto normals = mesh.Normals();
    for (std::size_t i = 0; i < progress.size() && i * 3 + 3 <= normals.size(); i++)
        for (std::size_t corner = i * 3; corner < i * 3 + 3; corner++) normals[corner].z = progress[i];
    mesh.SetNormals(std::move(normals));
}

const GalleryManager::Pictures* GalleryManager::GetArtworksByType(CollectionType type) const {
    auto found = artworksByType.find(type);
    return found == artworksByType.end() ? nullptr : &found->second;
}

GalleryManager::Pictures GalleryManager::GetArtworksByMatcher(Engine::Ref<GalleryMatcher> matcher) {
    if (!matcher) return {};
    auto [cached, isNew] = artworksByMatcher.try_emplace(matcher);
    if (isNew)
        for (const auto& collection : artworkCollections)
            if (matcher->Match(collection->Tags()))
                for (const auto& artwork : collection->Artworks())
                    cached->second.push_back({artwork, collection->Tags()});
    return cached->second;
}

GalleryManager::Pictures GalleryManager::KnownPictures() const {
    Pictures pictures;
    std::unordered_set<std::string> names;
    if (calendarSettings)
        for (const auto& feast : calendarSettings->Feasts()) names.insert(feast.picture);
    for (auto type : {CollectionType::AllCategories, CollectionType::Daily})
        if (const auto* list = GetArtworksByType(type))
            for (const GalleryArtwork& picture : *list)
                if (names.insert(picture.artwork->Name()).second) pictures.push_back(picture);
    return pictures;
}

void GalleryManager::UpdateDictionary() {
    for (Entry& month : calendar.NewMonths()) {
        artworkCollections.push_back(month.artworkCollection);
        entries.push_back(std::move(month));
    }
    for (auto& [type, list] : artworksByType) list.clear(); // some hold the lists themselves
    artworksByMatcher.clear();
    for (const Entry& entry : GalleryDescriptions()) {
        Pictures pictures = GetArtworksByMatcher(entry.galleryMatcher);
        if (entry.collectionType == CollectionType::Daily) PrepareDaily(pictures);
        if (entry.collectionType == CollectionType::MyWorks) PrepareMyWorks(pictures);
        auto& list = artworksByType[entry.collectionType];
        pictures.insert(pictures.end(), list.begin(), list.end());
        list = std::move(pictures);
    }
}

void GalleryManager::ForEachDay(const std::function<void(const Artwork&, const CalendarData&)>& call) const {
    for (const Entry& entry : entries)
        if (entry.collectionType == CollectionType::Daily && entry.artworkCollection)
            for (const auto& artwork : entry.artworkCollection->Artworks())
                if (auto day = artwork->GetValue<CalendarData>()) call(*artwork, *day);
}

// The days that haven't come yet stay a surprise.
void GalleryManager::PrepareDaily(Pictures& pictures) {
    DateTime now = DateTime::Now();
    std::erase_if(pictures, [&](const GalleryArtwork& picture) {
        auto date = picture.GetValue<CalendarData>();
        return date && date->CompareDates(now) > 0;
    });
}

// Pictures in progress come before finished ones, and among both the newest begun comes first.
void GalleryManager::PrepareMyWorks(Pictures& pictures) {
    std::unordered_set<std::string> known;
    std::erase_if(pictures, [&](const GalleryArtwork& picture) {
        auto state = picture.GetValue<SerializedStateData>();
        return !state || !state->isEdited || !known.insert(picture.artwork->Name()).second;
    });
    std::stable_sort(pictures.begin(), pictures.end(), [](const auto& a, const auto& b) {
        auto first = a.template GetValue<SerializedStateData>(), second = b.template GetValue<SerializedStateData>();
        return first->isCompleted != second->isCompleted ? second->isCompleted
                                                         : first->startedDate > second->startedDate;
    });
}

void GalleryManager::CheckNewArtworks() {
    auto today = CurrentDayArtwork();
    if (today) {
        auto state = today->GetValue<SerializedStateData>();
        if (!state) state = SerializedStateData::Create(*today->artwork);
        state->isNew = true;
        // The same picture may have been seen on an earlier day of its own.
        if (state->shownAsNewDate.Date() != DateTime::Today()) {
            state->isShown = false;
            state->shownAsNewDate = DateTime::Maximum();
        }
    }
    newCategoriesId.clear();
    newArtworksByCategories.clear();
    for (const auto& collection : artworkCollections) {
        if (!collection || collection->Name() == "Popular") continue;
        for (const auto& artwork : collection->Artworks()) {
            auto facts = artwork->GetValue<StateData>();
            if (!facts) {
                Engine::Log::Information("No facts about the picture " + artwork->Name());
                continue;
            }
            auto state = artwork->GetValue<SerializedStateData>();
            if (!state && facts->isNew) {
                state = SerializedStateData::Create(*artwork);
                state->isNew = true;
            }
            if (!state || !state->isNew) continue;
            // A picture of the gallery is new on its day, and an old friend afterwards.
            bool hasItsDay = facts->isNew || (today && today->artwork->Name() == artwork->Name());
            bool wasSeen =
                state->shownAsNewDate != DateTime::Maximum() && state->shownAsNewDate.Age().TotalHours() > HoursAsNew;
            state->isNew = hasItsDay && !wasSeen;
            if (!state->isNew) continue;
            if (state->isShown || !IsNew(*artwork)) continue;
            newCategoriesId.insert(collection->InstanceId());
            newArtworksByCategories[collection->InstanceId()].insert(*artwork);
        }
    }
    StorageManager::Instance().SaveInBackground();
}

bool GalleryManager::IsNew(const Artwork& artwork) {
    auto state = artwork.GetValue<SerializedStateData>();
    if (!state || !state->isNew || state->isEdited || state->isCompleted) return false;
    // What hangs in the gallery all the year is nothing new there on its day.
    auto date = artwork.GetValue<CalendarData>();
    auto facts = artwork.GetValue<StateData>();
    return date ? date->CompareDates(DateTime::Now()) == 0 : facts && facts->isNew;
}

bool GalleryManager::MarkShown(Artwork& artwork) {
    auto state = artwork.GetValue<SerializedStateData>();
    if (!state) state = SerializedStateData::Create(artwork);
    if (std::exchange(state->isShown, true)) return false;
    state->shownAsNewDate = DateTime::Now();
    auto watched = newCategoriesId;
    CheckNewArtworks();
    std::erase_if(watched, [this](int collection) { return newCategoriesId.contains(collection); });
    for (int collection : watched) OnAllNewWatchedInCategory(collection);
    return true;
}

void GalleryManager::MarkAllShown(int collection) {
    auto found = newArtworksByCategories.find(collection);
    if (found == newArtworksByCategories.end()) return;
    for (Artwork artwork : std::unordered_set(found->second)) MarkShown(artwork);
}

std::optional<GalleryArtwork> GalleryManager::CurrentDayArtwork() const {
    DateTime now = DateTime::Now();
    for (const Entry& entry : entries)
        if (entry.collectionType == CollectionType::Daily && entry.artworkCollection)
            for (const auto& artwork : entry.artworkCollection->Artworks())
                if (auto day = artwork->GetValue<CalendarData>(); day && day->CompareDates(now) == 0)
                    return GalleryArtwork{artwork, entry.artworkCollection->Tags()};
    return {};
}

const GalleryManager::Entry* GalleryManager::FirstEntry(CollectionType type) const {
    for (const Entry& entry : GalleryDescriptions())
        if (entry.collectionType == type) return &entry;
    return nullptr;
}

using Names = std::unordered_set<std::string>;

static Names FinishedOf(const ArtworkCollection& collection) {
    Names finished;
    for (const auto& artwork : collection.Artworks())
        if (auto state = artwork->GetValue<SerializedStateData>(); state && state->WasEverFinished())
            finished.insert(artwork->Name());
    return finished;
}

void GalleryManager::CheckCategoriesAchievement() {
    auto achievements = AchievementsManager::Instance();
    std::vector<int> counts;   // of each category
    Names finished, tutorials; // a picture may hang in several collections, and has its days besides
    int finishedCollections = 0;
    for (const Entry& entry : entries) {
        if (!entry.artworkCollection) continue;
        const ArtworkCollection& collection = *entry.artworkCollection;
        Names names = FinishedOf(collection);
        if (entry.collectionType == CollectionType::Category) {
            counts.push_back(static_cast<int>(names.size()));
            achievements->RaiseProgress(CategoryKey + collection.Tags().CollectionId(), counts.back());
            finishedCollections += counts.back() == static_cast<int>(collection.Artworks().size());
        }
        (entry.collectionType == CollectionType::Tutorial ? tutorials : finished).merge(names);
    }
    std::erase_if(finished, [&](const std::string& name) { return tutorials.contains(name); });
    int count = static_cast<int>(finished.size()), all = count + static_cast<int>(tutorials.size());
    achievements->RaiseProgress(AchievementCategory::Artwork, count);
    int pieces = 0;
    for (const auto& [name, mesh] : meshesByNames)
        if (auto state = Artwork(name).GetValue<SerializedStateData>())
            pieces += static_cast<int>(state->History.size());
    achievements->RaiseProgress(AchievementCategory::Polygon, pieces);
    if (GameStats().CompletedArtworks() < all) GameStats().SetCompletedArtworks(all);
    if (counts.empty()) return;
    achievements->RaiseProgress(AchievementCategory::InEachGallery, *std::min_element(counts.begin(), counts.end()));
    AnalyticsStats().SetUserProperty(UserProperties::TotalCollections, std::to_string(finishedCollections));
}

}
