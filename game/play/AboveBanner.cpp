#include "game/play/AboveBanner.h"

#include <utility>

#include "engine/device/Application.h"
#include "game/play/GameController.h"
#include "game/play/tray/PolygonsScrollView.h"
#include "game/play/view/Easel.h"

namespace Game {

DESCRIBED(AboveBanner)

void AboveBanner::OnAwake() {
    if (PolygonsScrollView::IsStraight()) share = 0.5f;
}

void AboveBanner::OnEnable() {
    Listen(GameController::OnBannerVisibilityChanged, [this](float) { MakeRoom(); });
    Listen(Engine::Application::OnScreenSizeChanged, &AboveBanner::MakeRoom);
    MakeRoom(); // the banner may have come before the screen
}

void AboveBanner::MakeRoom() {
    float wanted = GameController::Instance()->BannerHeight() * share - Easel::SavedRoom() * lowered;
    Engine::Vector2 change(0, wanted - std::exchange(room, wanted));
    for (const auto& rect : moved) rect->SetAnchoredPosition(rect->AnchoredPosition() + change);
    for (const auto& rect : stretched) rect->SetSizeDelta(rect->SizeDelta() + change);
}

}
