#include "game/play/view/Background.h"

#include <cmath>

#include "engine/animation/Tween.h"
#include "engine/device/Application.h"
#include "engine/graphics/Mesh.h"
#include "engine/scene/Transform.h"
#include "game/player/statistics/StatsManager.h"
#include "ui/screens/GuiScreen.h"

namespace Game {

using Engine::Vector2;

DESCRIBED(Background)

static constexpr float ShadowFade = 0.25f; // seconds

void Background::OnEnable() {
    Listen(GuiScreen::OnShow, &Background::HearScreen);
    Listen(Engine::Application::OnScreenSizeChanged, &Background::FitScreen);
}

void Background::OnStart() {
    shadowCamera->SetEnabled(false);
    shadowCamera->SetClearColor({1, 1, 1, 0});
    FitScreen();
}

void Background::FitScreen() {
    Vector2 screen = Engine::Application::ScreenSize();
    float x = screen.x / 2, y = screen.y / 2;

    auto mesh = Engine::Make<Engine::Mesh>();
    mesh->SetVertices({{-x, -y, 0}, {x, y, 0}, {x, -y, 0}, {-x, y, 0}});
    mesh->SetTexCoords(0, {{0, 0}, {1, 1}, {1, 0}, {0, 1}});
    mesh->SetTriangles({0, 1, 2, 0, 3, 1});
    mesh->RecalculateBounds();
    meshFilter->SetSharedMesh(mesh);

    auto texture = Engine::Make<Engine::RenderTexture>(
        static_cast<int>(screen.x) >> shadowDownsample, static_cast<int>(screen.y) >> shadowDownsample);
    shadowCamera->SetTarget(texture);
    meshRenderer->OwnMaterial()->SetTexture("_Shadow", texture);
}

void Background::SetShadowScaleFactor(float factor) {
    shadowCamera->GetTransform().SetLocalPosition({shadowOffset * std::pow(factor, 0.4f), 0});
}

void Background::HearScreen(GuiScreenType type) {
    bool isOn = type == GuiScreenType::VellorGameplay && !CommonStats().IsEcoMode() &&
        GameStats().IsPolygonPlaceTutorialCompleted;
    shadowCamera->SetEnabled(isOn); // its last picture stays on the paper while the shadow fades
    auto paper = meshRenderer->OwnMaterial();
    Engine::Tween::KillTarget(this);
    Engine::Tween::To<float>([paper] { return paper->GetFloat("_ShadowOpacity"); },
        [paper](float value) { paper->SetFloat("_ShadowOpacity", value); }, isOn ? 0.3f : 0.0f, ShadowFade)
        .SetTarget(this);
}

}
