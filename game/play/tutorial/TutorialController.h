#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Canvas.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "game/board/Polygon.h"
#include "game/board/ResultPolygon.h"
#include "game/play/tutorial/TutorialAnimation.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

class Gameplay;
enum class TutorialType { None = 0, Swipe = 1, Zoom = 2, Booster = 3 };

enum class TutorialState {
    None = 0,
    PuzzleCreation = 1,
    PolygonsFlyAway = 2,
    PolygonsScroll = 3,
    PolygonSwipe = 4,
    Gameplay = 5,
    Finish = 6,
    SwipeImageSkipped = 7,
    BeforeBoosterShow = 8,
    ShowBooster = 9,
    OnBoosterClicked = 10,
    SwipeTutorialImageCompleted = 11,
    ZoomAnimation = 12,
};
DESCRIBE_ENUM(TutorialState, None, PuzzleCreation, PolygonsFlyAway, PolygonsScroll, PolygonSwipe, Gameplay, Finish,
    SwipeImageSkipped, BeforeBoosterShow, ShowBooster, OnBoosterClicked, SwipeTutorialImageCompleted, ZoomAnimation)

// When a button appears: after so many placed pieces, and then after a delay in seconds.
struct ButtonShowInfo {
    float delay = 0;
    int placedPolygonsCount = 1;
    DESCRIBE(ButtonShowInfo, (), delay, placedPolygonsCount)
};

// Takes a new player by the hand. On the first picture some pieces blow away, and he puts them back; on the next one he
// zooms; then he meets the booster.
class TutorialController : public Modules::General::SingletonBehaviour<TutorialController> {
public:
    static inline Engine::EventOf<TutorialController> OnBoosterTutorEnded;
    static inline float StartPuzzleCenterOffset = 100;
    // True until the player has learnt to place a piece, to zoom and to use the booster.
    static bool IsTutorialActive();

    // The callback comes when the tutorial's picture is ready.
    void StartTutorial(TutorialType type, Engine::Action callback = {});
    TutorialState CurrentTutorialState() const { return currentTutorialState; }
    void SetState(TutorialState state);

protected:
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    // What happens when a state begins.
    void CreatePuzzle();
    void FlyAway();
    void ShowScroll();
    void BeginPlay();
    void ShowBooster();
    void FinishBooster();

    void HearPlaced(Polygon&);
    void HearTaken(Polygon&);
    void HearDropped(Polygon&);
    void HearBack() { SetState(TutorialState::SwipeImageSkipped); }
    void HearQuit();
    void HearLevel();
    void HearLevelEnd() { StopZoom(); }
    void HearPlayScreen(Engine::Vector2 target);
    void HearScale(bool, float delta);
    void HearTouchEnded();
    void HearScreenHidden(GuiScreenType type);
    void ShowDebugControls();

    bool IsTapGroup() const;
    void PlayHint();
    void StopHint();
    void StartZoom(Engine::Vector2 target);
    void CompleteZoom();
    void StopZoom();
    void CheckBoosterButton();
    Gameplay* Screen() const;
    template <class Figure>
    Engine::Ref<Figure> Create(Engine::Ref<Engine::SceneObject> prefab, Engine::Vector2 place) const;
    void Send(const char* eventName, int tutorialId, const char* skipType = nullptr) const;

    std::string tutorialArtworkName;
    float polygonOffsetFromScroll = 300;
    Engine::Vector2 targetScale{2.1f, 2.1f}; // of the picture while the tray comes in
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
    int currentPlacedPolygonsCount = 0;
    float idleTime = 0;
    bool isHintAllowed = false, isZoomAllowed = false, wasZoomStarted = false;
    Engine::Ref<TutorialAnimation> hint;
    Engine::Ref<Engine::SkeletonAnimation> zoomAnimation, boosterAnimation;
    std::vector<Engine::Ref<ResultPolygon>> flyingPieces;
    Engine::Ref<Engine::SceneObject> windEffectRoot;
    Engine::Action onInitializeComplete;

    DESCRIBE(TutorialController, SingletonBehaviour<TutorialController>, tutorialArtworkName, polygonOffsetFromScroll,
        targetScale, backButtonShowInfo, helpButtonShowInfo, timeToShowSwipeAnimation, timeToShowTapAnimation,
        scrollShowingDuration, scrollShowingCurve, maskShowCurve, flyAwayDelayRange, flyAwayDuration, rotationDuration,
        flyAwayHorizontalCurve, flyAwayVerticalCurve, flyAwayDistanceRangeByX, flyAwayDistanceRangeByY,
        rotationAngleRange, delayBeforeZoomAnimationShow, startPuzzleCenterOffset, swipeAnimationPrefab,
        tapAnimationPrefab, zoomAnimationPrefab, boosterAnimationPrefab, currentTutorialState,
        currentPlacedPolygonsCount)
};

}
