#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "game/board/PreviewPuzzle.h"
#include "game/play/GameplayData.h"
#include "game/play/result/PictureSharing.h"
#include "ui/screens/GuiPopup.h"

namespace Game {

// A finished picture in large. The player may look at it on its board, play it again or share it.
class PreviewArtwork : public GuiPopup {
public:
    Engine::EventOf<PreviewArtwork, std::shared_ptr<GameplayData>> OnRestartButtonClicked;
    // Shows a picture, in the place of any other popup.
    static void Show(std::shared_ptr<GameplayData> data);

    void Show(Callback callback) override;

protected:
    void OnEnable() override;
    void OnRectChanged() override;

private:
    void Initialize();
    void OnContinueButtonClick();
    // Nobody loses a finished picture by one click.
    void Ask();
    void Keep() { ShowQuestion(false); }
    void ShowQuestion(bool isShown);
    void OnRestartButtonClick();
    void OnShareButtonClick();

    Engine::Ref<PreviewPuzzle> puzzle;
    Engine::Ref<Engine::RectTransform> puzzleRect;
    Engine::Ref<Engine::Button> continueButton, restartButton, shareButton, keepButton, beginAgainButton;
    Engine::Ref<Engine::CanvasGroup> question; // instead of the buttons
    Engine::Ref<Engine::TextGraphic> loss;
    Engine::Ref<Screenshoter> screenShooter;
    std::unique_ptr<PictureSharing> sharing;
    std::shared_ptr<GameplayData> data;
    static inline std::vector<std::shared_ptr<GameplayData>> asked; // the last one comes first, as its popup does
    DESCRIBE(PreviewArtwork, GuiPopup, puzzle, puzzleRect, continueButton, restartButton, shareButton, keepButton,
        beginAgainButton, question, loss, screenShooter)
};

}
