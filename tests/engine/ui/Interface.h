#pragma once

#include <cstdlib>
#include <gtest/gtest.h>
#include <string>

#include "engine/device/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Window.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointers.h"
#include "tests/engine/graphics/Look.h"

// A screen of 1080 x 1920 with one canvas, and a finger.
class InterfaceTest : public testing::Test {
protected:
    InterfaceTest() {
        Engine::Window::Open({.isOffscreen = true, .screenSize = {1080, 1920}, .scale = 0.5f});
        camera = Engine::SceneObject::Create("camera")->AddComponent<Engine::Camera>();
        camera->GetTransform().SetLocalPosition({0, 0, -1000});
        canvas = Engine::SceneObject::Create("canvas")->AddComponent<Engine::Canvas>();
        canvas->Owner().AddComponent<Engine::Raycaster>();
    }
    ~InterfaceTest() override { Engine::Scene::Clear(); }

    // An element around a place measured from the middle of its parent.
    template <class T> Engine::Ref<T> Add(
        const char* name, Engine::Vector2 place, Engine::Vector2 size, Engine::Ref<Engine::SceneObject> parent = {}) {
        Engine::Ref<Engine::SceneObject> object =
            Engine::SceneObject::Create(name, parent ? parent : Engine::Ref(&canvas->Owner()));
        auto& rect = Engine::RectOf(*object);
        rect.SetSizeDelta(size);
        rect.SetAnchoredPosition(place);
        return object->AddComponent<T>();
    }

    static void Step(int frames = 1) {
        for (int i = 0; i < frames; i++) Engine::Scene::Step(1 / 60.0f);
    }
    // From the middle of the screen.
    static Engine::Vector2 Middle(float x, float y) { return {540 + x, 960 + y}; }
    static void Tap(Engine::Vector2 place) {
        Engine::Input::Press(0, place);
        Step();
        Engine::Input::Release(0, place);
        Step();
    }
    // A drag of 0 frames is over before the next one begins.
    static void Drag(Engine::Vector2 from, Engine::Vector2 to, int frames, bool release = true) {
        Engine::Input::Press(0, from);
        if (frames == 0) {
            Engine::Input::Move(0, to);
            Engine::Input::Release(0, to);
            return Step(3);
        }
        Step();
        for (int i = 1; i <= frames; i++) {
            Engine::Input::Move(0, from + (to - from) * (float(i) / frames));
            Step();
        }
        if (!release) return;
        Engine::Input::Release(0, to);
        Step();
    }

    // Kept for looking at when the environment names a folder.
    static void Shoot(const std::string& name) {
        if (const char* folder = std::getenv("SHOTS"))
            Engine::Files::WriteSafely(std::string(folder) + "/" + name + ".png", Look()->EncodePng());
    }

    Engine::Ref<Engine::Camera> camera;
    Engine::Ref<Engine::Canvas> canvas;
};
