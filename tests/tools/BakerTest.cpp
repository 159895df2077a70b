#include "tools/baker/Baker.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/core/JsonNode.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/graphics/Mesh.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tools/baker/Svg2MeshNotWindow.h"

using namespace Engine;

namespace {

std::string said;

Ref<Mesh> Convert(const std::string& shapes) {
    said.clear();
    Callback<void(Log::Level, std::string_view)> listener(
        [](Log::Level, std::string_view line) { said += std::string(line) + "\n"; });
    Log::OnWritten += listener;
    std::string text = "<svg><style>.st0{fill:#FF0000;}\n.st1{fill:#0000FF;}</style>" + shapes + "</svg>";
    TextAsset drawing({text.begin(), text.end()});
    drawing.SetName("Sketch");
    auto mesh = Baker::Svg2MeshNotWindow::Convert(drawing);
    Log::OnWritten -= listener;
    return mesh;
}

}

TEST(BakerTest, GroupsBecomeLayersAndPiecesAreNumberedFromTheMiddle) {
    auto mesh = Convert(
        R"(<g id="Layer_0"><polygon class="st0" points="0.000,0.000 100.000,0.000 100.000,100.000 0.000,100.000"/></g>
        <g id="Layer_x5F_1_1_"><path class="st1" d="M100.000,0.000L200.000,0.000l0.000,100.000z"/><polygon class="st0" points="300.000,0.000 400.000,0.000 300.000,100.000"/></g>)");
    ASSERT_TRUE(mesh) << said;
    ASSERT_EQ(mesh->VertexCount(), 12);
    EXPECT_EQ(said, "");
    EXPECT_EQ(mesh->GetBounds().Size().x, 400);
    std::vector<Vector3> data;
    for (int i = 0; i < 12; i += 3) data.push_back(mesh->Normals()[i]);
    EXPECT_EQ(data, (std::vector<Vector3>{{1, 0, 0}, {2, 0, 0}, {1, 1, 0}, {2, 1, 0}}));
    EXPECT_EQ(mesh->Colors()[6], (Color{0, 0, 1, 1}));
    // The page counts downwards.
    EXPECT_GT(mesh->Vertices()[6].y, 0);
}

TEST(BakerTest, ReadsEveryWayToWriteStraightLines) {
    // The same triangle each time, in the colour 10, 20, 30.
    for (const char* path : {"M0.000,0.000L100.000,0.000L100.000,100.000z", "M0.000,0.000H100.000L100.000,100.000Z",
             "m0.000,0.000 100.000,0.000 0.000,100.000z", "M0.000 0.000 100.000 0.000 100.000 100.000",
             "M100.000,100.000l-100.000-100.000h100.000z", "M0.000,0.000L100.000,0.000,100.000,100.000 0.000,0.000z"}) {
        std::string shape = R"-(<path style="stroke-width:2;fill:rgb(10,20,30);stroke:rgb(1,2,3)" d=")-";
        shape += std::string(path) + "\"/>";
        auto mesh = Convert("<g id=\"Layer_0\">" + shape +
            R"(</g><g id="Layer_1"><polygon class="st0" points="300.000,0.000 400.000,0.000 300.000,100.000"/></g>)");
        ASSERT_TRUE(mesh) << path << said;
        ASSERT_EQ(mesh->VertexCount(), 6) << path;
        EXPECT_EQ(said, "") << path;
        EXPECT_EQ(ToColor32(mesh->Colors()[0]), (Color32{10, 20, 30})) << path;
        std::set<std::pair<float, float>> corners;
        for (int i = 0; i < 3; i++) corners.emplace(mesh->Vertices()[i].x, mesh->Vertices()[i].y);
        EXPECT_EQ(corners, (std::set<std::pair<float, float>>{{-200, 50}, {-100, 50}, {-100, -50}})) << path;
    }
}

TEST(BakerTest, PicturesStayWithoutADrawingThatCanBeUsed) {
    TemporaryFolder folder;
    auto whole = Application::AssetsFolder(), drawings = folder.Path() / "Drawings/Animals",
         pictures = folder.Path() / "Resources/Pictures/Animals",
         collection = folder.Path() / "Resources/Collections/Animals.json";
    Application::SetAssetsFolder(folder.Path());
    Files::CreateFolder(pictures);
    Files::WriteSafely(pictures / "Fox.mesh", "fox");
    EXPECT_FALSE(Baker::Bake());
    EXPECT_EQ(Files::ReadText(pictures / "Fox.mesh"), "fox");

    Files::CreateFolder(drawings);
    const std::string cat =
        R"(<svg><g id="Layer_0"><polygon points="0.000,0.000 100.000,0.000 0.000,100.000"/></g></svg>)";
    Files::WriteSafely(drawings / "Cat.svg", cat);
    EXPECT_TRUE(Baker::Bake());
    EXPECT_FALSE(Files::Exists(pictures / "Fox.mesh"));
    std::string picture = Files::ReadText(pictures / "Cat.mesh"), entry = Files::ReadText(collection);

    auto twin = folder.Path() / "Drawings/Days";
    Files::CreateFolder(twin);
    Files::WriteSafely(twin / "Cat.svg", cat);
    EXPECT_FALSE(Baker::Bake()) << "one name for two pictures";
    EXPECT_FALSE(Files::Exists(folder.Path() / "Resources/Pictures/Days"));
    Files::DeleteFolder(twin);

    Files::WriteSafely(drawings / "Cat.svg", cat.substr(0, 50));
    EXPECT_FALSE(Baker::Bake());
    EXPECT_EQ(Files::ReadText(pictures / "Cat.mesh"), picture);
    EXPECT_EQ(Files::ReadText(collection), entry);
    Application::SetAssetsFolder(whole);
}

TEST(BakerTest, PicturesThatAreAlikeHangApart) {
    TemporaryFolder folder;
    auto whole = Application::AssetsFolder();
    Application::SetAssetsFolder(folder.Path());
    int size = 0; // each is larger than the one before
    for (auto [name, color] : {std::pair("Animals/Ant", "FF0000"), {"Animals/Bat", "F00810"}, {"Animals/Cow", "0000FF"},
             {"Garden/Fig", "FF0800"}, {"Garden/Gum", "0810F0"}, {"Places/Hut", "00FF00"}}) {
        std::string pieces;
        for (int piece = 0; piece < 9 + size; piece++) { // a field for each, and then the fields' other halves
            int left = piece % 3 * 100, top = piece / 3 % 3 * 100;
            pieces += fmt::format(R"(<polygon class="st0" points="{0}.000,{1}.000 {2}.000,{3}.000 {4}.000,{5}.000"/>)",
                left, top + 100, left + 100, top, piece < 9 ? left : left + 100, piece < 9 ? top : top + 100);
        }
        size++;
        auto file = folder.Path() / "Drawings" / (name + std::string(".svg"));
        Files::CreateFolder(file.parent_path());
        Files::WriteSafely(file,
            "<svg><style>.st0{fill:#" + std::string(color) + ";}</style><g id=\"Layer_0\">" + pieces + "</g></svg>");
    }
    EXPECT_TRUE(Baker::Bake());
    std::map<int, std::string> together;
    std::string apart;
    for (const char* collection : {"Animals", "Garden", "Places"}) {
        auto file = JsonNode::Parse(
            Files::ReadText(folder.Path() / "Resources/Collections" / (collection + std::string(".json"))));
        for (auto& picture : file["artworks"].Items()) {
            apart += picture["name"].Text() + " ";
            together[static_cast<int>(picture["values"].Items().back()["default_index"].Integer())] =
                picture["name"].Text();
        }
    }
    EXPECT_EQ(apart, "Ant Cow Bat Fig Gum Hut ");
    std::string all;
    for (const auto& [index, name] : together) all += name + " ";
    EXPECT_EQ(all, "Ant Gum Hut Bat Cow Fig ");
    Application::SetAssetsFolder(whole);
}

TEST(BakerTest, SaysWhatIsWrongWithADrawing) {
    const std::string good =
        R"(<g id="Layer_0"><polygon class="st0" points="0.000,0.000 100.000,0.000 0.000,100.000"/></g>)";
    struct Case {
        const char *shapes, *complaint;
        bool isUsed;
    } cases[] = {
        {R"(<g id="Layer_1"><polygon class="st0" points="0.000,0.000 100.000,0.000 0.000,100.000"/></g>)", "duplicate",
            true},
        {R"(<g id="Layer_1"><path class="st0" d="M5.000,5.000L90.000,5.000C1,2,3,4,5,6"/></g>)", "curves", true},
        {"<g id=\"Layer_1\"><polygon class=\"st0\" points=\"5.000,5.000\n90.000,5.000\n5.000,90.000\"/></g>", "", true},
        {R"(<g id="Layer_1"><polygon class="st0" points="5.000,5.000 9e1,5.000 5.000,90.000"/></g>)",
            "Wrong file format!", false},
        {R"(<g id="Layer_1"><path class="st0" d="M5.000,5.000H90.000L5.000,90.000zM0.000,0.000H9.000L9.000,9.000z"/></g>)",
            "Possible missed triangle", true},
        {R"(<g id="Layer_1"><polygon class="st9" points="5.000,5.000 90.000,5.000 5.000,90.000"/></g>)", "palette",
            false},
        {R"(<g id="Layer_1"><polygon class="st0" points="5.000 90.000"/></g>)", "Wrong file format!", false},
        {R"(<g id="Layer_1"><broken>)", "Wrong file format!", false},
    };
    for (const auto& test : cases) {
        EXPECT_EQ(static_cast<bool>(Convert(good + test.shapes)), test.isUsed) << test.shapes;
        EXPECT_NE(said.find(test.complaint), std::string::npos) << said;
    }
    Convert(R"(<g id="Layer_0"><polygon class="st0" points="0.00,0.00 100.00,0.00 0.00,100.00"/></g>)");
    EXPECT_NE(said.find("Use 3 decimal places!"), std::string::npos);
}
