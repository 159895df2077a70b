#pragma once

#include <array>

namespace Game {

// What the pieces of a picture hum as they fall into place: short phrases over the six notes of their sounds, drawn by
// chance, so that each picture has a tune of its own.
class Tune {
public:
    Tune();
    // From 0, the lowest, to 5. A layer ends on the home note.
    int NextNote(bool endsLayer);

private:
    std::array<int, 4> phrases{};
    int place = 0;
};

}
