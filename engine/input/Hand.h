#pragma once

#include "engine/core/Math.h"

namespace Engine {

// What a hand has done with a finger since it came down, in measures of a hand: it slips when it presses, the farther
// the larger the window is.
struct Hand {
    Vector2 start{0}, position{0}; // reported pixels
    float reach = 0;               // how far it has been from its start
    float pressTime = 0;           // unscaled seconds since the start
    bool isReturn = false;         // its press has only brought the window to the front

    // Also of the finger that has just been lifted.
    static const Hand& Of(int finger);

    // How far a finger moves before it drags, as every hand trembles; in reported pixels, in a small window too.
    static float Tremor();
    // A hand that only wants to press one place may go so far.
    static bool IsSlip(float way);

    bool IsPress() const;
    bool IsResting() const; // as a thumb does that only lies there, until another finger comes and counts instead
    Vector2 Stroke() const; // where it has gone; 0 if it has turned back
};

}
