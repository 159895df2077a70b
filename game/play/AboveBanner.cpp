#include "game/play/AboveBanner.h"

#include <utility>

#include "game/play/GameController.h"
#include "game/play/tray/PolygonsScrollView.h"

namespace Game {

DESCRIBED(AboveBanner)

void AboveBanner::OnAwake() {
    if (PolygonsScrollView::IsStraight()) share = 0.5f;
}

void AboveBanner::OnEnable() {
    Listen(GameController::OnBannerVisibilityChanged, &AboveBanner::HearBanner);
    HearBanner(GameController::Instance()->BannerHeight()); // it may have come before the screen
}

void AboveBanner::HearBanner(float height) {
    Engine::Vector2 change(0, (height - std::exchange(room, height)) * share);
    for (const auto& rect : moved) rect->SetAnchoredPosition(rect->AnchoredPosition() + change);
    for (const auto& rect : stretched) rect->SetSizeDelta(rect->SizeDelta() + change);
}

}
