#include <cmath>
#include <fstream>
#include <functional>
#include <gmock/gmock.h>
#include <map>
#include <numbers>

#include "engine/device/Files.h"
#include "game/board/NumbersFontManager.h"
#include "game/board/Palette.h"
#include "game/board/Puzzle.h"
#include "game/pictures/Artwork.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tools/baker/Svg2MeshNotWindow.h"
#include "tools/drawings/Drawing.h"
#include "tools/drawings/Mesh.h"
#include "tools/drawings/PictureReader.h"

namespace Drawings {

namespace fs = std::filesystem;

namespace {

// A chequered board of 200 right-angled pieces in four layers.
Drawing Board() {
    Drawing board{"Board", "Tests", {"A", "B", "C", "D"}, {}};
    for (int y = 0; y < 10; y++)
        for (int x = 0; x < 10; x++) {
            Point a(x * 80, y * 80), b = a + Point(80, 0), c = a + Point(80, 80), d = a + Point(0, 80);
            int layer = y / 5 * 2 + x / 5;
            board.facets.push_back({{a, b, c}, 0xff8800, layer});
            board.facets.push_back({{a, c, d}, 0x0088ff, layer});
        }
    return board;
}

std::vector<std::string> FaultsOf(const Drawing& drawing) {
    std::string numbers;
    return drawing.Check(numbers);
}

Picture Read(const std::string& text) {
    TemporaryFolder folder;
    fs::path file = folder.Path() / "Tests" / "Picture.txt";
    fs::create_directories(file.parent_path());
    std::ofstream(file) << text;
    return ReadPicture(file);
}

} // namespace

TEST(DrawingsTest, FindsWhatBreaksAPuzzle) {
    EXPECT_THAT(FaultsOf(Board()), testing::IsEmpty());
    struct Case {
        const char* fault;
        std::function<void(Drawing&)> spoil;
    };
    for (auto& [fault, spoil] : std::vector<Case>{
             {"sides without a neighbour near", [](Drawing& d) { d.facets[90].corners[1].x += 0.002; }},
             {"area", [](Drawing& d) { d.facets.pop_back(); }},
             {"sides without a neighbour", [](Drawing& d) { d.facets.push_back(d.facets[7]); }},
             {"smallest angle of A near",
                 [](Drawing& d) {
                     d.facets[0].corners[1] = {60, 50};
                 }},
             {"smallest piece of A near",
                 [](Drawing& d) {
                     d.facets[0].corners = {Point(0), Point(30, 0), Point(30, 30)};
                 }},
             {"smallest radius of A near",
                 [](Drawing& d) {
                     for (auto& facet : d.facets)
                         for (auto& corner : facet.corners) corner *= 0.5;
                 }},
             {"readable numbers of A",
                 [](Drawing& d) {
                     for (auto& facet : d.facets)
                         for (auto& corner : facet.corners) corner *= 0.5;
                 }},
             {"layer E is empty", [](Drawing& d) { d.layers.push_back("E"); }},
             {"pieces of A",
                 [](Drawing& d) {
                     for (auto& facet : d.facets) facet.layer &= 2;
                 }},
             {"pieces of D", [](Drawing& d) { d.collection = "Tutorial"; }}, // too many for a first lesson
         }) {
        Drawing drawing = Board();
        spoil(drawing);
        EXPECT_THAT(FaultsOf(drawing), testing::Contains(testing::HasSubstr(fault)));
    }
}

TEST(DrawingsTest, TellsHowManyEdgesCannotBeSeen) {
    Drawing board = Board();
    EXPECT_EQ(board.HiddenEdges(0), 0);
    for (int i = 0; i < 10; i++) board.facets[i].color = 0xff8800 + i % 2; // a row, which melts into the next one too
    EXPECT_NEAR(board.HiddenEdges(0), 14.0 / 65, 1e-9);
}

// What the check calls readable is what the board shows at the normal zoom.
TEST(DrawingsTest, TheBoardShowsTheNumbersOfReadablePieces) {
    auto scale = [](double radius) {
        float side = float(radius * 2 * std::sqrt(3.0));
        std::vector<Engine::Vector3> corners{{0, 0, 0}, {side, 0, 0}, {side / 2, float(radius * 3), 0}};
        return Game::NumbersFontManager::CalculateFontScale(corners, {side / 2, radius}, Game::PieceNumber{10});
    };
    using Numbers = Game::NumbersFontManager;
    EXPECT_NEAR(scale(ReadableRadius) * Numbers::FontSize, Numbers::SmallestShown, 0.3f);
}

TEST(DrawingsTest, ReadsWhatItWrote) {
    Drawing board = Board();
    fs::path file = fs::path(testing::TempDir()) / "Tests" / "Board.svg";
    board.Write(file);
    Drawing copy = Drawing::Read(file);
    EXPECT_EQ(copy.layers, board.layers);
    ASSERT_EQ(copy.facets.size(), board.facets.size());
    for (size_t i = 0; i < copy.facets.size(); i++) EXPECT_EQ(copy.facets[i].color, board.facets[i].color) << i;
    EXPECT_THAT(FaultsOf(copy), testing::IsEmpty());
}

TEST(DrawingsTest, DividesRegionsThatLieOnEachOther) {
    for (std::string mirrored : {"", "mirrored\n"}) {
        Drawing drawing = Draw(Read(mirrored + R"(
layer Ground 44 uneven
layer Disc 50
layer Stripe 40
region ground Ground
everywhere
ramp #0000ff #0000ff
region disc Disc
circle 400,400 250
ramp #ff0000 #ff0000
region stripe Stripe inside disc
shape -50,350 850,350 850,450 -50,450
ramp #00ff00 #00ff00
)"),
            4);
        EXPECT_THAT(FaultsOf(drawing), testing::IsEmpty()) << mirrored;
        double areas[3] = {};
        for (auto& facet : drawing.facets) {
            Point ab = facet.corners[1] - facet.corners[0], ac = facet.corners[2] - facet.corners[0];
            areas[facet.layer] += (ab.x * ac.y - ab.y * ac.x) / 2;
        }
        double disc = std::numbers::pi * 250 * 250;
        EXPECT_NEAR(areas[1] + areas[2], disc, disc * 0.08);
        EXPECT_NEAR(areas[2], 49600, 49600 * 0.08);
    }
}

TEST(DrawingsTest, AFacetIsOnePieceInItsColour) {
    Drawing drawing = Draw(Read(R"(
layer Ground 40
layer Gem 2
region ground Ground
everywhere
ramp #0000ff #0000ff
facet lit Gem #ffcc20 1.2 300,300 500,300 400,520
facet dark Gem #a04010 0.8 500,300 540,480 400,520
)"),
        4);
    std::map<unsigned, int> pieces;
    for (auto& facet : drawing.facets)
        if (facet.layer == 1) pieces[facet.color]++;
    EXPECT_THAT(pieces, testing::ElementsAre(testing::Pair(0xa04010, 1), testing::Pair(0xffcc20, 1)));
}

TEST(DrawingsTest, SaysWhichRegionIsTooSmallForAPiece) {
    Drawing drawing = Draw(Read(R"(
layer Ground 40
layer Eyes 10
ramp dark #000000 #000000
region ground Ground
everywhere
ramp #0000ff #0000ff
region left Eyes
circle 300,350 8
ramp dark
region covered Eyes
circle 500,350 20
ramp dark
region right Eyes
circle 500,350 60
ramp dark
)"),
        4);
    EXPECT_THAT(FaultsOf(drawing), testing::Contains("region left is too small for a piece"));
    EXPECT_THAT(drawing.lost, testing::SizeIs(1)); // what lies under others may stay there
}

// Both halves of an uneven layer are polished at once, and the right one keeps its rim too.
TEST(DrawingsTest, AMirroredHorizonLeavesNoHole) {
    Drawing drawing = Draw(Read(R"(
mirrored
layer Eyes 14
layer Belly 20
layer Coat 22
layer Sky 20 uneven
layer Wings 14
ramp coat #140c3c #98b8e8
region sky Sky
everywhere
ramp #e0688c #ffdcb0
region ice Sky
shape -20,640 ~200,610 410,620 410,820 -20,820
ramp #3c88b4 #dcf8f4
region wing Wings
shape 300,380 ~210,430 ~150,540 !140,630 ~210,600 300,520
ramp coat
region body Coat
shape 410,90 ~310,104 ~226,180 ~212,290 ~230,380 ~200,520 ~230,660 !300,690 410,700
ramp coat
region belly Belly inside body
shape 410,400 ~310,400 ~264,500 ~276,600 !330,650 410,660
region foot Wings
shape !376,690 !300,690 !220,716 !240,756 !340,756
ramp coat
)"),
        4);
    EXPECT_THAT(FaultsOf(drawing), testing::Not(testing::Contains(testing::HasSubstr("without a neighbour"))));
}

// Its corners lie on one circle.
TEST(DrawingsTest, WheelsCanBeDrawn) {
    for (int radius : {200, 228, 262, 300}) {
        std::string wheel = "layer Ground 40\nlayer Wheel 40\nregion ground Ground\neverywhere\nramp #0000ff #0000ff\n";
        for (int r : {radius, radius / 2}) {
            wheel += "region wheel" + std::to_string(r) + " Wheel\nramp #ff0000 #ff0000\nshape";
            for (int i = 0; i < 12; i++) {
                Point corner =
                    400.0 + double(r) * Point(std::cos(i * std::numbers::pi / 6), std::sin(i * std::numbers::pi / 6));
                wheel += " !" + std::to_string(corner.x) + "," + std::to_string(corner.y);
            }
            wheel += "\n";
        }
        Picture picture = Read(wheel);
        Dice dice(1);
        EXPECT_GE(Triangulate(picture, Borders(picture), dice).fixedEdges.size(), 24u) << radius;
    }
}

// What the player has placed stays in its place when the layers are played in another order.
TEST(DrawingsTest, PiecesStayWhenALayerIsPartedOrMoved) {
    auto read = [](const std::string& layers, const std::string& change) {
        return Read(layers + R"(
region ground Ground
everywhere
ramp #0000ff #0000ff
region sun Suns
circle 200,400 120
ramp #ff0000 #ff0000
copy sun moon move 400,0)" +
            change);
    };
    auto placesOf = [](const Picture& picture) {
        Dice dice(1);
        std::vector<Point> places;
        for (auto& vertex : Triangulate(picture, Borders(picture), dice).vertices) places.push_back(vertex.position);
        return places;
    };
    Picture before = read("layer Ground 40\nlayer Suns 40", ""),
            after = read("layer Moon 40\nlayer Suns like Moon\nlayer Ground 40", " layer Moon");
    EXPECT_EQ(after.regions[2].layer, 0);
    EXPECT_EQ(placesOf(after), placesOf(before));
}

// Its pieces get other numbers then.
TEST(DrawingsTest, APictureThatWasBegunBeforeALayerWasPartedKeepsWhatIsPlaced) {
    Picture picture = ReadPicture("tools/drawings/pictures/Animals/Fox.txt");
    Drawing parted = Drawing::Read("assets/Drawings/Animals/Fox.svg"), whole = parted;
    for (auto& facet : whole.facets)
        if (auto& layer = picture.layers[facet.layer]; !layer.part.points.empty()) facet.layer = layer.like;
    auto bake = [](const Drawing& drawing) {
        TemporaryFolder folder;
        drawing.Write(folder.Path() / "Fox.svg");
        std::string text = Engine::Files::ReadText(folder.Path() / "Fox.svg");
        return Baker::Svg2MeshNotWindow::Convert(Engine::TextAsset({text.begin(), text.end()}));
    };
    Game::SerializedStateData record;
    auto placesOfPlaced = [&] {
        std::vector<std::pair<long, long>> places;
        for (size_t i = 0; i < record.Places.size(); i++)
            if (record.Progress[i] == 1)
                places.emplace_back(std::lround(record.Places[i].x), std::lround(record.Places[i].y));
        return places;
    };
    record.FitTo(*bake(whole));
    for (size_t i = 0; i < record.Progress.size(); i += 2) record.Progress[i] = 1;
    auto before = placesOfPlaced();
    record.FitTo(*bake(parted));
    EXPECT_NE(placesOfPlaced(), before);
    EXPECT_THAT(placesOfPlaced(), testing::UnorderedElementsAreArray(before));

    // The text alone brings the pieces back into their layers.
    whole.TakeLayers(picture);
    ASSERT_EQ(whole.facets.size(), parted.facets.size());
    for (size_t i = 0; i < parted.facets.size(); i++) EXPECT_EQ(whole.facets[i].layer, parted.facets[i].layer) << i;
}

TEST(DrawingsTest, NamesTheLineThatIsWrong) {
    const std::string start = "layer Sky 20\nregion sky Sky\neverywhere\nramp #000000 #ffffff\n";
    for (std::string wrong : {"colour red", "shape 1,2 3,4", "shape 1,2 3 5,6", "circle 5,5", "circle 5,5 x",
             "ramp #12345g", "region cloud Clouds", "dome 10 0", "tone 1 2", "copy moon sun", "shape 1,nan 2,2 3,3"}) {
        try {
            Read(start + wrong + "\n");
            ADD_FAILURE() << wrong << " was accepted";
        } catch (std::runtime_error& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr("Picture.txt:5: ")) << wrong;
        }
    }
}

// Every picture of the game is a good puzzle.
TEST(DrawingsTest, EveryPictureKeepsTheRules) {
    int count = 0;
    for (auto& entry : fs::recursive_directory_iterator("assets/Drawings"))
        if (entry.path().extension() == ".svg") {
            EXPECT_THAT(FaultsOf(Drawing::Read(entry.path())), testing::IsEmpty()) << entry.path();
            count++;
        }
    EXPECT_GT(count, 0);
}

// Also where red or green looks dark.
TEST(DrawingsTest, EveryNumberStandsOutFromItsPieceForEveryEye) {
    const std::map<std::string, glm::dvec3> eyes{
        {"usual", {0.213, 0.715, 0.072}}, {"protan", {0.114, 0.783, 0.103}}, {"deutan", {0.278, 0.667, 0.055}}};
    auto light = [](Engine::Color color, glm::dvec3 eye) {
        auto linear = [](double part) {
            return part <= 0.04045 ? part / 12.92 : std::pow((part + 0.055) / 1.055, 2.4);
        };
        return glm::dot(glm::dvec3(linear(color.r), linear(color.g), linear(color.b)), eye) + 0.05;
    };
    for (auto& entry : fs::recursive_directory_iterator("assets/Drawings")) {
        if (entry.path().extension() != ".svg") continue;
        std::map<std::string, int> faint;
        for (auto& facet : Drawing::Read(entry.path()).facets) {
            Engine::Color piece = Engine::ToColor({std::uint8_t(facet.color >> 16), std::uint8_t(facet.color >> 8),
                              std::uint8_t(facet.color), 255}),
                          number = Game::Palette::InkOn(piece);
            for (auto& [name, eye] : eyes) {
                double one = light(piece, eye), two = light(number, eye);
                faint[name] += std::max(one, two) / std::min(one, two) < (name == "usual" ? 4.5 : 3);
            }
        }
        for (auto& [name, count] : faint) EXPECT_EQ(count, 0) << entry.path() << " " << name;
    }
}

} // namespace Drawings
