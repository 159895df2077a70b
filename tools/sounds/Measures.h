#pragma once

#include <string>

#include "tools/sounds/Wave.h"

namespace Sounds {

// What can be said in numbers about a sound that nobody has heard yet.
struct Measures {
    double seconds = 0;
    double peak = 0;                      // dB below full scale, between the samples too
    double loudness = 0;                  // LUFS of the whole, quiet stretches left out
    double greatest = 0;                  // LUFS of the loudest 400 ms
    double silence = 0;                   // ms until a tenth of the peak is reached
    double offset = 0;                    // mean value, as a part of full scale
    double firstValue = 0, lastValue = 0; // dB of the loudest value in the first and last half millisecond
    double seamJump = 0;                  // step from the last value to the first, as a part of the largest step nearby
    double seamBend = 0;                  // the same for the change of slope
};

Measures Measure(const Wave& wave);
// The middle of the spectrum's power in Hz: how bright the sound is.
double Centroid(const Wave& wave);

}
