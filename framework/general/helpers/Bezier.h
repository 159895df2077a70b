#pragma once

#include <vector>

#include "engine/core/Math.h"

// Points on curves from a start to an end, bent by pivots; t runs from 0 to 1. Curves are lists of points that leave
// the start out and finish with the end.
namespace Modules::General::Bezier {

using Engine::Vector3;

Vector3 GetLinearPoint(Vector3 start, Vector3 end, float t);
Vector3 GetQuadraticPoint(Vector3 start, Vector3 end, Vector3 pivot, float t);
Vector3 GetCubicPoint(Vector3 start, Vector3 end, Vector3 pivot1, Vector3 pivot2, float t);

std::vector<Vector3> GetLinearCurve(Vector3 start, Vector3 end, int count);
std::vector<Vector3> GetQuadraticCurve(Vector3 start, Vector3 end, Vector3 pivot, int count);
std::vector<Vector3> GetCubicCurve(Vector3 start, Vector3 end, Vector3 pivot1, Vector3 pivot2, int count);
// A curve with one pivot, which lies beside its middle by half the distance times the curviness.
std::vector<Vector3> GetQuadraticCurve(Vector3 start, Vector3 end, float curviness, int count);

}
