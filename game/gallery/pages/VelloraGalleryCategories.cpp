#include "game/gallery/pages/VelloraGalleryCategories.h"

#include <algorithm>

#include "game/player/statistics/GameStatistics.h"

namespace Game {

using Engine::DateTime;

DESCRIBED(VelloraGalleryCategories)
DESCRIBED(VelloraGalleryDaily)

void VelloraGalleryCategories::Show() {
    VelloraGalleryWithTags::Show();
    UpdateNotifications();
}

std::vector<const GalleryTagDescription*> VelloraGalleryCategories::GetGalleryTagDescription() const {
    std::vector<const Entry*> entries;
    for (const Entry& entry : GalleryManager::Instance()->GalleryDescriptions())
        if (entry.collectionType == CollectionType::Category || entry.collectionType == CollectionType::Popular)
            entries.push_back(&entry);
    return entries;
}

const GalleryTagDescription& VelloraGalleryCategories::GetDefaultDescription() const {
    const Entry& all = FirstEntry(CollectionType::Popular);
    auto tags = GetGalleryTagDescription();
    return all.galleryMatcher || tags.empty() ? all : *tags.front();
}

static int IndexOf(const GalleryArtwork& picture) {
    auto facts = picture.GetValue<StateData>();
    return facts ? facts->default_index : 0;
}

DynamicScrollInfo VelloraGalleryCategories::CreateScrollFillInfo(const Entry& description) {
    auto gallery = GalleryManager::Instance();
    DynamicScrollInfo info = VelloraGalleryWithTags::CreateScrollFillInfo(description);
    // What starts out as new isn't shown before its first day; the others have hung here all the while.
    std::unordered_set<Artwork> future, known;
    DateTime today = DateTime::Now();
    gallery->ForEachDay([&](const Artwork& artwork, const CalendarData& day) {
        (day.CompareDates(today) > 0 ? future : known).insert(artwork);
    });
    std::erase_if(info.descriptions, [&](const GalleryArtwork& picture) {
        auto facts = picture.GetValue<StateData>();
        return facts && facts->isNew && future.contains(*picture.artwork) && !known.contains(*picture.artwork);
    });
    if (description.collectionType != CollectionType::Popular) return info;
    std::stable_sort(info.descriptions.begin(), info.descriptions.end(),
        [](const GalleryArtwork& a, const GalleryArtwork& b) { return IndexOf(a) < IndexOf(b); });
    auto daily = gallery->CurrentDayArtwork();
    if (GameStats().SessionsAfterFirstTutorial > 0 && daily) {
        auto begin = info.descriptions.begin(), own = std::find(begin, info.descriptions.end(), *daily);
        if (own == info.descriptions.end())
            info.descriptions.insert(begin, *daily);
        else
            std::rotate(begin, own, own + 1); // it hangs there all the year
    }
    return info;
}

std::vector<const GalleryTagDescription*> VelloraGalleryDaily::GetGalleryTagDescription() const {
    auto hasBegun = [today = DateTime::Now()](const std::shared_ptr<Artwork>& artwork) {
        auto day = artwork->GetValue<CalendarData>();
        return day && day->CompareDates(today) <= 0;
    };
    std::vector<const Entry*> months;
    for (const Entry& entry : GalleryManager::Instance()->GalleryDescriptions()) {
        if (entry.collectionType != CollectionType::Daily || !entry.artworkCollection) continue;
        const auto& artworks = entry.artworkCollection->Artworks();
        if (std::any_of(artworks.begin(), artworks.end(), hasBegun)) months.insert(months.begin(), &entry);
    }
    return months;
}

DynamicScrollInfo VelloraGalleryDaily::CreateScrollFillInfo(const Entry& description) {
    DynamicScrollInfo info;
    const auto* daily = GalleryManager::Instance()->GetArtworksByType(CollectionType::Daily);
    // Pictures are compared by their days, since one may come twice in a month.
    std::unordered_set<const Artwork*> allowed;
    if (daily)
        for (const GalleryArtwork& picture : *daily) allowed.insert(picture.artwork.get());
    for (const GalleryArtwork& picture : GalleryManager::Instance()->GetArtworksByMatcher(description.galleryMatcher))
        if (allowed.erase(picture.artwork.get())) info.descriptions.insert(info.descriptions.begin(), picture);
    return info;
}

const GalleryTagDescription& VelloraGalleryDaily::GetDefaultDescription() const {
    auto months = GetGalleryTagDescription();
    return months.empty() ? FirstEntry(CollectionType::Daily) : *months.front();
}

}
