#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/play/result/PictureSharing.h"
#include "ui/screens/GuiScreen.h"

namespace Game {

// Over the finished picture: when it has been celebrated, the player reads its name, and may go on or share it.
class ResultScreen : public GuiScreen {
public:
    void Show(Callback callback = {}) override;

protected:
    void OnEnable() override;

private:
    void HearWaveEnded();
    void PressMorePictures();
    void PressClose();
    void PressBackKey();
    void PressShare() { Share(SharingType::Other); }
    void PressInstagram() { Share(SharingType::Instagram); }
    void Share(SharingType type);
    void SetButtonsUsable(bool value);

    Engine::Ref<Engine::Button> closeButton, shareButton, instagramButton;
    Engine::Ref<Engine::CanvasGroup> buttonsCanvasGroup;
    float buttonsFadeDuration = 0.3f;
    Engine::Ref<Engine::TextGraphic> nameLabel;
    Engine::Ref<Screenshoter> screenShooter;
    std::unique_ptr<PictureSharing> sharing;
    bool isAllowClose = false;
    DESCRIBE(ResultScreen, GuiScreen, closeButton, shareButton, instagramButton, buttonsCanvasGroup,
        buttonsFadeDuration, nameLabel, screenShooter)
};

}
