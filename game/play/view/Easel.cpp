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

void Easel::FitScreen() {
    Engine::Vector2 room = Engine::Application::ScreenSize() - Engine::Vector2(2 * beside, above + below);
    GetTransform().SetLocalScale(std::min(room.x, room.y) / Puzzle::RefSize);
    GetTransform().SetLocalPosition({0, (below - above) / 2, 0});
}

}
