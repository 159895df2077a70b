#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/DateTime.h"
#include "game/board/PictureValues.h"
#include "game/player/StorageManager.h"

namespace Game {

// A picture: a name, by which everybody knows it, and what it carries. The collections' files say what is in it; what
// the player has done to it lies in the store, under its name.
class Artwork {
public:
    Artwork() = default;
    explicit Artwork(std::string name) : name(std::move(name)) {}

    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    // The name as people write it: "Ice cream" for IceCream.
    std::string Title() const;
    const std::vector<int>& DefaultFilledLayers() const { return defaultFilledLayers; }

    // The saved value of a type, else the picture's own, else null.
    template <class T> std::shared_ptr<T> GetValue() const {
        if (auto saved = GameFramework::Core::StorageManager::Instance().LoadValue<T>(Hash())) return saved;
        for (auto value = values.rbegin(); value != values.rend(); ++value)
            if (auto found = std::dynamic_pointer_cast<T>(*value)) return found;
        return {};
    }
    // Reaches the disk with the store's next save.
    template <class T> void SetValueDynamic(std::shared_ptr<T> value) {
        GameFramework::Core::StorageManager::Instance().AddValue(std::move(value), Hash());
    }
    void AddValue(std::shared_ptr<IArtworkValue> value);

    std::int32_t Hash() const { return GameFramework::Core::StorageManager::HashOf(name); }
    bool operator==(const Artwork& other) const { return name == other.name; }

private:
    std::string name;
    std::vector<std::shared_ptr<IArtworkValue>> values;
    std::vector<int> defaultFilledLayers;
    DESCRIBE(Artwork, (), name, values, defaultFilledLayers)
};

// What the player has done to a picture.
struct SerializedStateData : IArtworkValue {
    bool isNeedUnlockAnimation = false;
    bool isEdited = false;
    bool isCompleted = false;
    bool isShown = false; // its mark as a new picture has been seen
    bool isNew = false;
    Engine::DateTime startedDate, shownAsNewDate = Engine::DateTime::Maximum(),
                                  lastCompletionDate = Engine::DateTime::Minimum();
    float SecInMatch = 0;                // seconds
    std::vector<int> History;            // the pieces that the player has placed, in his order
    std::vector<float> Progress;         // for every piece in the order of the mesh: 0 open, 1 placed
    std::vector<Engine::Vector2> Places; // where the middles of the pieces lay when they were last seen
    int startPolygonIndex = -1;

    // It has been finished at least once, whatever has become of it since.
    bool WasEverFinished() const { return isCompleted || lastCompletionDate != Engine::DateTime::Minimum(); }
    // How much of the picture lies, from 0 to 1.
    float PlacedShare() const;
    // Takes all pieces out, to be placed again.
    void BeginAgain();
    // The picture may have been drawn anew since the record was made: placed pieces stay where the drawing still has
    // most of them, it is as far as it was, and a finished picture stays finished.
    void FitTo(const Engine::Mesh& mesh);

    // A fresh record for the picture, in the store already.
    static std::shared_ptr<SerializedStateData> Create(Artwork& artwork);
    // Puts the record into the store under the picture's name, and saves that without waiting for the disk.
    static void Save(const std::shared_ptr<SerializedStateData>& data, const std::string& id);

    DESCRIBE(SerializedStateData, (IArtworkValue), isNeedUnlockAnimation, isEdited, isCompleted, isShown, isNew,
        startedDate, shownAsNewDate, lastCompletionDate, SecInMatch, History, Progress, startPolygonIndex, Places)
};

struct UnlockDate {
    int day = 0, month = 0, year = 0;
    DESCRIBE(UnlockDate, (), day, month, year)
};

struct StateData : IArtworkValue {
    int polygonsCount = 0;
    std::vector<std::string> categories;
    bool isNew = false;                    // starts out as a new picture
    int test_index = 0, default_index = 0; // the latter is its place among the pictures of all collections
    UnlockDate unlockDate;
    DESCRIBE(StateData, (IArtworkValue), polygonsCount, categories, isNew, test_index, default_index, unlockDate)
};

// The day to which a daily picture belongs.
struct CalendarData : IArtworkValue {
    int year = 0, day = 0;
    std::string month; // "January"

    CalendarData() = default;
    explicit CalendarData(Engine::DateTime date);
    // -1 when the picture's day comes before the date, 0 on the day, 1 after it.
    int CompareDates(Engine::DateTime date) const;
    DESCRIBE(CalendarData, (IArtworkValue), year, day, month)
};

// Each name stands at its month's number, as January does at 1.
inline const std::vector<std::string> MonthNames{"None", "January", "February", "March", "April", "May", "June", "July",
    "August", "September", "October", "November", "December"};

}
