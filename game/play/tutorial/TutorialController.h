#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Canvas.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "game/board/ResultPolygon.h"
#include "game/play/level/LevelEvents.h"
#include "game/play/tutorial/TutorialAnimation.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

class Gameplay;
class HelpButton;
class PolygonsScrollView;
struct GameplayData;

ENUMERATION(TutorialState, None = 0, PuzzleCreation = 1, PolygonsFlyAway = 2, PolygonsScroll = 3, PolygonSwipe = 4,
    Gameplay = 5, Finish = 6, SwipeImageSkipped = 7, BeforeBoosterShow = 8, ShowBooster = 9, OnBoosterClicked = 10,
    SwipeTutorialImageCompleted = 11, ZoomAnimation = 12)

// When a button appears: after so many minutes of play, with so many pieces placed in this picture and so many left,
// and then after a delay in seconds.
struct ButtonShowInfo {
    float delay = 0;
    int placedPolygonsCount = 1, openPolygonsCount = 0, minutesInGame = 0;
    DESCRIBE(ButtonShowInfo, (), delay, placedPolygonsCount, openPolygonsCount, minutesInGame)
};

// Takes a new player by the hand. On the first picture some pieces blow away, and he puts them back; on the next one
// with small numbers he zooms; then he meets the booster.
class TutorialController : public Modules::General::SingletonBehaviour<TutorialController> {
public:
    // Begins the first lesson; the callback comes when its picture is ready. The others begin with the pictures that
    // the player opens next. Without its picture the first one is left out, and this answers false.
    bool StartTutorial(Engine::Action whenReady);
    TutorialState CurrentTutorialState() const { return currentTutorialState; }

protected:
    void OnEnable() override;

private:
    // The lessons, each from its beginning to its end. They end with their screen, too.
    Engine::Routine TeachToPlace(std::shared_ptr<GameplayData> picture, Engine::Action whenReady);
    Engine::Routine TeachToZoom();
    Engine::Routine ShowHowToZoom(Gameplay& screen);
    Engine::Routine TeachToBeHelped();

    void HearLevel();
    void HearLeft();
    void HearQuit();
    std::shared_ptr<GameplayData> PictureToBegin() const; // null when it is missing
    // The board lies where the loader has shown it; the missing pieces, which are answered, lie on it.
    std::vector<Engine::Ref<ResultPolygon>> LayOutCompletePicture();
    Engine::Routine FlyAway(std::vector<Engine::Ref<ResultPolygon>> pieces);
    std::function<void(float)> WayAboveTray(Gameplay& screen) const;
    Engine::Routine ShowTray(Gameplay& screen, std::function<void(float)> moveBoard);
    bool IsTapGroup() const;
    Engine::Ref<TutorialAnimation> CreateHint(Gameplay& screen) const;
    static Engine::Ref<ResultPolygon> PutPieceIntoHand(TutorialAnimation& hint, const PolygonsScrollView& tray);
    Engine::Ref<Engine::SkeletonAnimation> ShowZoomHint(Gameplay& screen) const;
    void ExplainHelpButton(HelpButton& button) const;
    void ShowDebugControls();
    static Gameplay* Screen(); // null when there is no play screen
    static void Send(const char* eventName, int tutorialId, const char* skipType = nullptr);

    std::string tutorialArtworkName;
    float polygonOffsetFromScroll = 300;
    Engine::Vector2 targetScale{2.1f, 2.1f}; // of the board while the tray comes in
    // The back button comes with the first piece that is placed, or never: its count is only asked then.
    ButtonShowInfo backButtonShowInfo, helpButtonShowInfo;
    float timeToShowSwipeAnimation = 2, timeToShowTapAnimation = 2, scrollShowingDuration = 0.8f;
    // How the pieces' numbers and the mask behind the tray come in with it.
    Engine::Curve scrollShowingCurve = Engine::Curve::Smooth(), maskShowCurve = Engine::Curve::Smooth();
    Engine::Vector2 flyAwayDelayRange{0, 0.6f};
    float flyAwayDuration = 1.6f, rotationDuration = 2.5f;
    Engine::Curve flyAwayHorizontalCurve, flyAwayVerticalCurve;
    Engine::Vector2 flyAwayDistanceRangeByX{2000, 2000}, flyAwayDistanceRangeByY{-500, 500},
        rotationAngleRange{-540, 540};
    float delayBeforeZoomAnimationShow = 2.5f, startPuzzleCenterOffset = 100;
    Engine::Ref<Engine::SceneObject> swipeAnimationPrefab, tapAnimationPrefab, zoomAnimationPrefab,
        boosterAnimationPrefab;

    TutorialState currentTutorialState = TutorialState::None;

    DESCRIBE(TutorialController, SingletonBehaviour<TutorialController>, tutorialArtworkName, polygonOffsetFromScroll,
        targetScale, backButtonShowInfo, helpButtonShowInfo, timeToShowSwipeAnimation, timeToShowTapAnimation,
        scrollShowingDuration, scrollShowingCurve, maskShowCurve, flyAwayDelayRange, flyAwayDuration, rotationDuration,
        flyAwayHorizontalCurve, flyAwayVerticalCurve, flyAwayDistanceRangeByX, flyAwayDistanceRangeByY,
        rotationAngleRange, delayBeforeZoomAnimationShow, startPuzzleCenterOffset, swipeAnimationPrefab,
        tapAnimationPrefab, zoomAnimationPrefab, boosterAnimationPrefab, currentTutorialState)
};

}
