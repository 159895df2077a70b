#include <GLES3/gl3.h>
#include <SDL.h>
#include <cstdlib>
#include <fstream>
#include <memory>
#include <sys/wait.h>
#include <unistd.h>

#include "benchmarks/Compare.h"
#include "engine/core/Event.h"
#include "engine/core/Json.h"
#include "engine/device/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Window.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace Engine;

namespace {

struct Counter : Component {
    int count = 0;
    std::string label = "x";
    Ref<Component> friendOfIt;
    void Update() override { count++; }
    DESCRIBE(Counter, Component, count, label, friendOfIt)
};
DESCRIBED(Counter)

struct Plain {
    virtual ~Plain() = default;
    virtual void Update() = 0;
};
struct PlainCounter : Plain {
    int count = 0;
    void Update() override { count++; }
};
// Without a second class the compiler knows whom it calls.
struct PlainCountdown : Plain {
    int count = 0;
    void Update() override { count--; }
};

std::vector<std::unique_ptr<Plain>> plain;

const Comparison frame(
    "a frame over 10,000 components against 10,000 virtual calls", 2.5,
    [] {
        Scene::Clear();
        plain.push_back(std::make_unique<PlainCountdown>());
        for (int i = 0; i < 10000; i++) {
            SceneObject::Create("x")->AddComponent<Counter>();
            plain.push_back(std::make_unique<PlainCounter>());
        }
        Scene::Step(0.01f);
    },
    [] { Scene::Step(0.01f); },
    [] {
        for (auto& each : plain) each->Update();
    });

Ref<SceneObject> original;
struct PlainObject {
    std::string name = "child";
    std::vector<std::unique_ptr<Component>> components;
    std::vector<std::unique_ptr<PlainObject>> children;
};
std::unique_ptr<PlainObject> MakePlain() {
    auto object = std::make_unique<PlainObject>();
    object->components.push_back(std::make_unique<Transform>());
    object->components.push_back(std::make_unique<Counter>());
    return object;
}

const Comparison creating(
    "creating a template of 10 objects with 20 components against new", 10,
    [] {
        Scene::Clear();
        original = CreateTemplate("root");
        original->AddComponent<Counter>();
        for (int i = 0; i < 9; i++)
            CreateTemplate("child", original)->AddComponent<Counter>()->friendOfIt = original->GetComponent<Counter>();
    },
    [] {
        for (int i = 0; i < 20; i++) DestroyNow(Instantiate(*original));
        Scene::Step(0);
    },
    [] {
        for (int i = 0; i < 20; i++) {
            auto root = MakePlain();
            for (int k = 0; k < 9; k++) root->children.push_back(MakePlain());
            Keep(root);
        }
    });

Event<int> event;
std::vector<std::function<void(int)>> functions;
int heard = 0;
struct Listener {
    void Hear(int value) { heard += value; }
} listener;

const Comparison raising(
    "raising an event with 100 listeners against 100 std::functions", 2,
    [] {
        for (int i = 0; i < 100; i++) {
            event += Bind(&listener, &Listener::Hear);
            functions.emplace_back([](int value) { heard += value; });
        }
    },
    [] {
        for (int i = 0; i < 1000; i++) event(1);
    },
    [] {
        for (int i = 0; i < 1000; i++)
            for (auto& function : functions) function(1);
    });

// Both open the same window in a process of their own and leave after the first picture.
void InProcess(void (*draw)()) {
    pid_t child = fork();
    if (child == 0) {
        draw();
        std::_Exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    if (status != 0) std::abort();
}

void DrawBare() {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    SDL_Init(SDL_INIT_VIDEO);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, 1);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, 4);
    auto* window = SDL_CreateWindow("", 0, 0, 1080, 1920, SDL_WINDOW_OPENGL);
    if (!SDL_GL_CreateContext(window)) std::abort();
    glClearColor(1, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glFinish();
    SDL_GL_SwapWindow(window);
}

void DrawOurs() {
    Window::Open({.isOffscreen = true, .screenSize = {1080, 1920}});
    SceneObject::Create("camera")->AddComponent<Camera>();
    Scene::Step(0.01f);
    Graphics::Screenshot();
}

// Something of everything: text in many sizes, round corners, particles and a texture that a second camera draws.
void DrawScene() {
    Window::Open({.isOffscreen = true, .screenSize = {1080, 1920}});
    SceneObject::Create("camera")->AddComponent<Camera>()->GetTransform().SetLocalPosition({0, 0, -1000});
    Ref<SceneObject> canvas = &SceneObject::Create("canvas")->AddComponent<Canvas>()->Owner();
    auto add = [&]<class T>(Ref<T>, Vector2 place) {
        auto object = SceneObject::Create("graphic", canvas);
        RectOf(*object).SetSizeDelta({240, 160});
        RectOf(*object).SetAnchoredPosition(place);
        return object->AddComponent<T>();
    };
    for (int i = 0; i < 40; i++) {
        Vector2 place{(i % 4 - 1.5f) * 260, (i / 4 - 4.5f) * 180};
        add(Ref<Image>(), place)->SetRadius(40);
        auto text = add(Ref<TextGraphic>(), place);
        text->SetText("Picture " + std::to_string(i));
        text->SetFontSize(20 + i);
        text->SetColor(Color::Black);
    }
    SceneObject::Create("sparks")->AddComponent<ParticleSystem>();
    auto second = SceneObject::Create("second")->AddComponent<Camera>();
    second->SetTarget(Make<RenderTexture>(300, 300, 4));
    for (int i = 0; i < 30; i++) {
        Scene::Step(1 / 60.0f);
        Graphics::DrawFrame();
    }
    if (const char* shots = std::getenv("SHOTS"))
        Files::WriteSafely(std::string(shots) + "/benchmark.png", Graphics::Screenshot()->EncodePng());
}

const MemoryComparison memory("memory of a scene with everything against a bare window", 1.5, &DrawScene, &DrawBare);

const Comparison starting(
    "start to the first picture against a bare window", 3, [] { Scene::Clear(); }, [] { InProcess(&DrawOurs); },
    [] { InProcess(&DrawBare); });

}
