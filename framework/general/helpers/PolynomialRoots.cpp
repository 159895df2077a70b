#include "framework/general/helpers/PolynomialRoots.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Math.h"

namespace Modules::General {

static std::vector<double> SolveCubic(double b, double c, double d) {
    constexpr double third = 2 * 3.14159265358979324 / 3;
    double q = (b * b - 3 * c) / 9, r = (2 * b * b * b - 9 * b * c + 27 * d) / 54;
    if (q * q * q > r * r) {
        double angle = std::acos(r / std::sqrt(q * q * q)) / 3, size = -2 * std::sqrt(q);
        return {size * std::cos(angle) - b / 3, size * std::cos(angle + third) - b / 3,
            size * std::cos(angle - third) - b / 3};
    }
    double first = std::cbrt(std::abs(r) + std::sqrt(r * r - q * q * q)) * (r < 0 ? 1 : -1);
    double second = first == 0 ? 0 : q / first;
    std::vector<double> roots{first + second - b / 3};
    if (first != 0 && Engine::Approximately(static_cast<float>(first), static_cast<float>(second)))
        roots.push_back(-first - b / 3);
    return roots;
}

std::vector<float> CubicFunction::Solutions(float a, float b, float c, float d) {
    auto roots = SolveCubic(double(b) / a, double(c) / a, double(d) / a);
    return {roots.begin(), roots.end()};
}

std::vector<float> QuadraticFunction::Solutions(float, float b4, float c4, float d4, float e4) {
    double b = b4, c = c4, d = d4, e = e4;
    double size = std::max({std::abs(b), std::sqrt(std::abs(c)), std::cbrt(std::abs(d)), std::pow(std::abs(e), 0.25)});
    // Floats carry seven digits, so what ought to be 0 is often a little less. What comes of it is tried at the end.
    double little = 1e-5 * size * size;
    auto root = [](double square, double little) { return std::sqrt(square < 0 && square > -little ? 0 : square); };
    std::vector<double> roots;
    double q = b * b * b / 8 - b * c / 2 + d;
    if (std::abs(q) > 1e-7 * size * size * size) {
        // One that pairs a real root with another one leads nowhere.
        double y = 0, r = 0;
        for (double each : SolveCubic(-c, b * d - 4 * e, -((b * b - 4 * c) * e + d * d))) {
            if (r > 0) break;
            y = each;
            r = std::sqrt(b * b / 4 - c + y);
        }
        double plus = root(b * b / 2 - c - y - 2 * q / r, little), minus = root(b * b / 2 - c - y + 2 * q / r, little);
        roots = {(r + plus) / 2, (r - plus) / 2, (-r + minus) / 2, (-r - minus) / 2};
    } else {
        // Moved by b / 4 only even powers are left: y⁴ + p y² + r.
        double p = c - 3 * b * b / 8, r = e - 3 * b * b * b * b / 256 + b * b * c / 16 - b * d / 4;
        double s = root(p * p - 4 * r, little * size * size);
        double outer = root((s - p) / 2, little), inner = root((-p - s) / 2, little);
        roots = {outer, -outer, inner, -inner};
    }
    std::vector<float> result;
    for (double root : roots) {
        double x = root - b / 4, parts[] = {x * x * x * x, b * x * x * x, c * x * x, d * x, e}, sum = 0, most = 0;
        for (double part : parts) {
            sum += part;
            most += std::abs(part);
        }
        bool isTwice = std::count(roots.begin(), roots.end(), root) > 1;
        result.push_back(isTwice && std::abs(sum) > 3e-6 * most ? std::nanf("") : static_cast<float>(x));
    }
    return result;
}

}
