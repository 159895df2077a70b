#pragma once
#include <array>
#include <glm/glm.hpp>
#include <string>
#include <vector>

namespace Drawings {

// Picture coordinates: x to the right, y down, 0 to 800.
using Point = glm::dvec2;
constexpr double Side = 800;

// How large the circle inside a piece is. Its number grows with it: from ReadableRadius on the board shows a number of
// two digits without zooming in; below LeastRadius the piece itself is hard to see and to hit.
constexpr double ReadableRadius = 12, LeastRadius = 8;

// How much a point of a contour matters: corners may be cut when they are too small for the pieces, firm ones never.
enum Corner : char { Smooth, Sharp, Firm };

// A contour or crease as a fine chain of points.
struct Chain {
    std::vector<Point> points;
    std::vector<Corner> corners;
    bool closed = true;
};

bool IsInside(const Chain& chain, Point point);
double DistanceToChain(const Chain& chain, Point point, Point* nearest = nullptr);

// Colours from shadow to light, mixed so that the steps look even.
struct Ramp {
    std::vector<glm::dvec3> colors; // OKLab

    void Add(unsigned rgb);
    glm::dvec3 At(double tone) const;
    static unsigned ToRgb(glm::dvec3 color);
};

// How far apart two colours (0xRRGGBB) look: their distance in CIE Lab.
double DifferenceOf(unsigned one, unsigned two);

// Something that is strong on a path and fades within its reach: a ridge of the form or a patch of light.
struct Accent {
    double amount = 0;
    double reach = 1;
    Chain path;

    double At(Point point) const;
};

struct Fade {
    double amount = 0;
    Point from{}, to{};
};

struct Layer {
    std::string name;
    int pieces = 30;
    bool uneven = false; // not mirrored in a mirrored picture
    int like = 0;        // the layer that its pieces are counted with, which decides how large they are
    Chain part;          // takes the pieces of that layer whose middles lie in here; may be empty
};

// A part of the picture with its contours, form and colours. Later regions lie on top of earlier ones.
struct Region {
    std::string name;
    int layer = 0;
    int inside = -1; // seen only within this region, whose form it shares
    bool everywhere = false;
    std::vector<Chain> shapes;
    std::vector<Chain> creases;
    Ramp ramp;
    double domeHeight = 0, domeReach = 1;
    std::vector<Accent> ridges;
    Point tilt{};
    double tone = 0;
    std::vector<Fade> fades;
    std::vector<Accent> glows;
    double rough = 1;
    double vary = 1;
    double contrast = 1;
    double grainAngle = 0, grainRatio = 1; // facets are longer along this direction
    double size = 1;                       // piece area, as a factor of the layer's
};

// A light or a shadow that falls on some regions: their pieces in it take its colour, but keep what sets them apart.
struct Wash {
    std::vector<std::string> names; // of regions, also without their numbers, and of layers
    glm::dvec3 color;               // OKLab
    double reach = 0;               // how far it fades around its shape
    Chain shape;

    // 0 to 1.
    double At(Point point) const;
};

struct Picture {
    std::string name;
    std::string collection;
    glm::dvec3 light{-1, -1, 1.2}; // towards the light; z points to the viewer
    bool mirrored = false;         // drawn in the left half only
    bool roomy = false;            // every piece gets room for its number
    unsigned seed = 1;
    std::vector<Layer> layers;
    std::vector<Region> regions;
    std::vector<Wash> washes;

    // The half of a mirrored picture that is drawn.
    double Width() const { return mirrored ? Side / 2 : Side; }
    Point Fold(Point point) const;
    bool Contains(int region, Point point) const;
    // The layer in which a piece of another one is played, if that has been parted.
    int PartOf(int layer, Point middle) const;
    // The topmost region at a point, -1 outside the picture.
    int RegionAt(Point point) const;
    double HeightAt(int region, Point point) const;
    // How far fades and glows lighten a point.
    double ToneAt(int region, Point point) const;
    bool Reaches(const Wash& wash, int region) const;
    const Ramp& RampOf(int region) const;
};

} // namespace Drawings
