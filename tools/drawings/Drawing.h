#pragma once
#include <filesystem>

#include "tools/drawings/Picture.h"

namespace Drawings {

struct Facet {
    std::array<Point, 3> corners;
    unsigned color = 0; // 0xRRGGBB
    int layer = 0;
};

// A finished vector drawing: coloured triangles in numbered layers.
struct Drawing {
    std::string name;
    std::string collection;
    std::vector<std::string> layers; // names
    std::vector<Facet> facets;
    std::vector<std::string> lost; // regions too small for a piece; a file knows none

    void Write(const std::filesystem::path& file) const;
    static Drawing Read(const std::filesystem::path& file);
    // Plays its pieces in the order and the parts of the picture's layers. No piece changes.
    void TakeLayers(const Picture& picture);

    // Prints the drawing's numbers to text and returns what breaks the rules of a good puzzle, a line each.
    std::vector<std::string> Check(std::string& text) const;
    // The part of a layer's inner edges that nobody sees, since the pieces beside them have the same colour.
    double HiddenEdges(int layer) const;
};

// Triangles of a picture, lit and coloured; the best of so many attempts.
Drawing Draw(const Picture& picture, unsigned attemptCount = 16);

} // namespace Drawings
