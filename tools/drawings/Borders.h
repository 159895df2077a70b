#pragma once
#include "tools/drawings/Picture.h"

namespace Drawings {

// A line with places on it, counted in units from its start.
class Line {
public:
    std::vector<Point> points;
    std::vector<double> places;
    std::vector<double> corners; // places

    void Add(Point point, bool corner);
    double Length() const { return places.back(); }
    Point At(double place) const;
    double PlaceNear(Point point) const;
    // How far the line strays from the straight way a to b between two places.
    double Bulge(double from, double to, Point a, Point b) const;
};

// A visible border between two regions, or a crease, from one node to another.
struct Border {
    Line line;
    int from = 0, to = 0;
    int left = -1, right = -1; // regions, -1 outside the picture
};

// What is left of all contours once the regions lie on top of each other.
struct Borders {
    std::vector<Point> nodes;
    std::vector<Border> borders;

    explicit Borders(const Picture& picture);
};

} // namespace Drawings
