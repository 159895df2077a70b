#pragma once

#include "tools/sounds/Wave.h"

namespace Sounds {

struct Room {
    double seconds = 2.6;    // until the sound has fallen by 60 dB
    double size = 1;         // 1 is a small hall
    double treble = 0.35;    // how long the highest tones last, as a part of `seconds`
    double distance = 0.018; // seconds until the walls answer
};

// What the walls give back of a sound in two channels, without the sound itself. For a loop the answer to its end is
// heard at its start, as if it had been playing for ever.
Wave Reverberate(const Wave& wave, const Room& room, bool loops);

}
