#include "framework/general/assets/AssetLink.h"

#include <gtest/gtest.h>
#include <thread>

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/core/MainThread.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"
#include "framework/general/assets/PathUtils.h"
#include "framework/general/assets/TextureManager.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Modules::General;
using namespace Engine;

namespace {

class AssetLinkTest : public testing::Test {
protected:
    AssetLinkTest() {
        std::filesystem::create_directories(folder.Path() / "Resources/Lamps");
        std::filesystem::create_directories(folder.Path() / "StreamingAssets/pictures");
        Files::WriteSafely(folder.Path() / "Resources/Lamps/Small.lamp.txt", "oil");
        Files::WriteSafely(folder.Path() / "StreamingAssets/pictures/note.txt", "read me");
        Files::WriteSafely(folder.Path() / "StreamingAssets/guids",
            R"({"a1":"assets/Resources/Lamps/Small.lamp.txt","b2":"assets/StreamingAssets/pictures/note.txt"})");
        Texture picture(3, 2);
        picture.SetPixels(std::vector<Color32>(6, {255, 0, 0, 255}));
        Files::WriteSafely(folder.Path() / "StreamingAssets/pictures/red.png", picture.EncodePng());
        Application::SetAssetsFolder(folder.Path());
    }

    template <class Done> static void RunUntil(Done isDone) {
        for (int i = 0; i < 5000 && !isDone(); i++) {
            MainThread::RunPosted();
            usleep(1000);
        }
    }

    TemporaryFolder folder;
};

}

TEST_F(AssetLinkTest, GuidsLeadToObjectsAndToFiles) {
    auto lamp = Json::Read<AssetLink>(R"({"assetGUID":"a1"})");
    EXPECT_EQ(lamp.ResourcePath(), "Lamps/Small.lamp");
    EXPECT_EQ(lamp.Name(), "Small.lamp");
    EXPECT_FALSE(lamp.IsStreamingAsset());
    EXPECT_FALSE(lamp.IsLoaded());
    ASSERT_TRUE(lamp.GetAsset().As<TextAsset>());
    EXPECT_EQ(lamp.GetAsset().As<TextAsset>()->GetText(), "oil");
    EXPECT_TRUE(lamp.IsLoaded());
    auto copy = lamp.GetInstance().As<TextAsset>();
    EXPECT_NE(copy, lamp.GetAsset());
    lamp.Unload();
    EXPECT_FALSE(lamp.IsLoaded());
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->GetText(), "oil");

    auto note = Json::Read<AssetLink>(R"({"assetGUID":"b2"})");
    EXPECT_FALSE(note.IsResource());
    EXPECT_EQ(note.GetWWW().Text(), "read me");

    auto unknown = Json::Read<AssetLink>(R"({"assetGUID":"c3"})");
    EXPECT_FALSE(unknown.IsAssetExists());
    EXPECT_FALSE(unknown.GetAsset());
}

TEST_F(AssetLinkTest, ACopyIsAThingOfItsOwn) {
    auto lamp = Json::Read<AssetLink>(R"({"assetGUID":"a1"})");
    ASSERT_TRUE(lamp.GetAsset());
    AssetLink copy = lamp, note = lamp;
    EXPECT_FALSE(copy.IsLoaded());
    // As a template that is built on another one does.
    Json::Fill(note, JsonNode::Parse(R"({"assetGUID":"b2"})"));
    EXPECT_TRUE(note.IsStreamingAsset());
    EXPECT_EQ(note.GetWWW().Text(), "read me");
    EXPECT_TRUE(copy.GetAsset());
    copy = note;
    EXPECT_FALSE(copy.GetAsset());
    Json::Fill(lamp, JsonNode::Parse(R"({"assetGUID":"b2"})"));
    EXPECT_FALSE(lamp.IsLoaded());
    EXPECT_EQ(lamp.Name(), "note");
}

TEST_F(AssetLinkTest, LaterLoadsAlwaysCallBack) {
    AssetStreaming note("pictures/note.txt"), missing("pictures/none.txt");
    AssetQueue queue;
    int calls = 0;
    note.LoadAsync([&] { calls++; });
    EXPECT_EQ(calls, 0);
    missing.GetWWWAsync([&](WebRequest request) {
        calls++;
        EXPECT_FALSE(request);
    });
    RunUntil([&] { return calls == 2; });
    EXPECT_TRUE(note.IsLoaded());
    EXPECT_FALSE(missing.IsLoaded());
    note.LoadAsync([&] { calls++; });
    RunUntil([&] { return calls == 3; });
    EXPECT_EQ(calls, 3);

    auto waiting = std::make_shared<AssetStreaming>("pictures/note.txt");
    queue.Enqueue(waiting);
    EXPECT_FALSE(queue.Dequeue());
    waiting->Load();
    EXPECT_EQ(queue.Dequeue(), waiting);
    EXPECT_TRUE(queue.IsEmpty());
}

TEST_F(AssetLinkTest, APictureArrivesInTheTextureThatWasHandedOut) {
    EXPECT_EQ(TextureManager::LoadTexture("pictures/red.png")->Width(), 3);
    EXPECT_EQ(TextureManager::LoadTexture("pictures/none.png")->Width(), 4);

    auto texture = TextureManager::LoadTextureAsync("pictures/red.png"),
         unwanted = TextureManager::LoadTextureAsync("pictures/red.png");
    EXPECT_EQ(texture->Width(), 4);
    TextureManager::UnloadTexture(unwanted);
    RunUntil([&] { return texture->Width() == 3; });
    EXPECT_EQ(texture->Pixel(1, 1), (Color32{255, 0, 0, 255}));
    for (int i = 0; i < 20; i++) {
        MainThread::RunPosted();
        usleep(1000);
    }
    EXPECT_EQ(unwanted->Width(), 4);
}

TEST(TextureManagerTest, ALoaderMayAnswerFromAnyThreadAndAtAnyTime) {
    struct Darkroom : ITextureLoader {
        Callback onLoaded, onFailed;
        std::vector<unsigned> released;
        bool isClosed = false;
        void Init(Callback callbackLoad, Callback callbackFail) override {
            onLoaded = callbackLoad;
            onFailed = callbackFail;
        }
        TextureInfo GetInfo(const std::string& path) override { return {path != "none", 8, 6}; }
        unsigned LoadTexture(const std::string&, bool) override { return 5; }
        unsigned LoadTextureAsync(const std::string& path, bool) override {
            if (path == "broken") {
                onFailed(6, 0);
                return 0;
            }
            return 7;
        }
        void ReleaseTexture(unsigned texture) override { released.push_back(texture); }
        void Deinit() override { isClosed = true; }
    };
    MainThread::Adopt();
    auto room = std::make_shared<Darkroom>();
    TextureManager::RegisterLoader(room);
    EXPECT_EQ(TextureManager::LoadTexture("fox")->NativeHandle(), 5u);
    EXPECT_EQ(TextureManager::LoadTexture("none")->Width(), 4);
    EXPECT_EQ(TextureManager::LoadTextureAsync("broken")->Width(), 4);

    auto texture = TextureManager::LoadTextureAsync("fox");
    EXPECT_EQ(texture->Width(), 8);
    std::thread([&] { room->onLoaded(7, 9); }).join();
    MainThread::RunPosted();
    EXPECT_EQ(texture->NativeHandle(), 9u);
    auto unwanted = TextureManager::LoadTextureAsync("fox");
    TextureManager::UnloadTexture(unwanted);
    room->onLoaded(7, 10);
    EXPECT_EQ(unwanted->NativeHandle(), 7u);
    EXPECT_EQ(room->released, std::vector{7u});

    // The texture that stands for a missing picture is the engine's, which frees it itself.
    Window::Open({.isOffscreen = true, .screenSize = {100, 100}});
    TextureManager::UnloadTexture(TextureManager::LoadTexture("none"));
    EXPECT_EQ(room->released, std::vector{7u});
    TextureManager::RegisterLoader(nullptr);
    EXPECT_FALSE(room->isClosed);
    TextureManager::RegisterLoader(std::make_shared<Darkroom>());
    EXPECT_TRUE(room->isClosed);
}

TEST(PathUtilsTest, EndingsAreLookedForInTheLastPartOnly) {
    const std::pair<const char*, const char*> cases[] = {
        {"a/b.png", "a/b"},
        {"a.b.png", "a.b"},
        {"a", ""},
        {".hidden", ""},
        {"plain", ""},
        {"a.b.", "a"},
        {"v1.2/picture", ""},
    };
    for (auto [path, expected] : cases) EXPECT_EQ(PathUtils::RemovePathExtension(path), expected) << path;
    EXPECT_EQ(PathUtils::ValidatePathSeparators("\\a//b\\c/"), "a/b/c");
}

TEST(PathUtilsTest, AShellRunsNothingOfATextItIsGiven) {
    std::string text = "it's $HOME `id` $(id) \"two\" \\ words";
    FILE* shell = popen(("printf %s " + PathUtils::ShellString(text)).c_str(), "r");
    char said[100] = {};
    std::size_t size = fread(said, 1, sizeof said, shell);
    pclose(shell);
    EXPECT_EQ(std::string(said, size), text);
}
