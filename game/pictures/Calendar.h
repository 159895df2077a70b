#pragma once

#include <map>

#include "game/pictures/ArtworkCollection.h"

namespace Game {

// Which picture has its day when. What is added takes part from a later day on, in a group of its own, so that a day
// that has passed keeps its picture.
class CalendarSettings : public Engine::Asset {
public:
    // They have a day each, one after the other; after the last one it begins anew. Several groups mix: each has as
    // many days as it has pictures, evenly spread. Groups for Sundays have those to themselves, and no other day.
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

private:
    std::vector<Turns> turns;
    std::vector<Feast> feasts;
    DESCRIBE(CalendarSettings, Engine::Asset, turns, feasts)
};

// Gives every day a picture, for ever. Each month is an entry of the gallery with a collection and a tag of its own.
class Calendar {
public:
    using Pictures = std::map<std::string, std::shared_ptr<Artwork>>; // by name
    Calendar() = default;
    // The tag is the one that all months bear.
    Calendar(Engine::Ref<CalendarSettings> settings, Pictures pictures, Engine::Ref<GalleryTag> dailyTag);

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
    std::vector<CalendarSettings::Turns> groups; // those that have pictures
    // For each group: whose turn is next, and how many days it is owed, in parts of the number of all pictures.
    std::vector<std::size_t> next;
    std::vector<int> owed;
    Engine::DateTime day = Engine::DateTime::Maximum(); // the first one that has no picture yet
};

}
