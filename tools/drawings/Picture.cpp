#include "tools/drawings/Picture.h"

#include <algorithm>
#include <cmath>

namespace Drawings {

namespace {

double ToLinear(double value) { return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4); }

double ToEncoded(double value) {
    value = std::clamp(value, 0.0, 1.0);
    return value <= 0.0031308 ? value * 12.92 : 1.055 * std::pow(value, 1 / 2.4) - 0.055;
}

glm::dvec3 ToLinear(unsigned rgb) {
    return {ToLinear((rgb >> 16 & 255) / 255.0), ToLinear((rgb >> 8 & 255) / 255.0), ToLinear((rgb & 255) / 255.0)};
}

} // namespace

bool IsInside(const Chain& chain, Point point) {
    bool inside = false;
    for (size_t i = 0, j = chain.points.size() - 1; i < chain.points.size(); j = i++) {
        Point a = chain.points[i], b = chain.points[j];
        if ((a.y > point.y) != (b.y > point.y) && point.x < (b.x - a.x) * (point.y - a.y) / (b.y - a.y) + a.x)
            inside = !inside;
    }
    return inside;
}

double DistanceToChain(const Chain& chain, Point point, Point* nearest) {
    double best = 1e300;
    size_t count = chain.points.size();
    if (count == 1) {
        if (nearest) *nearest = chain.points[0];
        return glm::distance(point, chain.points[0]);
    }
    for (size_t i = 0; i + (chain.closed ? 0 : 1) < count; i++) {
        Point a = chain.points[i], along = chain.points[(i + 1) % count] - a;
        double length = glm::dot(along, along);
        Point foot = length > 0 ? a + along * std::clamp(glm::dot(point - a, along) / length, 0.0, 1.0) : a;
        Point away = point - foot;
        double distance = glm::dot(away, away);
        if (distance < best) {
            best = distance;
            if (nearest) *nearest = foot;
        }
    }
    return std::sqrt(best);
}

double DifferenceOf(unsigned one, unsigned two) {
    auto toLab = [](unsigned rgb) {
        glm::dvec3 light = ToLinear(rgb);
        auto bend = [](double part) { return part > 0.008856 ? std::cbrt(part) : 7.787 * part + 16.0 / 116; };
        double x = bend(glm::dot(light, {0.4124, 0.3576, 0.1805}) / 0.9505),
               y = bend(glm::dot(light, {0.2126, 0.7152, 0.0722})),
               z = bend(glm::dot(light, {0.0193, 0.1192, 0.9505}) / 1.089);
        return glm::dvec3(116 * y - 16, 500 * (x - y), 200 * (y - z));
    };
    return glm::distance(toLab(one), toLab(two));
}

void Ramp::Add(unsigned rgb) {
    glm::dvec3 light = ToLinear(rgb);
    double r = light.r, g = light.g, b = light.b;
    double l = std::cbrt(0.4122214708 * r + 0.5363325363 * g + 0.0514459929 * b);
    double m = std::cbrt(0.2119034982 * r + 0.6806995451 * g + 0.1073969566 * b);
    double s = std::cbrt(0.0883024619 * r + 0.2817188376 * g + 0.6299787005 * b);
    colors.push_back(
        {0.2104542553 * l + 0.7936177850 * m - 0.0040720468 * s, 1.9779984951 * l - 2.4285922050 * m + 0.4505937099 * s,
            0.0259040371 * l + 0.7827717662 * m - 0.8086757660 * s});
}

glm::dvec3 Ramp::At(double tone) const {
    double place = std::clamp(tone, 0.0, 1.0) * (colors.size() - 1);
    size_t index = std::min<size_t>(size_t(place), colors.size() - 1);
    return glm::mix(colors[index], colors[std::min(index + 1, colors.size() - 1)], place - index);
}

unsigned Ramp::ToRgb(glm::dvec3 color) {
    double l = color.x + 0.3963377774 * color.y + 0.2158037573 * color.z;
    double m = color.x - 0.1055613458 * color.y - 0.0638541728 * color.z;
    double s = color.x - 0.0894841775 * color.y - 1.2914855480 * color.z;
    l = l * l * l;
    m = m * m * m;
    s = s * s * s;
    auto channel = [](double value) { return unsigned(std::lround(ToEncoded(value) * 255)); };
    return channel(4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s) << 16 |
        channel(-1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s) << 8 |
        channel(-0.0041960863 * l - 0.7034186147 * m + 1.7076147010 * s);
}

double Accent::At(Point point) const {
    double near = 1 - DistanceToChain(path, point) / reach;
    return near <= 0 ? 0 : amount * near * near * (3 - 2 * near);
}

double Wash::At(Point point) const {
    if (shape.closed && IsInside(shape, point)) return 1;
    return reach > 0 ? Accent{1, reach, shape}.At(point) : 0;
}

Point Picture::Fold(Point point) const {
    return mirrored && point.x > Side / 2 ? Point(Side - point.x, point.y) : point;
}

bool Picture::Contains(int index, Point point) const {
    const Region& region = regions[index];
    point = Fold(point);
    if (region.inside >= 0 && !Contains(region.inside, point)) return false;
    return region.everywhere ||
        std::any_of(region.shapes.begin(), region.shapes.end(), [&](auto& shape) { return IsInside(shape, point); });
}

int Picture::PartOf(int layer, Point middle) const {
    for (int i = layer + 1; i < int(layers.size()); i++)
        if (layers[i].like == layer && IsInside(layers[i].part, middle)) return PartOf(i, middle);
    return layer;
}

int Picture::RegionAt(Point point) const {
    if (point.x < 0 || point.y < 0 || point.x > Side || point.y > Side) return -1;
    for (int i = int(regions.size()) - 1; i >= 0; i--)
        if (Contains(i, point)) return i;
    return -1;
}

double Picture::HeightAt(int index, Point point) const {
    const Region& region = regions[index];
    Point folded = Fold(point);
    double height = region.inside >= 0 ? HeightAt(region.inside, point) : 0;
    if (region.domeHeight != 0) {
        double distance = 1e300;
        for (auto& shape : region.shapes) distance = std::min(distance, DistanceToChain(shape, folded));
        double rest = 1 - std::min(distance / region.domeReach, 1.0);
        height += region.domeHeight * std::sqrt(1 - rest * rest);
    }
    for (auto& ridge : region.ridges) height += ridge.At(folded);
    return height + glm::dot(region.tilt, folded);
}

double Picture::ToneAt(int index, Point point) const {
    const Region& region = regions[index];
    double tone = region.tone;
    for (auto& fade : region.fades) {
        Point along = fade.to - fade.from;
        double place = std::clamp(glm::dot(point - fade.from, along) / glm::dot(along, along), 0.0, 1.0);
        tone += fade.amount * (place - 0.5);
    }
    for (auto& glow : region.glows) tone += glow.At(point);
    if (region.ramp.colors.empty() && region.inside >= 0) tone += ToneAt(region.inside, point);
    return tone;
}

bool Picture::Reaches(const Wash& wash, int index) const {
    const Region& region = regions[index];
    std::string family = region.name.substr(0, region.name.find_last_not_of("0123456789") + 1);
    return std::any_of(wash.names.begin(), wash.names.end(),
        [&](auto& name) { return name == region.name || name == family || name == layers[region.layer].name; });
}

const Ramp& Picture::RampOf(int index) const {
    while (regions[index].ramp.colors.empty() && regions[index].inside >= 0) index = regions[index].inside;
    return regions[index].ramp;
}

} // namespace Drawings
