#include "game/play/view/Easel.h"

#include <algorithm>

#include "engine/device/Application.h"
#include "engine/scene/Transform.h"
#include "game/board/Puzzle.h"

namespace Game {

DESCRIBED(Easel)

void Easel::OnEnable() {
    Listen(Engine::Application::OnScreenSizeChanged, &Easel::FitScreen);
    FitScreen();
}

float Easel::SavedRoom() { return std::max(1920 - Engine::Application::ScreenSize().y, 0.0f) * 0.15f; }

void Easel::FitScreen() {
    float bottom = below - SavedRoom(), top = above - SavedRoom() / 2;
    Engine::Vector2 room = Engine::Application::ScreenSize() - Engine::Vector2(2 * beside, top + bottom);
    GetTransform().SetLocalScale(std::min(room.x, room.y) / Puzzle::RefSize);
    GetTransform().SetLocalPosition({0, (bottom - top) / 2, 0});
}

}
