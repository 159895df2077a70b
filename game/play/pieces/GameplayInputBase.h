#pragma once

#include "game/board/Polygon.h"
#include "game/board/Puzzle.h"
#include "game/play/pieces/PieceMotionSettings.h"
#include "game/play/pieces/Tune.h"
#include "game/play/tray/PolygonsScrollViewDrag.h"

namespace Game {

// Turns touches of the play screen into placed pieces. This part puts a piece into the picture, with all that is heard
// and seen then; how it gets to its place is up to the class that derives from it.
class GameplayInputBase : public Engine::Component {
public:
    void Initialize(Game::Puzzle& board);
    virtual void Deinitialize() {}

    // The piece that is held or flies back, else the tray's current one.
    Engine::Ref<Polygon> ActivePolygon() const {
        return takenPolygon ? takenPolygon : magneticScrollView->SelectedPolygon();
    }
    PolygonsScrollViewDrag& MagneticScrollView() const { return *magneticScrollView; }
    virtual void ChangeGridHintVisibility(bool /*isVisible*/) {}
    // The board shows where the current piece belongs.
    virtual bool IsPlaceLit() const { return false; }

protected:
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override;

    virtual void CreatePolygonHintAction() {}
    // The tray has another current piece.
    virtual void GetNextPolygon();
    enum class PlacedBy { Player, Booster };
    void InsertPolygon(Engine::Ref<Polygon> piece, PlacedBy whom);
    // Moves the board when the held piece is near the edge of the view and its place isn't in sight.
    void UpdatePuzzlePosition();
    void CreatePuzzlePolygonGlare(const PolygonData& data);

    Engine::Ref<Game::Puzzle> puzzle;
    Engine::Ref<PolygonsScrollViewDrag> magneticScrollView;
    Engine::Ref<Polygon> takenPolygon;                // that is held or flies back
    std::vector<Engine::Ref<Polygon>> puzzlePolygons; // placed, and still shown on their own
    bool isHintOnDragOnly = true;

private:
    void HearCurrentItem(PolygonsScrollView::Item) { GetNextPolygon(); }
    void HearSideHint();
    void CompleteLayerWave(Polygon& piece);
    void CreatePolygonGlare(Polygon& piece);

    Engine::Ref<PolygonPlaceEffectSettings> placeEffectSettings;
    Engine::Ref<Engine::RectTransform> fingerOffsetRect;
    int insertPolygonsCount = 0, currentGlarePeriod = 1;
    bool shouldHighlightNextPolygon = false;
    Tune tune;

    DESCRIBE(GameplayInputBase, Engine::Component, magneticScrollView, placeEffectSettings, fingerOffsetRect)
};

}
