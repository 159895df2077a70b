#pragma once

#include <map>

#include "game/pictures/ArtworkCollection.h"

namespace Game {

// Which picture has its day when. What is added takes part from a later day on, in a group of its own, so that a day
// that has passed keeps its picture.
class CalendarSettings : public Engine::Asset {
public:
    // All of them stand in one row, in the order of the file. Each day takes the first one whose group has begun, which
    // then goes to the row's end. Groups for Sundays have those to themselves, and no other day.
    struct Turns {
        Engine::DateTime since, until = Engine::DateTime::Maximum(); // until: the first day without them
        bool isForSundays = false;
        std::vector<std::string> pictures;
        bool IsOn(Engine::DateTime day) const { return since <= day && day < until; }
        DESCRIBE(Turns, (), since, until, isForSundays, pictures)
    };
    // Comes on the same day of each year: "12-24" or "Easter".
    struct Feast {
        Engine::DateTime since;
        std::string date, picture;
        bool IsOn(Engine::DateTime day) const;
        bool HasDate() const; // in any year
        DESCRIBE(Feast, (), since, date, picture)
    };
    const std::vector<Turns>& AllTurns() const { return turns; }
    const std::vector<Feast>& Feasts() const { return feasts; }
    // Whoever comes on this day or later doesn't look back beyond its month: before, pictures came again within weeks.
    Engine::DateTime FreshStart() const { return freshStart; }

private:
    Engine::DateTime freshStart = Engine::DateTime::Maximum();
    std::vector<Turns> turns;
    std::vector<Feast> feasts;
    DESCRIBE(CalendarSettings, Engine::Asset, freshStart, turns, feasts)
};

// Gives every day a picture, for ever. Each month is an entry of the gallery with a collection and a tag of its own.
class Calendar {
public:
    using Pictures = std::map<std::string, std::shared_ptr<Artwork>>; // by name
    Calendar() = default;
    // The tag is the one that all months bear. The player came on a day, and may look back to what he knows.
    Calendar(Engine::Ref<CalendarSettings> settings, Pictures pictures, Engine::Ref<GalleryTag> dailyTag,
        Engine::DateTime cameOn);

    // The months that have come into sight since the last call, the oldest first: at first those that the player may
    // look back to, and always the one after today's.
    std::vector<GalleryTagDescription> NewMonths();

private:
    // The picture of the next day.
    const Artwork& Next();
    GalleryTagDescription MakeMonth();

    Engine::Ref<CalendarSettings> settings;
    Pictures pictures;
    Engine::Ref<GalleryTag> dailyTag;
    Engine::DateTime cameOn;
    struct Waiting {
        const CalendarSettings::Turns* group;
        std::string picture;
    };
    std::vector<Waiting> row;                           // the next one first
    Engine::DateTime day = Engine::DateTime::Maximum(); // the first one that has no picture yet
};

}
