#pragma once

#include "engine/core/DateTime.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "game/board/GameplayWaveGenerator.h"
#include "game/play/GameplayData.h"
#include "game/play/level/Level.h"
#include "game/play/level/LevelEvents.h"
#include "game/play/view/Celebration.h"
#include "game/play/view/TransformGestureTarget.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// Where a level stands. It is left as soon as the player wants to leave, and finished as soon as its result begins;
// both end when the last screen of the level has gone.
ENUMERATION(LevelStage, None, Played, Left, Finished)

// Plays one picture, from the moment somebody chooses it until the player leaves it or has seen its result.
class GameController : public Modules::General::SingletonBehaviour<GameController>, public GameControllerEvents {
public:
    static inline Engine::EventOf<GameController> OnInitialized, OnDeinitialized, OnResultAnimationCompleted;
    // The first piece ever placed in a picture.
    static inline Engine::EventOf<GameController, const GalleryArtwork&> OnPuzzleStartEdit;
    static inline Engine::EventOf<GameController, bool /*isZoomed*/> OnPuzzleScaleChanged;
    // How much room a banner takes at the screen's edge.
    static inline Engine::EventOf<GameController, float> OnBannerVisibilityChanged;
    float BannerHeight() const { return bannerHeight; }

    // Calls back when the board is ready, which may be after an advertisement.
    void Initialize(std::shared_ptr<GameplayData> gameplayData, Engine::Action callback = {});
    // The play screen says where the board may lie while it isn't zoomed.
    void InitializeGestureTarget(const Engine::RectTransform& puzzleDefaultBounds);
    // The tutorial lets the player move the board when he knows enough for it.
    void ChangeGestureTransformStatus(bool isAllowed) { gestureTarget->SetLocked(BoardLock::Tutorial, !isAllowed); }

    Game::Puzzle& Puzzle() const { return *puzzle; }
    TransformGestureTarget& GestureTarget() const { return *gestureTarget; }
    const std::shared_ptr<GameplayData>& GetData() const { return data; }
    Engine::DateTime StartLevelTime() const { return startLevelTime; }
    // The name of the picture's collection, without the prefix that all of them share.
    std::string GetCurrentCollectionId() const;

    Engine::Ref<ResultPolygon> CreateResultPolygon(const PolygonData& piece) {
        return gameplayWaveGenerator->CreateResultPolygon(piece);
    }

    // The player wants to leave. False when the picture is complete, or is being left.
    bool BeginLeaving();
    void ShowResult();
    void ShowDebugResult();
    void SaveMeshProgress();
    // Fills all layers below this one.
    void FillLayers(int maxLayer);

    // The picture completed last; the gallery celebrates it once.
    std::string LastCompleteArtwork;

protected:
    void OnEnable() override;
    void LateUpdate() override;

private:
    void Begin(Engine::Action callback);
    void SendStartEvent(bool isNew);
    void SendEndEvent();

    void HearSuspend(bool isEnteredBackground, bool isStartApplication, Engine::TimeSpan interval);
    void HearBanner(bool isVisible);
    void HearHand(const PolygonData&);
    void HearPlaced(const PolygonData& piece);
    void HearLayer(int layer, LayerChoice) { puzzle->SetCurrentLayerIndex(layer); }
    void HearTrayLayer(int layer, bool shouldPlayEffects);
    void HearScreenHidden(GuiScreenType type);
    // Brings the next layer or the result, some time after the last piece of a layer.
    Engine::Routine GoOn();
    void TryShowResult();
    void HearPlayScreen(Engine::Vector2) { TryShowResult(); } // a picture may be complete from the start
    // While the cover came up, the booster may have placed more pieces.
    void HearPlayScreenHidden() {
        if (stage == LevelStage::Left) SaveMeshProgress();
    }
    void RaiseTouchBegan() { OnPuzzleTouchBeganEvent(); }
    void UnZoom() { gestureTarget->UnZoomToPosition(); }
    // Whatever looks different at another zoom.
    void ShowScale();

    void AddAndSaveHintsCount();
    void CountCompletion();
    void Deinitialize();
    float SecondsSinceStart() const;

    Engine::Ref<Game::Puzzle> puzzle;
    Engine::Ref<GameplayWaveGenerator> gameplayWaveGenerator;
    Engine::Ref<TransformGestureTarget> gestureTarget;
    Engine::Ref<TransformGestureSender> gestureSender;
    Engine::Ref<Celebration> celebration;
    Engine::Ref<WireframeLineWidthSettings> wireframeLineWidthSettings;
    Engine::Ref<ResultSequenceSettings> resultSequenceSettings;
    float puzzleZoomDeltaY = 200;

    std::shared_ptr<GameplayData> data;
    LevelStage stage = LevelStage::None;
    Engine::DateTime startLevelTime;
    float startTime = 0, puzzleMeshScale = 1, shownScale = 1, bannerHeight = 0;
    bool wasEdited = false; // before the piece that is placed now

    DESCRIBE(GameController, SingletonBehaviour<GameController>, puzzle, gameplayWaveGenerator, gestureTarget,
        gestureSender, celebration, wireframeLineWidthSettings, resultSequenceSettings, puzzleZoomDeltaY)
};

}
