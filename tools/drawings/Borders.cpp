#include "tools/drawings/Borders.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

namespace Drawings {

namespace {

// Points nearer than this are one, and a line this near to a point runs through it.
constexpr double Near = 0.5;

struct Segment {
    int a, b;
    int crease; // the region it creases, -1 for a contour
};

double Cross(Point a, Point b) { return a.x * b.y - a.y * b.x; }

bool IsBent(Point a, Point b, Point c) {
    return glm::dot(glm::normalize(b - a), glm::normalize(c - b)) < std::cos(0.12);
}

// All contours and creases, cut where they meet.
class Net {
public:
    std::vector<Point> points;
    std::vector<Corner> corners;
    std::vector<Segment> segments;

    explicit Net(double width) : width(width) {}

    void Add(const Chain& chain, int crease) {
        size_t count = chain.points.size();
        for (size_t i = 0; i + (chain.closed ? 0 : 1) < count; i++) {
            size_t j = (i + 1) % count;
            int a = PointAt(chain.points[i], chain.corners[i]), b = PointAt(chain.points[j], chain.corners[j]);
            if (a != b) segments.push_back({a, b, crease});
        }
    }

    void Cut() {
        for (int pass = 0; pass < 3; pass++) {
            std::vector<std::vector<int>> cuts(segments.size());
            for (size_t i = 0; i < segments.size(); i++)
                for (size_t j = i + 1; j < segments.size(); j++) CutPair(i, j, cuts);
            std::vector<Segment> pieces;
            std::set<std::pair<int, int>> known;
            for (size_t i = 0; i < segments.size(); i++) {
                Segment segment = segments[i];
                Point start = points[segment.a];
                auto& cut = cuts[i];
                cut.push_back(segment.a);
                cut.push_back(segment.b);
                std::sort(cut.begin(), cut.end(),
                    [&](int p, int q) { return glm::distance(points[p], start) < glm::distance(points[q], start); });
                for (size_t k = 0; k + 1 < cut.size(); k++)
                    if (cut[k] != cut[k + 1] && known.insert(std::minmax(cut[k], cut[k + 1])).second)
                        pieces.push_back({cut[k], cut[k + 1], segment.crease});
            }
            segments = pieces;
        }
    }

private:
    int PointAt(Point point, Corner corner) {
        for (double rim : {0.0, width})
            if (std::abs(point.x - rim) < Near) point.x = rim;
        for (double rim : {0.0, Side})
            if (std::abs(point.y - rim) < Near) point.y = rim;
        for (size_t i = 0; i < points.size(); i++)
            if (std::abs(points[i].x - point.x) < Near && std::abs(points[i].y - point.y) < Near) {
                corners[i] = std::max(corners[i], corner);
                return int(i);
            }
        points.push_back(point);
        corners.push_back(corner);
        return int(points.size()) - 1;
    }

    void CutPair(size_t i, size_t j, std::vector<std::vector<int>>& cuts) {
        Segment s = segments[i], t = segments[j];
        Point a = points[s.a], b = points[s.b], c = points[t.a], d = points[t.b];
        if (std::max(a.x, b.x) + Near < std::min(c.x, d.x) || std::max(c.x, d.x) + Near < std::min(a.x, b.x) ||
            std::max(a.y, b.y) + Near < std::min(c.y, d.y) || std::max(c.y, d.y) + Near < std::min(a.y, b.y))
            return;
        bool touched = TouchEnd(s, t.a, cuts[i]) | TouchEnd(s, t.b, cuts[i]) | TouchEnd(t, s.a, cuts[j]) |
            TouchEnd(t, s.b, cuts[j]);
        if (touched || s.a == t.a || s.a == t.b || s.b == t.a || s.b == t.b) return;
        double across = Cross(b - a, d - c);
        if (std::abs(across) < 1e-9) return;
        double u = Cross(c - a, d - c) / across, v = Cross(c - a, b - a) / across;
        if (u <= 0 || u >= 1 || v <= 0 || v >= 1) return;
        int point = PointAt(a + (b - a) * u, Smooth);
        cuts[i].push_back(point);
        cuts[j].push_back(point);
    }

    bool TouchEnd(Segment segment, int point, std::vector<int>& cut) {
        if (point == segment.a || point == segment.b) return false;
        Point a = points[segment.a], along = points[segment.b] - a, to = points[point] - a;
        double place = glm::dot(to, along) / glm::dot(along, along);
        if (place <= 0 || place >= 1 || glm::distance(to, along * place) >= Near) return false;
        cut.push_back(point);
        return true;
    }

    double width;
};

} // namespace

void Line::Add(Point point, bool corner) {
    places.push_back(points.empty() ? 0 : places.back() + glm::distance(points.back(), point));
    points.push_back(point);
    if (corner) corners.push_back(places.back());
}

Point Line::At(double place) const {
    size_t next = std::upper_bound(places.begin(), places.end(), place) - places.begin();
    if (next == 0) return points.front();
    if (next == places.size()) return points.back();
    return glm::mix(points[next - 1], points[next], (place - places[next - 1]) / (places[next] - places[next - 1]));
}

double Line::PlaceNear(Point point) const {
    double best = 1e300, result = 0;
    for (size_t i = 0; i + 1 < points.size(); i++) {
        Point along = points[i + 1] - points[i], to = point - points[i];
        double part = std::clamp(glm::dot(to, along) / glm::dot(along, along), 0.0, 1.0);
        Point away = to - along * part;
        if (glm::dot(away, away) >= best) continue;
        best = glm::dot(away, away);
        result = places[i] + part * (places[i + 1] - places[i]);
    }
    return result;
}

double Line::Bulge(double from, double to, Point a, Point b) const {
    if (from > to) {
        std::swap(from, to);
        std::swap(a, b);
    }
    double most = 0;
    Point along = b - a;
    for (size_t i = std::upper_bound(places.begin(), places.end(), from) - places.begin();
         i < places.size() && places[i] < to; i++) {
        double part = std::clamp(glm::dot(points[i] - a, along) / glm::dot(along, along), 0.0, 1.0);
        Point away = points[i] - a - along * part;
        most = std::max(most, glm::dot(away, away));
    }
    return std::sqrt(most);
}

Borders::Borders(const Picture& picture) {
    double width = picture.Width();
    Net net(width);
    net.Add({{{0, 0}, {width, 0}, {width, Side}, {0, Side}}, {Firm, Firm, Firm, Firm}, true}, -1);
    for (size_t i = 0; i < picture.regions.size(); i++) {
        for (auto& shape : picture.regions[i].shapes) net.Add(shape, -1);
        for (auto& crease : picture.regions[i].creases) net.Add(crease, int(i));
    }
    net.Cut();

    auto regionAt = [&](Point point) { return point.x > width ? -1 : picture.RegionAt(point); };
    struct Link {
        int to, left, right;
    };
    std::vector<std::vector<Link>> links(net.points.size());
    auto unlink = [&](int from, int to) {
        std::erase_if(links[from], [&](const Link& link) { return link.to == to; });
    };
    for (auto& segment : net.segments) {
        Point a = net.points[segment.a], b = net.points[segment.b], middle = (a + b) / 2.0;
        if (middle.x > width + 0.01 || middle.x < -0.01 || middle.y < -0.01 || middle.y > Side + 0.01) continue;
        Point aside = glm::normalize(Point(a.y - b.y, b.x - a.x));
        int left = regionAt(middle + aside), right = regionAt(middle - aside);
        if (left == right && (segment.crease < 0 || left != segment.crease)) continue;
        links[segment.a].push_back({segment.b, left, right});
        links[segment.b].push_back({segment.a, right, left});
    }
    // Loose ends of contours come from rounding; a crease may end anywhere.
    for (bool changed = true; changed;) {
        changed = false;
        for (size_t i = 0; i < links.size(); i++)
            if (links[i].size() == 1 && links[i][0].left != links[i][0].right) {
                unlink(links[i][0].to, int(i));
                links[i].clear();
                changed = true;
            }
    }

    std::vector<int> nodeOf(net.points.size(), -1);
    auto makeNode = [&](int point) {
        if (nodeOf[point] < 0) {
            nodeOf[point] = int(nodes.size());
            nodes.push_back(net.points[point]);
        }
    };
    for (size_t i = 0; i < links.size(); i++) {
        if (links[i].empty()) continue;
        bool node =
            links[i].size() != 2 || links[i][0].left != links[i][1].right || links[i][0].right != links[i][1].left;
        if (node || net.corners[i] == Firm) makeNode(int(i));
    }
    std::set<std::pair<int, int>> walked;
    auto walk = [&](int start, const Link& first) {
        if (!walked.insert({start, first.to}).second) return;
        Border border;
        border.from = nodeOf[start];
        border.left = first.left;
        border.right = first.right;
        border.line.Add(net.points[start], false);
        int before = start, at = first.to;
        for (;;) {
            walked.insert({at, before});
            if (nodeOf[at] >= 0) break;
            int next = links[at][0].to == before ? links[at][1].to : links[at][0].to;
            border.line.Add(
                net.points[at], net.corners[at] && IsBent(net.points[before], net.points[at], net.points[next]));
            walked.insert({at, next});
            before = at;
            at = next;
        }
        border.line.Add(net.points[at], false);
        border.to = nodeOf[at];
        borders.push_back(border);
    };
    for (size_t i = 0; i < links.size(); i++)
        if (nodeOf[i] >= 0)
            for (auto& link : links[i]) walk(int(i), link);
    // Rings that touch nothing get a node of their own, at a corner when there is one.
    for (size_t i = 0; i < links.size(); i++)
        if (links[i].size() == 2 && net.corners[i] && !walked.count({int(i), links[i][0].to})) {
            makeNode(int(i));
            walk(int(i), links[i][0]);
        }
    for (size_t i = 0; i < links.size(); i++)
        if (links[i].size() == 2 && !walked.count({int(i), links[i][0].to})) {
            makeNode(int(i));
            walk(int(i), links[i][0]);
        }
}

} // namespace Drawings
