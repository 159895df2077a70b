#pragma once

#include <cstddef>
#include <vector>

namespace Sounds {

constexpr int Rate = 44100;
constexpr double Pi = 3.14159265358979323846;

using Samples = std::vector<float>;

// A finished sound: one or two channels of the same length, full scale being 1.
struct Wave {
    std::vector<Samples> channels;
    std::vector<double> parts = {}; // where music may begin, in seconds

    std::size_t Length() const { return channels.empty() ? 0 : channels[0].size(); }
    double Seconds() const { return double(Length()) / Rate; }
};

inline std::size_t ToSamples(double seconds) { return seconds > 0 ? std::size_t(seconds * Rate + 0.5) : 0; }

}
