#include "tools/drawings/Canvas.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <stb/stb_image_write.h>
#include <stdexcept>
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#define STBTT_STATIC
#define STB_TRUETYPE_IMPLEMENTATION
#include <stb/stb_truetype.h>
#pragma GCC diagnostic pop

namespace Drawings {

namespace {

std::array<unsigned char, 3> Split(unsigned color) {
    return {(unsigned char)(color >> 16), (unsigned char)(color >> 8), (unsigned char)color};
}

} // namespace

Canvas::Canvas(int width, int height, unsigned background)
    : width(width), height(height), samples(size_t(width) * height * Fine * Fine, Split(background)) {}

void Canvas::Fill(std::array<Point, 3> corners, unsigned color) {
    auto [a, b, c] = corners;
    if ((b.x - a.x) * (c.y - a.y) < (b.y - a.y) * (c.x - a.x)) std::swap(b, c);
    int top = std::max(0, int(std::floor(std::min({a.y, b.y, c.y}) * Fine)));
    int bottom = std::min(height * Fine - 1, int(std::ceil(std::max({a.y, b.y, c.y}) * Fine)));
    int left = std::max(0, int(std::floor(std::min({a.x, b.x, c.x}) * Fine)));
    int right = std::min(width * Fine - 1, int(std::ceil(std::max({a.x, b.x, c.x}) * Fine)));
    auto within = [](Point from, Point to, Point p) {
        return (to.x - from.x) * (p.y - from.y) - (to.y - from.y) * (p.x - from.x) >= -1e-9;
    };
    for (int y = top; y <= bottom; y++)
        for (int x = left; x <= right; x++) {
            Point place((x + 0.5) / Fine, (y + 0.5) / Fine);
            if (within(a, b, place) && within(b, c, place) && within(c, a, place))
                samples[size_t(y) * width * Fine + x] = Split(color);
        }
}

void Canvas::Paint(const Drawing& drawing, double left, double top, double size) {
    for (auto& facet : drawing.facets) {
        auto corners = facet.corners;
        for (auto& corner : corners) corner = Point(left, top) + corner * size / Side;
        Fill(corners, facet.color);
    }
}

void Canvas::Line(Point from, Point to, double thickness, unsigned color) {
    Point along = glm::normalize(to - from) * thickness / 2.0, aside(-along.y, along.x);
    Fill({from - aside, to - aside, to + aside}, color);
    Fill({from - aside, to + aside, from + aside}, color);
}

void Canvas::Text(const std::string& text, double x, double baseline, double size, unsigned color, bool centred) {
    static const std::vector<unsigned char> font = [] {
        std::ifstream file("/usr/share/fonts/truetype/paratype/PTS55F.ttf", std::ios::binary);
        if (!file) throw std::runtime_error("the package fonts-paratype is missing");
        return std::vector<unsigned char>(std::istreambuf_iterator<char>(file), {});
    }();
    stbtt_fontinfo info;
    if (!stbtt_InitFont(&info, font.data(), 0)) throw std::runtime_error("the font can't be read");
    float scale = stbtt_ScaleForPixelHeight(&info, float(size * Fine));
    auto advance = [&](unsigned char letter) {
        int step, bearing;
        stbtt_GetCodepointHMetrics(&info, letter, &step, &bearing);
        return step * scale;
    };
    double pen = x * Fine;
    if (centred)
        for (unsigned char letter : text) pen -= advance(letter) / 2;
    for (unsigned char letter : text) {
        int w = 0, h = 0, dx = 0, dy = 0;
        unsigned char* glyph = stbtt_GetCodepointBitmap(&info, scale, scale, letter, &w, &h, &dx, &dy);
        for (int j = 0; j < h; j++)
            for (int i = 0; i < w; i++) {
                int px = int(pen) + dx + i, py = int(baseline * Fine) + dy + j;
                if (glyph[j * w + i] > 127 && px >= 0 && py >= 0 && px < width * Fine && py < height * Fine)
                    samples[size_t(py) * width * Fine + px] = Split(color);
            }
        stbtt_FreeBitmap(glyph, nullptr);
        pen += advance(letter);
    }
}

void Canvas::Save(const std::filesystem::path& file) const {
    std::vector<unsigned char> pixels;
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
            for (int channel = 0; channel < 3; channel++) {
                int sum = 0;
                for (int k = 0; k < Fine * Fine; k++)
                    sum += samples[size_t(y * Fine + k / Fine) * width * Fine + x * Fine + k % Fine][channel];
                pixels.push_back((unsigned char)(sum / (Fine * Fine)));
            }
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    if (!stbi_write_png(file.c_str(), width, height, 3, pixels.data(), width * 3))
        throw std::runtime_error("can't write " + file.string());
}

} // namespace Drawings
