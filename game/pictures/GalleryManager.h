#pragma once

#include <deque>
#include <functional>
#include <unordered_map>
#include <unordered_set>

#include "engine/core/Event.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "game/pictures/Calendar.h"

namespace Game {

// The gallery's pages, in the order of their buttons.
ENUMERATION(GalleryType, None, Category, Daily, MyWorks, News)

// Where a page of the gallery was left.
struct GalleryState {
    GalleryType galleryType = GalleryType::None;
    const GalleryTagDescription* galleryTagDescription = nullptr;
    float scrollOffset = 0;
};

// Every picture of the game, in the lists that the gallery's pages show. It paints the player's progress into each
// picture's mesh, which all previews share, and knows which pictures are new and which one belongs to today.
class GalleryManager : public Modules::General::SingletonBehaviour<GalleryManager> {
public:
    using Pictures = std::vector<GalleryArtwork>;
    using Entry = GalleryTagDescription;
    static inline Engine::EventOf<GalleryManager, int /*collection*/> OnAllNewWatchedInCategory;

    // Reads the catalogue; called once, when the application has started. A collection that can't be used is missing;
    // without any picture it throws InvalidDataError.
    void Initialize();
    // Makes the lists anew, after the player has done something.
    void UpdateDictionary();
    const Pictures* GetArtworksByType(CollectionType type) const;
    Pictures GetArtworksByMatcher(Engine::Ref<GalleryMatcher> matcher);
    // What can be recommended on any day: the gallery's pictures, and those that have had their day, but no feast's.
    Pictures KnownPictures() const;

    void CheckNewArtworks();
    // Whether the picture bears the mark of a new one: until a day after it was seen, or until the player begins it. Of
    // the days that have the same picture only today's is new.
    static bool IsNew(const Artwork& artwork);
    // The player has seen that the picture is new; false when he had seen it before.
    bool MarkShown(Artwork& artwork);
    void MarkAllShown(int collection);
    const std::unordered_set<int>& NewCategoriesIds() const { return newCategoriesId; }
    // The entry's collection holds a new picture that the player hasn't seen yet.
    bool HasNews(const Entry& entry) const {
        return entry.artworkCollection && newCategoriesId.contains(entry.artworkCollection->InstanceId());
    }

    // Today's picture. Empty when there are no daily pictures at all.
    std::optional<GalleryArtwork> CurrentDayArtwork() const;
    // The pages of the settings, and one for each month of the calendar. An entry stays where it is.
    const std::deque<Entry>& GalleryDescriptions() const { return entries; }
    const Entry* FirstEntry(CollectionType type) const;
    // Every day that has its picture, also those to come.
    void ForEachDay(const std::function<void(const Artwork&, const CalendarData&)>& call) const;
    // Tells the achievements how many pieces lie, and how many pictures are finished, in all and of each category. The
    // pictures' own records are what counts, however they were opened.
    void CheckCategoriesAchievement();

    Engine::Ref<Engine::Mesh> MeshByName(const std::string& artworkName) const;
    static void ApplyMeshProgress(Engine::Mesh& mesh, const std::vector<float>& progress);

    // The page that was shown last, and where each page was left. They last as long as the program runs.
    std::optional<GalleryState> LastGameInfo;
    const Entry* LastGameDescription = nullptr;
    std::map<GalleryType, GalleryState> GalleryStateInfos;
    bool IsOnAchievements = false; // rather than on his pictures, on the player's own page
    bool IsLookingForMore = false; // the page begins where there are pictures to finish

protected:
    void OnApplicationPause(bool isPaused) override;

private:
    // False when the picture can't be used.
    bool Prepare(Artwork& artwork);
    static void PrepareDaily(Pictures& pictures);
    static void PrepareMyWorks(Pictures& pictures);

    Engine::Ref<GallerySettings> gallerySettings;
    Engine::Ref<CalendarSettings> calendarSettings;

    std::deque<Entry> entries;
    Calendar calendar;
    std::vector<Engine::Ref<ArtworkCollection>> artworkCollections;
    std::unordered_map<int, std::unordered_set<Artwork>> newArtworksByCategories; // by the collection's object
    std::unordered_set<int> newCategoriesId;
    std::map<CollectionType, Pictures> artworksByType;
    std::unordered_map<Engine::Ref<GalleryMatcher>, Pictures> artworksByMatcher;
    std::map<std::string, Engine::Ref<Engine::Mesh>> meshesByNames;

    DESCRIBE(GalleryManager, SingletonBehaviour<GalleryManager>, gallerySettings, calendarSettings)
};

}
