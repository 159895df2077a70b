#include "tools/drawings/PictureReader.h"

#include <cmath>
#include <fstream>
#include <functional>
#include <map>
#include <numbers>
#include <sstream>
#include <stdexcept>

namespace Drawings {

namespace {

// Points as written: "x,y" is a corner, "!x,y" one that is always kept, "~x,y" a place the line passes smoothly.
struct Mark {
    Point position;
    Corner corner;
};

// A smooth line through marks, straight between two corners.
Chain ThroughMarks(const std::vector<Mark>& marks, bool closed) {
    Chain chain;
    chain.closed = closed;
    int count = int(marks.size());
    auto direction = [&](int i) {
        if (!closed && (i == 0 || i == count - 1)) return Point(0);
        Point before = marks[i].position - marks[(i + count - 1) % count].position;
        Point after = marks[(i + 1) % count].position - marks[i].position;
        double a = glm::length(before), b = glm::length(after);
        return glm::normalize(before / a * b + after / b * a);
    };
    auto smooth = [&](int i) { return marks[i].corner == Smooth && (closed || (i > 0 && i < count - 1)); };
    for (int i = 0; i + (closed ? 0 : 1) < count; i++) {
        int next = (i + 1) % count;
        Point a = marks[i].position, b = marks[next].position;
        double length = glm::distance(a, b);
        chain.points.push_back(a);
        chain.corners.push_back(smooth(i) ? Smooth : std::max(marks[i].corner, Sharp));
        if (!smooth(i) && !smooth(next)) continue;
        Point first = a + direction(i) * length / 3.0, second = b - direction(next) * length / 3.0;
        if (!smooth(i)) first = a + (b + (second - b) * 1.5 - a) * 2.0 / 3.0;
        if (!smooth(next)) second = b + (a + (first - a) * 1.5 - b) * 2.0 / 3.0;
        int steps = std::clamp(int(length / 4), 2, 20);
        for (int k = 1; k < steps; k++) {
            double t = double(k) / steps, u = 1 - t;
            chain.points.push_back(u * u * u * a + 3 * u * u * t * first + 3 * u * t * t * second + t * t * t * b);
            chain.corners.push_back(Smooth);
        }
    }
    if (!closed) {
        chain.points.push_back(marks.back().position);
        chain.corners.push_back(Sharp);
    }
    return chain;
}

Chain Ellipse(Point center, double width, double height, double turn) {
    Chain chain;
    int count = std::clamp(int(std::max(width, height)), 16, 96);
    for (int i = 0; i < count; i++) {
        double angle = 2 * std::numbers::pi * i / count;
        Point point(std::cos(angle) * width, std::sin(angle) * height);
        chain.points.push_back(center +
            Point(point.x * std::cos(turn) - point.y * std::sin(turn),
                point.x * std::sin(turn) + point.y * std::cos(turn)));
        chain.corners.push_back(Smooth);
    }
    return chain;
}

class Reader {
public:
    explicit Reader(Picture& picture) : picture(picture) {}

    void ReadLine(const std::string& line) {
        words.clear();
        std::istringstream stream(line);
        for (std::string word; stream >> word;) {
            if (word == "#" || (words.empty() && word[0] == '#')) break;
            words.push_back(word);
        }
        next = 0;
        if (words.empty()) return;
        auto command = commands.find(Word());
        if (command == commands.end()) throw std::runtime_error("unknown word " + words[0]);
        command->second(*this);
        if (next != words.size()) throw std::runtime_error("unexpected " + words[next]);
    }

private:
    bool More() const { return next < words.size(); }

    std::string Word() {
        if (!More()) throw std::runtime_error("something is missing at the end");
        return words[next++];
    }

    bool Take(const char* word) {
        if (!More() || words[next] != word) return false;
        next++;
        return true;
    }

    static double ParseNumber(const std::string& text) {
        size_t end = 0;
        double value = 0;
        try {
            value = std::stod(text, &end);
        } catch (std::exception&) {
            end = 0;
        }
        if (end == 0 || end != text.size() || !std::isfinite(value)) throw std::runtime_error(text + " is no number");
        return value;
    }

    double Number() { return ParseNumber(Word()); }

    Mark OneMark() {
        std::string word = Word();
        Corner corner = word[0] == '~' ? Smooth : word[0] == '!' ? Firm : Sharp;
        size_t start = corner != Sharp;
        size_t comma = word.find(',');
        if (comma == std::string::npos) throw std::runtime_error(word + " is no point x,y");
        return {{ParseNumber(word.substr(start, comma - start)), ParseNumber(word.substr(comma + 1))}, corner};
    }

    Chain Marks(bool closed) {
        std::vector<Mark> marks;
        while (More()) {
            marks.push_back(OneMark());
            if (marks.size() > 1 && marks[marks.size() - 2].position == marks.back().position)
                throw std::runtime_error("the same point twice");
        }
        if (marks.size() < (closed ? 3 : 1)) throw std::runtime_error("too few points");
        return ThroughMarks(marks, closed);
    }

    Region& Current() {
        if (picture.regions.empty()) throw std::runtime_error("no region yet");
        return picture.regions.back();
    }

    int RegionNamed(const std::string& name) {
        for (size_t i = 0; i < picture.regions.size(); i++)
            if (picture.regions[i].name == name) return int(i);
        throw std::runtime_error("no region " + name);
    }

    int LayerNamed(const std::string& name) {
        for (size_t i = 0; i < picture.layers.size(); i++)
            if (picture.layers[i].name == name) return int(i);
        throw std::runtime_error("no layer " + name);
    }

    Accent ReadAccent() {
        Accent accent;
        accent.amount = Number();
        accent.reach = Number();
        if (accent.reach <= 0) throw std::runtime_error("the reach must be above 0");
        accent.path = Marks(false);
        return accent;
    }

    void ReadRamp() {
        if (!More()) throw std::runtime_error("a ramp needs colours");
        Ramp ramp;
        if (words[next][0] != '#') {
            std::string name = Word();
            if (!More()) {
                auto known = ramps.find(name);
                if (known == ramps.end()) throw std::runtime_error("no ramp " + name);
                Current().ramp = known->second;
                return;
            }
            while (More()) ramp.Add(Color());
            ramps[name] = ramp;
            return;
        }
        while (More()) ramp.Add(Color());
        Current().ramp = ramp;
    }

    void ReadWash() {
        Wash wash;
        std::istringstream names(Word());
        for (std::string name; std::getline(names, name, ',');) {
            bool known = false;
            for (size_t i = 0; i < picture.regions.size(); i++) known |= picture.Reaches({{name}}, int(i));
            if (!known) throw std::runtime_error("no region or layer " + name);
            wash.names.push_back(name);
        }
        Ramp color;
        color.Add(Color());
        wash.color = color.colors[0];
        wash.reach = Number();
        wash.shape = Marks(words.size() - next > 2);
        picture.washes.push_back(wash);
    }

    unsigned Color() {
        std::string word = Word();
        if (word.size() != 7 || word[0] != '#' ||
            word.find_first_not_of("0123456789abcdefABCDEF", 1) != std::string::npos)
            throw std::runtime_error(word + " is no colour #rrggbb");
        return unsigned(std::stoul(word.substr(1), nullptr, 16));
    }

    // copy OLD NEW, then any of: move x,y | turn DEGREES x,y | flip X | scale FACTOR x,y | tone AMOUNT | inside REGION
    // | layer NAME
    void Copy() {
        Region region = picture.regions[RegionNamed(Word())];
        region.name = Word();
        while (More()) {
            std::function<Point(Point)> change;
            std::string word = Word();
            if (word == "tone") {
                region.tone += Number();
                continue;
            }
            if (word == "inside") {
                region.inside = RegionNamed(Word());
                continue;
            }
            if (word == "layer") {
                region.layer = LayerNamed(Word());
                continue;
            }
            if (word == "move") {
                Point by = OneMark().position;
                change = [=](Point p) { return p + by; };
            } else if (word == "turn") {
                double angle = Number() * std::numbers::pi / 180;
                Point center = OneMark().position;
                region.grainAngle += angle;
                change = [=](Point p) {
                    p -= center;
                    return center +
                        Point(p.x * std::cos(angle) - p.y * std::sin(angle),
                            p.x * std::sin(angle) + p.y * std::cos(angle));
                };
            } else if (word == "flip") {
                double x = Number();
                region.grainAngle = -region.grainAngle;
                change = [=](Point p) { return Point(2 * x - p.x, p.y); };
            } else if (word == "scale") {
                double factor = Number();
                Point center = OneMark().position;
                for (auto& ridge : region.ridges) {
                    ridge.reach *= factor;
                    ridge.amount *= factor;
                }
                for (auto& glow : region.glows) glow.reach *= factor;
                region.domeHeight *= factor;
                region.domeReach *= factor;
                change = [=](Point p) { return center + (p - center) * factor; };
            } else {
                throw std::runtime_error("a copy can't " + word);
            }
            auto all = [&](Chain& chain) {
                for (auto& point : chain.points) point = change(point);
            };
            for (auto& shape : region.shapes) all(shape);
            for (auto& crease : region.creases) all(crease);
            for (auto& ridge : region.ridges) all(ridge.path);
            for (auto& glow : region.glows) all(glow.path);
            for (auto& fade : region.fades) {
                fade.from = change(fade.from);
                fade.to = change(fade.to);
            }
            Point slope = change(region.tilt) - change(Point(0));
            if (slope != Point(0)) region.tilt = glm::normalize(slope) * glm::length(region.tilt);
        }
        picture.regions.push_back(region);
    }

    Picture& picture;
    std::map<std::string, Ramp> ramps;
    std::vector<std::string> words;
    size_t next = 0;

    static const std::map<std::string, std::function<void(Reader&)>> commands;
};

const std::map<std::string, std::function<void(Reader&)>> Reader::commands = {
    {"light",
        [](Reader& r) {
            r.picture.light = {r.Number(), 0, 0};
            r.picture.light.y = r.Number();
            r.picture.light.z = r.Number();
        }},
    {"mirrored", [](Reader& r) { r.picture.mirrored = true; }},
    {"roomy", [](Reader& r) { r.picture.roomy = true; }},
    {"seed", [](Reader& r) { r.picture.seed = unsigned(r.Number()); }},
    {"layer",
        [](Reader& r) {
            Layer layer{r.Word()};
            if (r.Take("like")) {
                layer.like = r.LayerNamed(r.Word());
                layer.uneven = r.picture.layers[layer.like].uneven;
                if (r.More()) layer.part = r.Marks(true);
            } else {
                layer.like = int(r.picture.layers.size());
                layer.pieces = int(r.Number());
                if (layer.pieces < 1) throw std::runtime_error("a layer needs pieces");
                layer.uneven = r.Take("uneven");
            }
            r.picture.layers.push_back(layer);
        }},
    {"region",
        [](Reader& r) {
            Region region;
            region.name = r.Word();
            region.layer = r.LayerNamed(r.Word());
            if (r.Take("inside")) region.inside = r.RegionNamed(r.Word());
            r.picture.regions.push_back(region);
        }},
    {"facet",
        [](Reader& r) {
            Region facet{.name = r.Word(), .vary = 0, .contrast = 0};
            facet.layer = r.LayerNamed(r.Word());
            facet.ramp.Add(r.Color());
            facet.size = r.Number();
            facet.shapes = {r.Marks(true)};
            for (Corner& corner : facet.shapes[0].corners) corner = Firm;
            r.picture.regions.push_back(facet);
        }},
    {"copy", [](Reader& r) { r.Copy(); }},
    {"everywhere", [](Reader& r) { r.Current().everywhere = true; }},
    {"shape", [](Reader& r) { r.Current().shapes.push_back(r.Marks(true)); }},
    {"circle",
        [](Reader& r) {
            Point center = r.OneMark().position;
            double radius = r.Number();
            r.Current().shapes.push_back(Ellipse(center, radius, radius, 0));
        }},
    {"ellipse",
        [](Reader& r) {
            Point center = r.OneMark().position;
            double width = r.Number(), height = r.Number();
            r.Current().shapes.push_back(
                Ellipse(center, width, height, r.More() ? r.Number() * std::numbers::pi / 180 : 0));
        }},
    {"crease", [](Reader& r) { r.Current().creases.push_back(r.Marks(false)); }},
    {"ramp", [](Reader& r) { r.ReadRamp(); }},
    {"dome",
        [](Reader& r) {
            r.Current().domeHeight = r.Number();
            r.Current().domeReach = r.Number();
            if (r.Current().domeReach <= 0) throw std::runtime_error("the reach must be above 0");
        }},
    {"ridge", [](Reader& r) { r.Current().ridges.push_back(r.ReadAccent()); }},
    {"glow", [](Reader& r) { r.Current().glows.push_back(r.ReadAccent()); }},
    {"wash", [](Reader& r) { r.ReadWash(); }},
    {"tilt",
        [](Reader& r) {
            r.Current().tilt.x = r.Number();
            r.Current().tilt.y = r.Number();
        }},
    {"tone", [](Reader& r) { r.Current().tone = r.Number(); }},
    {"fade",
        [](Reader& r) {
            Fade fade;
            fade.amount = r.Number();
            fade.from = r.OneMark().position;
            fade.to = r.OneMark().position;
            if (fade.from == fade.to) throw std::runtime_error("a fade needs two places");
            r.Current().fades.push_back(fade);
        }},
    {"rough", [](Reader& r) { r.Current().rough = r.Number(); }},
    {"vary", [](Reader& r) { r.Current().vary = r.Number(); }},
    {"contrast", [](Reader& r) { r.Current().contrast = r.Number(); }},
    {"size", [](Reader& r) { r.Current().size = r.Number(); }},
    {"grain",
        [](Reader& r) {
            r.Current().grainAngle = r.Number() * std::numbers::pi / 180;
            r.Current().grainRatio = r.Number();
            if (r.Current().grainRatio < 1) throw std::runtime_error("the grain's ratio is 1 or more");
        }},
};

} // namespace

Picture ReadPicture(const std::filesystem::path& file) {
    std::ifstream stream(file);
    if (!stream) throw std::runtime_error("can't read " + file.string());
    Picture picture;
    picture.name = file.stem().string();
    picture.collection = file.parent_path().filename().string();
    Reader reader(picture);
    std::string line;
    for (int number = 1; std::getline(stream, line); number++) {
        try {
            reader.ReadLine(line);
        } catch (std::exception& error) {
            throw std::runtime_error(file.filename().string() + ":" + std::to_string(number) + ": " + error.what());
        }
    }
    if (picture.regions.empty() || !picture.regions[0].everywhere)
        throw std::runtime_error(file.filename().string() + ": the first region must be everywhere");
    for (size_t i = 0; i < picture.regions.size(); i++)
        if (picture.RampOf(int(i)).colors.empty())
            throw std::runtime_error(file.filename().string() + ": region " + picture.regions[i].name + " has no ramp");
    picture.light = glm::normalize(picture.light);
    return picture;
}

} // namespace Drawings
