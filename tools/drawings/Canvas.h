#pragma once
#include "tools/drawings/Drawing.h"

namespace Drawings {

// An image that is drawn with smooth edges and saved as PNG.
class Canvas {
public:
    Canvas(int width, int height, unsigned background);

    void Paint(const Drawing& drawing, double left, double top, double size);
    void Line(Point from, Point to, double width, unsigned color);
    // Writes a line of text; x is its left end, or its middle when centred.
    void Text(const std::string& text, double x, double baseline, double height, unsigned color, bool centred = false);
    void Save(const std::filesystem::path& file) const;

private:
    static constexpr int Fine = 3; // samples per pixel, in each direction
    void Fill(std::array<Point, 3> corners, unsigned color);

    int width, height;
    std::vector<std::array<unsigned char, 3>> samples;
};

} // namespace Drawings
