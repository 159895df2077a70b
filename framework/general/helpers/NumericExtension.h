#pragma once

#include <cmath>

namespace Modules::General::NumericExtension {

// The value, kept between two limits. With limits in the wrong order a value below the first one gives the first one.
template <class T> T Clamp(T value, T min, T max) { return value < min ? min : value > max ? max : value; }
constexpr bool IsEven(int value) { return (value & 1) == 0; }
constexpr bool IsOdd(int value) { return !IsEven(value); }

// The value without the decimal places behind the first `tail` ones. What a float can't hold exactly may lie below what
// was written: 0.53f is cut to 0.52.
inline float Cut(float value, int tail) {
    float power = std::pow(10.0f, static_cast<float>(tail));
    return std::trunc(power * value) / power;
}

}
