#pragma once

#include "tools/sounds/Room.h"

namespace Sounds {

// Notes laid side by side and over one another, in a room. In a loop, what sounds past the end is heard at the start.
class Mix {
public:
    Mix(double seconds, bool loops);

    // `side` runs from -1 (left) to 1; `room` says how much of the sound the walls get.
    void Add(const Samples& sound, double start, double level, double side = 0, double room = 0.3);
    Wave Render(const Room& room) const;

private:
    void AddTo(Wave& wave, const Samples& sound, double start, double left, double right) const;

    Wave near, far;
    bool loops;
};

// One channel, or two for what is wide, without what is too low to hear or too quiet to matter, faded at both ends, as
// loud as asked (LUFS of the loudest 400 ms).
Wave FinishEffect(const Wave& wave, double loudness, bool isWide);
// Turned so that the loop begins and ends at its quietest place, as loud as asked (LUFS of the whole).
Wave FinishLoop(const Wave& wave, double loudness);

}
