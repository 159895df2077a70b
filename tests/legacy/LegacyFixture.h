#pragma once

#include <cstdlib>
#include <gtest/gtest.h>
#include <string>

#include "engine/assets/Resources.h"
#include "engine/core/Guid.h"
#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Window.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "legacy/gui/brimUIManager.h"
#include "legacy/textures/tmBatchObject.h"
#include "legacy/toolkit/Colliders.h"
#include "legacy/toolkit/brimSprite.h"
#include "tests/engine/graphics/Look.h"
#include "tests/platform/device/Frames.h"

namespace Modules::Legacy {

// A screen of 640 x 1136 units, the toolkit's own, with a camera that lets touches through.
class LegacyTest : public testing::Test {
protected:
    LegacyTest() {
        Application::SetDebugBuild(true);
        Window::Open({.isOffscreen = true, .screenSize = {640, 1136}, .scale = 1});
        auto object = SceneObject::Create("camera");
        camera = object->AddComponent<Camera>();
        camera->SetFitsScreen(true);
        camera->GetTransform().SetLocalPosition({0, 0, -1000});
        object->AddComponent<brimUICamera>();
        Log::OnWritten += [this](Log::Level level, std::string_view line) {
            // Settings without an asset are fine here.
            if (level != Log::Level::Information && !line.starts_with("No instance of") &&
                !line.starts_with("Create singleton"))
                complaints += std::string(line) + "\n";
        };
    }
    ~LegacyTest() override {
        Log::OnWritten.Clear();
        Scene::Clear();
    }

    template <class T> static Ref<T> Add(const char* name, Vector3 place = Vector3(0), Ref<SceneObject> parent = {}) {
        auto object = SceneObject::Create(name, parent);
        object->GetTransform().SetLocalPosition(place);
        if (isBatched) object->AddComponent<tmBatchObject>();
        return object->AddComponent<T>();
    }

    // A touchable box.
    static Ref<brimUIItem> AddItem(const char* name, Vector3 place, Vector2 size, Ref<SceneObject> parent = {}) {
        auto item = Add<brimUIItem>(name, place, parent);
        item->Owner().AddComponent<BoxCollider>()->size = {size, 1};
        return item;
    }

    // White squares of 32 pixels, the second one with a hole.
    static Ref<brimSpriteCollectionData> MakeSprites() {
        auto texture = Make<Texture>(64, 32);
        std::vector<Color32> pixels(64 * 32, {255, 255, 255});
        for (int y = 8; y < 24; y++)
            for (int x = 40; x < 56; x++) pixels[y * 64 + x] = {0, 0, 0, 0};
        texture->SetPixels(pixels);
        texture->SetFilter(FilterMode::Point);
        auto sprites =
            brimSpriteCollectionData::FromTexture(texture, {{"plain", {0, 0, 32, 32}}, {"frame", {32, 0, 32, 32}}});
        sprites->spriteCollectionName = "Test";
        return sprites;
    }

    static void Step(int frames = 1) {
        for (int i = 0; i < frames; i++) Frames::Play();
    }
    // From the middle of the screen, as everything else here.
    static Vector2 OnScreen(Vector2 place) { return place + Vector2(320, 568); }
    static void Press(Vector2 place, int finger = 0) {
        Input::Press(finger, OnScreen(place));
        Step();
    }
    static void Move(Vector2 place, int finger = 0) {
        Input::Move(finger, OnScreen(place));
        Step();
    }
    static void Release(Vector2 place, int finger = 0) {
        Input::Release(finger, OnScreen(place));
        Step();
    }
    static Color32 PixelAt(Vector2 place) {
        Vector2 pixel = OnScreen(place);
        return Look()->Pixel(int(pixel.x), int(pixel.y));
    }

    // Kept for looking at when the environment names a folder.
    static void Shoot(const std::string& name) {
        if (const char* folder = std::getenv("SHOTS"))
            Files::WriteSafely(std::string(folder) + "/" + name + ".png", Look()->EncodePng());
    }

    static inline bool isBatched = false; // what is added can be drawn together with others
    Ref<Camera> camera;
    std::string complaints; // warnings and errors so far
};

// With a folder of assets of its own. Resources::Refresh finds what has been put there.
class AssetsTest : public LegacyTest {
protected:
    AssetsTest() {
        Files::CreateFolder(folder / "Resources");
        // Shaders are found beside the resources.
        std::filesystem::create_directory_symlink(
            std::filesystem::absolute(Application::AssetsFolder() / "Shaders"), folder / "Shaders");
        Application::SetAssetsFolder(folder);
    }
    ~AssetsTest() override { Files::DeleteFolder(folder); }
    void Write(const char* resource, std::string_view text) {
        Files::WriteSafely(folder / "Resources" / resource, text);
    }

    std::filesystem::path folder = std::filesystem::temp_directory_path() / Guid::New().ToPlainText();
};

}
