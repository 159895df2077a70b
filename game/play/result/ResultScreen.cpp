#include "game/play/result/ResultScreen.h"

#include "game/common/CustomAdvertisingManager.h"
#include "game/pictures/GalleryManager.h"
#include "game/play/GameController.h"
#include "ui/screens/ApplicationEvents.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

DESCRIBED(ResultScreen)

static constexpr float ButtonsRise = 36;

void ResultScreen::OnEnable() {
    Listen(closeButton->OnClick, &ResultScreen::PressMorePictures);
    Listen(shareButton->OnClick, &ResultScreen::PressShare);
    Listen(instagramButton->OnClick, &ResultScreen::PressInstagram);
    Listen(ApplicationEvents::OnEscapeButtonClicked, &ResultScreen::PressBackKey);
    Listen(GameController::OnResultAnimationCompleted, &ResultScreen::HearWaveEnded);
}

void ResultScreen::SetButtonsUsable(bool value) {
    buttonsCanvasGroup->SetInteractable(value);
    buttonsCanvasGroup->SetBlocksTouches(value);
}

void ResultScreen::Show(Callback callback) {
    GuiScreen::Show(std::move(callback));
    sharing = std::make_unique<PictureSharing>(screenShooter);
    isAllowClose = false;
    if (auto data = GameController::Instance()->GetData(); data && data->GalleryArtwork)
        nameLabel->SetText(data->GalleryArtwork->artwork->Title());
    buttonsCanvasGroup->SetAlpha(0);
    SetButtonsUsable(false);
}

void ResultScreen::HearWaveEnded() {
    isAllowClose = true;
    auto group = buttonsCanvasGroup;
    auto& place = Engine::RectOf(*group);
    auto rise = [group, &place, rest = place.AnchoredPosition()](float t) {
        group->SetAlpha(t);
        place.SetAnchoredPosition(rest - Engine::Vector2(0, ButtonsRise * (1 - t)));
    };
    Engine::Tween::Progress(rise, buttonsFadeDuration)
        .SetEase(Engine::Ease::OutCubic)
        .SetTarget(this)
        .OnComplete([this] { SetButtonsUsable(true); });
}

// The Back key leads back to where he was; the player's own page has none but those that he has begun.
void ResultScreen::PressMorePictures() {
    auto gallery = GalleryManager::Instance();
    auto& page = gallery->LastGameInfo;
    if (page && page->galleryType != GalleryType::Daily) page.reset();
    gallery->IsLookingForMore = true;
    PressClose();
}

void ResultScreen::PressClose() {
    isAllowClose = false;
    SetButtonsUsable(false);
    CustomAdvertisingManager::ShowInterstitial(
        CustomAdPlacementType::AfterResult, [](bool) { GuiScreenManager::Instance()->Hide(Transition::Covered); });
}

void ResultScreen::PressBackKey() {
    if (isAllowClose) PressClose();
}

void ResultScreen::Share(SharingType type) {
    auto game = GameController::Instance();
    if (!game->GetData() || !game->GetData()->GalleryArtwork) return;
    const auto& easel = *game->Puzzle().GetTransform().ParentTransform();
    screenShooter->GetTransform().SetPosition(easel.Position());
    screenShooter->GetTransform().SetLocalScale(easel.Scale());
    sharing->Share(type, *game->GetData()->GalleryArtwork);
}

}
