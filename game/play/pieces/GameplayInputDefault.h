#pragma once

#include "engine/input/Input.h"
#include "game/play/pieces/BoosterHelperSettings.h"
#include "game/play/pieces/GameplayInputBase.h"

namespace Game {

class PolygonGlowHint;

// Glints on the picture while the tray is flung.
class PolygonsScrollBlickSettings : public Engine::Asset {
public:
    float blickAppearChance = 0; // from 0 to 1, whenever a cell comes into view
    DESCRIBE(PolygonsScrollBlickSettings, Engine::Asset, blickAppearChance)
};

// A piece is dragged up out of the tray, rides above the finger or at the mouse pointer, and snaps into its own place
// as soon as it is near enough. Let go anywhere else, it flies back. While the booster runs, more pieces follow a
// placed one by themselves.
class GameplayInputDefault : public GameplayInputBase {
public:
    // How far above a finger the held piece is seen. A mouse pointer hides nothing.
    static float HeightAbove(int finger) { return finger < Engine::Input::FirstFinger ? 0 : 150; }

    void Deinitialize() override;
    void ChangeGridHintVisibility(bool isVisible) override;
    bool IsPlaceLit() const override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void CreatePolygonHintAction() override;
    void GetNextPolygon() override;

private:
    void HearDraggedFromScroll(Engine::PointerEvent& event);
    void HearCellAppeared(PolygonScrollItemDrag& cell, float velocity);
    void HearBackground(bool isEntered);

    void TakeOut(Polygon& piece);
    void FollowFinger(Engine::Vector2 screenPosition);
    float HeldSize() const;
    bool IsDragSuccess();
    void InsertByUser();
    void Settle(Engine::Ref<Polygon> piece, Engine::Vector3 from);
    void PlayPolygonPlaceEffect(Engine::Ref<Polygon> piece);
    void Release();
    void KeepHint();
    void EndSearch();
    void Land();
    void PlanPlacement();
    void AutoPlacePolygon();
    void FinishFlights();
    void DestroyGlowHint();
    const std::vector<int>& BlicksPolygonsIdx();

    Engine::Ref<BoosterHelperSettings> helperBoosterSettings;
    Engine::Ref<PolygonCheckInsertionSettings> polygonCheckInsertionSettings;
    Engine::Ref<ReleasePolygonSettings> releaseSettings;
    Engine::Ref<PolygonsScrollBlickSettings> polygonsScrollBlickSettings;

    static constexpr int NoFinger = -1000;
    int finger = NoFinger; // that holds the taken piece
    // The cell from which the piece was taken, and where the piece lies in it.
    PolygonsScrollView::Item homeCell;
    Engine::Ref<Engine::SceneObject> polygonParent;
    float sizeInTray = 1, growth = 0; // from that to its size on the board
    Engine::Tween takeSequence, settling, flightHome, nextPlacement, search;
    Engine::Ref<PolygonGlowHint> polygonGlowHint;
    int hintIndex = -1;
    bool isFirstHintShow = true;
    std::vector<int> indexesForBlicks; // large pieces on which the picture may glint

    DESCRIBE(GameplayInputDefault, GameplayInputBase, helperBoosterSettings, polygonCheckInsertionSettings,
        releaseSettings, polygonsScrollBlickSettings)
};

}
