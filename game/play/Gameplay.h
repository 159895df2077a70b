#pragma once

#include "engine/ui/Image.h"
#include "game/board/GameplayWaveGenerator.h"
#include "game/play/booster/BoosterGlow.h"
#include "game/play/booster/HelpButton.h"
#include "game/play/layers/GameplayFragmentsView.h"
#include "game/play/level/LevelEvents.h"
#include "game/play/pieces/GameplayInputBase.h"
#include "game/play/pieces/SideHintArray.h"
#include "ui/screens/GuiScreen.h"

namespace Game {

// The screen on which a picture is played. The board itself lies below it; here are the buttons, the strip of layers
// and the tray with the pieces.
class Gameplay : public GuiScreen, public GameplayEvents {
public:
    static inline Engine::EventOf<Gameplay, Engine::Vector2 /*placeOfCurrentPiece*/> OnInitialized;
    static inline Engine::EventOf<Gameplay> OnBackButtonClick, OnZoomButtonPressed;

    void Show(Callback callback = {}) override;
    void Hide(Callback callback = {}, Pace pace = Pace::Animated) override;
    // Back to the gallery, unless the level is over or being left already.
    void Close();

    PolygonsScrollViewDrag& PolygonsScrollView() const { return gameplayInputBase->MagneticScrollView(); }
    GameplayFragmentsView& FragmentsView() const { return *gameplayFragmentsView; }
    Engine::Ref<Game::HelpButton> HelpButton() const { return helpButton; }
    // Where the piece belongs that is in hand or comes next, not where it is.
    Engine::Vector2 ActivePolygonPosition() const;
    // Where a piece's place can be seen.
    const Engine::RectTransform& PolygonVisibleArea() const { return *polygonVisibleArea; }
    void ChangeHintVisibility(bool areVisible) { gameplayInputBase->ChangeGridHintVisibility(areVisible); }

    void ShowButton(Engine::Ref<Engine::Button> button, float delay, float duration, Engine::Action callback = {});
    void HideButton(Engine::Ref<Engine::Button> button, float duration, float targetScale);
    void ShowBackButton(float delay, float duration) { ShowButton(backButton, delay, duration); }
    void ShowHelpButton(float delay, float duration, Engine::Action callback = {}) {
        ShowButton(helpButton, delay, duration, std::move(callback));
    }
    void HideBackButton(float duration, float targetScale) { HideButton(backButton, duration, targetScale); }
    void HideHelpButton(float duration, float targetScale) { HideButton(helpButton, duration, targetScale); }
    void UpdateUnzoomButton(bool isScaled);
    void FadeInBottomMask(float alpha, float duration, const Engine::Curve& curve = Engine::Curve::Smooth());
    void SetSideScreenHintVisible(bool isVisible);

protected:
    void OnAwake() override;
    void OnEnable() override;
    void Update() override;

private:
    void CreateInput();
    void PressBack();
    void PressBackKey();
    void PressHelp();
    void PressUnzoom() { OnZoomButtonPressed(); }
    void PressSideHint() { OnSideHintPressed(); }
    void HearHand(const PolygonData&) {
        unZoomButton->SetInteractable(isZoomButtonShown && !Level::Current().IsPieceTaken());
    }
    void HearPlaced(const PolygonData& piece);
    void ShowDebugControls();

    Engine::Ref<Engine::Transform> inputTransform;
    Engine::Ref<GameplayFragmentsView> gameplayFragmentsView;
    Engine::Ref<BoosterGlow> boosterGlow;
    Engine::Ref<ScaleButton> backButton, unZoomButton;
    Engine::Ref<Game::HelpButton> helpButton;
    float buttonsShowDelay = 2;
    Engine::Ref<Engine::Graphic> bottomMaskCircle, bottomMaskStraight;
    float bottomMaskShowDuration = 0.5f;
    Engine::Curve bottomMaskShowCurve = Engine::Curve::Smooth();
    Engine::Ref<GameplayElementsShowSettings> elementsShowSettings;
    Engine::Ref<ResultSequenceSettings> resultSequenceSettings;
    Engine::Ref<Engine::RectTransform> notScaledPuzzleMovementBounds, sideHintArea, polygonVisibleArea;

    Engine::Ref<GameplayInputBase> gameplayInputBase;
    Engine::Ref<Engine::Graphic> bottomMask;
    Engine::Ref<SideHintArray> sideScreenHint;
    bool isZoomButtonShown = false, isHintArrowAlwaysAvailable = false;

    DESCRIBE(Gameplay, GuiScreen, inputTransform, gameplayFragmentsView, boosterGlow, backButton, unZoomButton,
        helpButton, buttonsShowDelay, bottomMaskCircle, bottomMaskStraight, bottomMaskShowDuration, bottomMaskShowCurve,
        elementsShowSettings, resultSequenceSettings, notScaledPuzzleMovementBounds, sideHintArea, polygonVisibleArea,
        isZoomButtonShown)
};

}
