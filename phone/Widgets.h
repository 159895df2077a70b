#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

// The plain controls of which the phone makes its own popups.
namespace Phone::Widgets {

inline const Engine::Color Ink{0.004f, 0, 0.133f}, Quiet{0.431f, 0.42f, 0.62f}, Accent{0.867f, 0.176f, 0.384f},
    Paper = Engine::Color::White, Dim{0.004f, 0, 0.133f, 0.6f};

// Places are measured from the middle of the parent.
Engine::Ref<Engine::SceneObject> AddBox(const char* name, Engine::Ref<Engine::SceneObject> parent,
    Engine::Vector2 place, Engine::Vector2 size, Engine::Color color, float radius);
Engine::Ref<Engine::TextGraphic> AddText(Engine::Ref<Engine::SceneObject> parent, Engine::Vector2 place,
    Engine::Vector2 size, const std::string& text, int fontSize, Engine::Color color, Engine::FontWeight weight,
    Engine::Corner alignment);
Engine::Ref<Engine::Button> AddButton(Engine::Ref<Engine::SceneObject> parent, Engine::Vector2 place,
    Engine::Vector2 size, const std::string& text, Engine::Color back, Engine::Color front);
// Covers the whole screen and keeps fingers from what lies below.
Engine::Ref<Engine::SceneObject> AddCover(Engine::Ref<Engine::SceneObject> parent, const char* name);
void FadeIn(Engine::Ref<Engine::SceneObject> object);
// It has gone afterwards.
void FadeOut(Engine::Ref<Engine::SceneObject> object);

}
