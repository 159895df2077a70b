#pragma once

#include <vector>

namespace Modules::General {

namespace CubicFunction {

// The real x at which a x³ + b x² + c x + d is 0; `a` isn't 0. A root that two factors share is listed once.
std::vector<float> Solutions(float a, float b, float c, float d);

}

namespace QuadraticFunction {

// The four x at which x⁴ + b x³ + c x² + d x + e is 0; those that aren't real are NaN. The first argument counts as 1.
std::vector<float> Solutions(float a, float b, float c, float d, float e);

}

}
