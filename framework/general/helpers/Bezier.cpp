#include "framework/general/helpers/Bezier.h"

#include <cmath>

namespace Modules::General::Bezier {

Vector3 GetLinearPoint(Vector3 start, Vector3 end, float t) { return start + (end - start) * t; }
Vector3 GetQuadraticPoint(Vector3 start, Vector3 end, Vector3 pivot, float t) {
    float u = 1 - t;
    return u * u * start + 2 * u * t * pivot + t * t * end;
}
Vector3 GetCubicPoint(Vector3 start, Vector3 end, Vector3 pivot1, Vector3 pivot2, float t) {
    float u = 1 - t;
    return u * u * u * start + 3 * u * u * t * pivot1 + 3 * u * t * t * pivot2 + t * t * t * end;
}

template <class Point> static std::vector<Vector3> Sample(int count, Vector3 end, Point point) {
    std::vector<Vector3> result;
    for (int i = 1; i < count; i++) result.push_back(point(1.0f / count * i));
    if (count > 0) result.push_back(end); // which rounding would miss
    return result;
}

std::vector<Vector3> GetLinearCurve(Vector3 start, Vector3 end, int count) {
    return Sample(count, end, [&](float t) { return GetLinearPoint(start, end, t); });
}
std::vector<Vector3> GetQuadraticCurve(Vector3 start, Vector3 end, Vector3 pivot, int count) {
    return Sample(count, end, [&](float t) { return GetQuadraticPoint(start, end, pivot, t); });
}
std::vector<Vector3> GetCubicCurve(Vector3 start, Vector3 end, Vector3 pivot1, Vector3 pivot2, int count) {
    if (pivot1 == pivot2) return GetQuadraticCurve(start, end, pivot1, count);
    return Sample(count, end, [&](float t) { return GetCubicPoint(start, end, pivot1, pivot2, t); });
}

std::vector<Vector3> GetQuadraticCurve(Vector3 start, Vector3 end, float curviness, int count) {
    Vector3 middle = start + (end - start) / 2.0f, half = middle - end;
    float length = std::hypot(half.x, half.y);
    if (curviness == 0 || length == 0) return GetLinearCurve(start, end, count); // a point has no side to bend to
    float bend = glm::distance(start, end) * 0.5f * curviness / length;
    return GetQuadraticCurve(start, end, {middle.x - bend * half.y, middle.y + bend * half.x, 0}, count);
}

}
