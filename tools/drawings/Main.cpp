/*
 * Turns the words of the command line into work on drawings: Run picks the command, Find turns
 * names into sorted paths, and the helpers paint or check the result. The make command reads text
 * descriptions and writes SVG files below Results; the other commands start from those files, so a
 * new picture has to be made first. A broken rule doesn't stop a run but shows in the exit code: 0
 * for success, 1 for a fault or an exception, 2 for wrong usage.
 */
#include <algorithm>
#include <cmath>
#include <iostream>

#include "tools/drawings/Canvas.h"
#include "tools/drawings/PictureReader.h"

namespace fs = std::filesystem;
using namespace Drawings;

namespace {

const fs::path Descriptions = "tools/drawings/pictures", Results = "assets/Drawings";

constexpr const char* Usage = R"(drawings make [NAME...]       pictures -> assets/Drawings, with checks
drawings part [NAME...]        only the layers of what is in assets/Drawings: no piece changes
drawings show FOLDER [NAME...]  each drawing as PNG: 1080 pixels, and its plan with coordinates
drawings story FOLDER [NAME...] each picture after each of its layers, and how many edges can't be seen
drawings sheet FILE [NAME...]   all drawings side by side, each at 200 pixels
drawings check [NAME...]        the numbers of each drawing; fails when one breaks a rule
Run it in the project's folder. NAME is a file name without its ending; none means all.
)";

// Files below a folder whose names are asked for, sorted.
std::vector<fs::path> Find(const fs::path& folder, const char* ending, const std::vector<std::string>& names) {
    std::vector<fs::path> files;
    for (auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.path().extension() == ending &&
            (names.empty() || std::count(names.begin(), names.end(), entry.path().stem().string())))
            files.push_back(entry.path());
    // Without names at least one file must turn up, otherwise at least as many as there are names.
    // Two names of which one exists give 1 < 2 and throw.
    if (files.size() < std::max<size_t>(names.size(), 1))
        throw std::runtime_error("no such picture in " + folder.string());
    // Directory iteration has no set order; sorting keeps the sheet and the printed lines in the
    // same order from run to run.
    std::sort(files.begin(), files.end());
    return files;
}

bool Check(const Drawing& drawing) {
    std::string text;
    auto faults = drawing.Check(text);
    std::cout << text;
    for (auto& fault : faults) std::cout << "  FAULT " << fault << "\n";
    return faults.empty();
}

void Show(const Drawing& drawing, const fs::path& folder) {
    Canvas picture(1080, 1080, 0);
    picture.Paint(drawing, 0, 0, 1080);
    picture.Save(folder / (drawing.name + ".png"));

    Canvas plan(1080, 1080, 0);
    plan.Paint(drawing, 0, 0, 1080);
    double scale = 1080 / Side;
    // Corners are in picture units, so scale takes them to pixels. The % 3 leads from the last
    // corner back to the first.
    for (auto& facet : drawing.facets)
        for (int i = 0; i < 3; i++)
            plan.Line(facet.corners[i] * scale, facet.corners[(i + 1) % 3] * scale, 0.7, 0xffffff);
    // Stops short of Side, so no grid line falls on the plan's edge. The labels show picture
    // units, not pixels.
    for (int at = 100; at < Side; at += 100) {
        plan.Line({at * scale, 0}, {at * scale, 1080}, 1, 0x00ffff);
        plan.Line({0, at * scale}, {1080, at * scale}, 1, 0x00ffff);
        plan.Text(std::to_string(at), at * scale + 3, 18, 20, 0xffff00);
        plan.Text(std::to_string(at), 3, at * scale - 3, 20, 0xffff00);
    }
    plan.Save(folder / (drawing.name + "-plan.png"));
}

// As the player sees it grow: what is still to come is white.
void Tell(const Drawing& drawing, const fs::path& folder) {
    constexpr int Size = 300, Gap = 20, Columns = 4;
    // Rounds up: 5 layers give (5 + 3) / 4 = 2 rows, on a canvas of 4 * 320 + 20 = 1300 by 2 * 340
    // + 20 = 700 pixels. The second Gap of a row holds the caption.
    int layers = int(drawing.layers.size()), rows = (layers + Columns - 1) / Columns;
    Canvas story(std::min(layers, Columns) * (Size + Gap) + Gap, rows * (Size + 2 * Gap) + Gap, 0xf4f1ea);
    for (int layer = 0; layer < layers; layer++) {
        double left = Gap + layer % Columns * (Size + Gap), top = Gap + layer / Columns * (Size + 2 * Gap);
        // A copy for each step, since later layers are painted white in it and the next step needs
        // their colours again.
        Drawing grown = drawing;
        for (auto& facet : grown.facets)
            if (facet.layer > layer) facet.color = 0xffffff;
        story.Paint(grown, left, top, Size);
        // Room for 99 characters; snprintf cuts a longer caption instead of writing past the end.
        char line[100];
        std::snprintf(line, sizeof line, "%s: %d pieces, %.0f%% of the edges unseen", drawing.layers[layer].c_str(),
            int(std::count_if(drawing.facets.begin(), drawing.facets.end(),
                [&](const Facet& facet) { return facet.layer == layer; })),
            drawing.HiddenEdges(layer) * 100);
        std::cout << drawing.name << " " << line << "\n";
        story.Text(line, left, top + Size + Gap, 18, 0x3a3640);
    }
    story.Save(folder / (drawing.name + "-story.png"));
}

void MakeSheet(const std::vector<fs::path>& files, const fs::path& result) {
    // Relies on Find never returning an empty list, as no columns would mean a division by zero. 7
    // files give 6 columns and 2 rows.
    int columns = std::min<int>(6, int(files.size())), rows = (int(files.size()) + columns - 1) / columns;
    Canvas sheet(columns * 220 + 20, rows * 240 + 20, 0xf4f1ea);
    for (size_t i = 0; i < files.size(); i++) {
        Drawing drawing = Drawing::Read(files[i]);
        double left = 20 + double(i % columns) * 220, top = 20 + double(i / columns) * 240;
        sheet.Paint(drawing, left, top, 200);
        sheet.Text(drawing.name, left + 100, top + 221, 18, 0x3a3640, true);
    }
    sheet.Save(result);
}

// Takes its words by value because it strips the command and the place from them; what remains are
// the names.
int Run(std::vector<std::string> words) {
    std::string command = words.empty() ? "" : words[0];
    bool wantsPlace = command == "show" || command == "story" || command == "sheet";
    if ((command != "make" && command != "part" && command != "check" && !wantsPlace) ||
        (wantsPlace && words.size() < 2)) {
        std::cout << Usage;
        return 2;
    }
    std::string place = wantsPlace ? words[1] : "";
    words.erase(words.begin(), words.begin() + (wantsPlace ? 2 : 1));
    bool good = true;
    if (command == "make" || command == "part") {
        for (auto& file : Find(Descriptions, ".txt", words)) {
            Picture picture = ReadPicture(file);
            fs::path result = Results / picture.collection / (picture.name + ".svg");
            Drawing drawing = command == "make" ? Draw(picture) : Drawing::Read(result);
            if (command == "part") drawing.TakeLayers(picture);
            // Written before the check, so a drawing that breaks a rule is still there for show
            // and story.
            drawing.Write(result);
            // Check stands on the right of &=, so it runs for each drawing even after one has
            // failed.
            good &= Check(drawing);
        }
        return good ? 0 : 1;
    }
    auto files = Find(Results, ".svg", words);
    if (command == "sheet") {
        MakeSheet(files, place);
        return 0;
    }
    for (auto& file : files) {
        Drawing drawing = Drawing::Read(file);
        if (command == "show")
            Show(drawing, place);
        else if (command == "story")
            Tell(drawing, place);
        else
            good &= Check(drawing);
    }
    return good ? 0 : 1;
}

} // namespace

int main(int count, char** words) {
    try {
        // Skips the program's own name. An exception ends the whole run, but drawings written
        // before it stay.
        return Run({words + 1, words + count});
    } catch (std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
