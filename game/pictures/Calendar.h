#pragma once

#include "game/pictures/ArtworkCollection.h"

namespace Game {

// Gives every day a picture: those of the catalogue take turns, for ever. Each month is an entry of the gallery with a
// collection and a tag of its own.
class Calendar {
public:
    Calendar() = default;
    // The pictures in the order of their turns, and the tag that all months bear.
    Calendar(std::vector<std::shared_ptr<Artwork>> turns, Engine::Ref<GalleryTag> dailyTag)
        : turns(std::move(turns)), dailyTag(dailyTag) {}

    // The months that have come into sight since the last call, the oldest first: at first those that the player may
    // look back to, and always the one after today's.
    std::vector<GalleryTagDescription> NewMonths();

private:
    GalleryTagDescription MakeMonth(Engine::DateTime first) const;

    std::vector<std::shared_ptr<Artwork>> turns;
    Engine::Ref<GalleryTag> dailyTag;
    Engine::DateTime next = Engine::DateTime::Minimum(); // the first day of the first month that isn't made yet
};

}
