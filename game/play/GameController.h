#pragma once

#include "engine/core/DateTime.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "game/board/GameplayWaveGenerator.h"
#include "game/play/GameplayData.h"
#include "game/play/view/TransformGestureTarget.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

class Polygon;
class TutorialController;
enum class TutorialState;

// Plays one picture, from the moment somebody chooses it until the player leaves it or has seen its result.
class GameController : public Modules::General::SingletonBehaviour<GameController> {
public:
    static inline Engine::Event<> OnInitialized, OnDeinitialized, OnResultShown, OnResultAnimationCompleted,
        OnPuzzleTouchBeganEvent;
    static inline Engine::Event<const GalleryArtwork&> OnPuzzleStartEdit; // the first piece ever placed in a picture
    static inline Engine::Event<bool /*isScaled*/, float /*delta*/> OnPuzzleScaleChanged;
    static inline Engine::Event<float> OnBannerVisibilityChanged; // the room that a banner takes

    // Calls back when the board is ready, which may be after an advertisement.
    void Initialize(std::shared_ptr<GameplayData> gameplayData, Engine::Action callback = {});
    // By the play screen, with the place where the board may lie while it isn't zoomed.
    void InitializeGestureTarget(const Engine::RectTransform& puzzleDefaultBounds);
    void ChangeGestureTransformStatus(bool isAllowed) { gestureTarget->IsAllowChangeTransform = isAllowed; }

    Game::Puzzle& Puzzle() const { return *puzzle; }
    TransformGestureTarget& GestureTarget() const { return *gestureTarget; }
    const std::shared_ptr<GameplayData>& GetData() const { return data; }
    // The pieces that wait for their place; the play screen's input takes them over.
    PolygonsData& PolygonsQueue() { return polygonsQueue; }
    Engine::DateTime StartLevelTime() const { return startLevelTime; }
    // Without the word before the collection's own name.
    std::string GetCurrentCollectionId() const;
    // A piece is under the player's finger.
    static bool IsTouchActive() { return InstanceIfExist() && InstanceIfExist()->isTouchActive; }

    void RegisterTutorial(Engine::Ref<TutorialController> value) { tutorial = value; }
    void TrySetTutorialState(TutorialState state);
    Engine::Ref<ResultPolygon> CreateResultPolygon(std::shared_ptr<PolygonData> piece) {
        return gameplayWaveGenerator->CreateResultPolygon(std::move(piece));
    }

    void PlayPolygonsWave(Engine::Action callback, bool shouldPlayConfetti, Engine::Action onConfettiEnd = {});
    void ShowResult();
    void ShowDebugResult();
    void SaveMeshProgress();
    void AddAndSaveHintsCount();
    // The layers below this one become complete, and it is played next.
    void FillLayers(int maxLayer);
    // The picture begins anew.
    void ClearProgress();

    // The picture completed last; the gallery celebrates it once.
    std::string LastCompleteArtwork;

protected:
    void OnEnable() override;
    void Update() override;

private:
    void Begin(Engine::Action callback);
    void SendStartEvent(bool isNew);
    void SendEndEvent(const std::string& name, bool isLeft);
    void InitializePolygonsQueue();
    void CalculatePolygonsScale();

    void HearSuspend(bool isEnteredBackground, bool isStartApplication, Engine::TimeSpan interval);
    void HearBanner(bool isVisible);
    void HearScale(float scale, float delta);
    void HearTaken(Polygon&) { isTouchActive = true; }
    void HearDropped(Polygon&) { isTouchActive = false; }
    void HearPlaced(Polygon& polygon);
    void HearLayerIndex(int layer) { puzzle->SetCurrentLayerIndex(layer); }
    void HearTrayLayer(int layer, bool shouldPlayEffects);
    void HearBack();
    void HearScreenHidden(GuiScreenType type);
    void TryShowResult();
    void HearPlayScreen(Engine::Vector2) { TryShowResult(); } // a picture may be complete from the start
    void RaiseTouchBegan() { OnPuzzleTouchBeganEvent(); }
    void UnZoom() { gestureTarget->UnZoomToPosition(); }

    void CountCompletion();
    void PlayCompletion();
    void ResetPose();
    void HandleGameExit();
    void Deinitialize();
    float SecondsSinceStart() const;

    Engine::Ref<Game::Puzzle> puzzle;
    Engine::Ref<GameplayWaveGenerator> gameplayWaveGenerator;
    Engine::Ref<TransformGestureTarget> gestureTarget;
    Engine::Ref<TransformGestureSender> gestureSender;
    Engine::Ref<PuzzleAutoMovementSettings> puzzlePoseResetSettings;
    Engine::Ref<WireframeLineWidthSettings> wireframeLineWidthSettings;
    Engine::Ref<ResultSequenceSettings> resultSequenceSettings;
    float puzzleZoomDeltaY = 200, confettiPlayDelay = 1, gapBetweenPolygons = 10;

    std::shared_ptr<GameplayData> data;
    PolygonsData polygonsData, polygonsQueue;
    Engine::DateTime startLevelTime;
    float startTime = 0, puzzleMeshScale = 1;
    Engine::Vector3 currentScale{0};
    int polygonsPlaced = 0;
    bool shouldShowResult = true, isTouchActive = false, wasBackButtonPressed = false, isRunning = false;
    Engine::Ref<Engine::SceneObject> resultEffect, confettiEffect;
    Engine::Ref<TutorialController> tutorial;

    DESCRIBE(GameController, SingletonBehaviour<GameController>, puzzle, gameplayWaveGenerator, gestureTarget,
        gestureSender, puzzlePoseResetSettings, wireframeLineWidthSettings, resultSequenceSettings, puzzleZoomDeltaY,
        confettiPlayDelay, gapBetweenPolygons, shouldShowResult, isTouchActive, isRunning)
};

}
