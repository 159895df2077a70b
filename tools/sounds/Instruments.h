#pragma once

#include <functional>
#include <string_view>

#include "tools/sounds/Wave.h"

namespace Sounds {

// Repeatable chance: the same seed gives the same sounds on every machine.
class Chance {
public:
    explicit Chance(unsigned seed) : state(seed * 747796405u + 2891336453u) {}
    double Next(); // 0 to 1
    double Between(double low, double high) { return low + (high - low) * Next(); }

private:
    unsigned state;
};

// "F#4" in Hz; A4 is 440.
double Note(std::string_view name);

// One way in which a struck thing rings.
struct Mode {
    double frequency; // Hz
    double decay;     // seconds until it has fallen by 60 dB
    double level;
};

// A thing struck by a mallet that stays on it for `contact` seconds: the longer, the softer and darker.
Samples Strike(const std::vector<Mode>& modes, double contact, double seconds);

Samples Tap(double frequency, double decay, unsigned seed);       // two hard things that touch, without a note
Samples Wood(double frequency, double decay, double contact);     // a bar of a marimba
Samples Glass(double frequency, double decay, double contact);    // a small bowl
Samples Harp(double frequency, double seconds, double strength);  // a soft string, plucked
Samples Piano(double frequency, double seconds, double strength); // an electric one with felt on its hammers
Samples Voice(double frequency, double seconds, unsigned seed);   // hummed from far away, slow to start

Samples Bass(double frequency, double seconds, double attack); // round, with the overtones that small speakers need

struct PadShape {
    double attack = 1.6, release = 2.6; // seconds
    double brightness = 900;            // Hz
};
// A slow chord note of several strings that are never quite in tune. Two seeds make two sides of a room.
Samples Pad(double frequency, double seconds, const PadShape& shape, unsigned seed);

// Noise in a band that moves: `centre` in Hz and `level` are asked for at every moment (seconds).
Samples Breath(double seconds, const std::function<double(double)>& centre, double width,
    const std::function<double(double)>& level, unsigned seed);

}
