#pragma once

#include <cmath>

namespace Modules::General::NumericExtension {

// The value without the decimal places behind the first `tail` ones.
inline float Cut(float value, int tail) {
    float power = std::pow(10.0f, static_cast<float>(tail));
    return std::trunc(power * value) / power;
}

}
