#pragma once

#include <set>

#include "engine/core/Event.h"
#include "game/board/PolygonData.h"
#include "game/pictures/Artwork.h"

namespace Game {

// Why another layer is played now: the player moved the strip or tapped a layer there, he took a piece of a layer that
// was about to leave the tray, or the layer before is finished.
enum class LayerChoice { Swipe, Tap, Piece, Next };

// The state of the level that is played: where every piece is, which layer is played, and how long the booster helps.
//
// A piece is open while it waits in the tray or the player has it. He takes it, and then it is placed or dropped; the
// booster sends it off, and it is placed when it arrives. Each of these calls changes everything first and tells it
// then, so whoever hears an event may ask for anything and gets the state after it.
class Level {
public:
    static constexpr int None = -2; // no layer is played, since none has an open piece

    // A piece has left the tray, by hand or with the booster; the player's has flown back there.
    static inline Engine::EventOf<Level, const PolygonData&> OnPolygonTaken, OnPolygonDroped;
    static inline Engine::EventOf<Level, const PolygonData&> OnPolygonPlaced;
    static inline Engine::EventOf<Level, int /*openInLayer*/> OnPolygonInsertedByUser;
    // The layer has no open piece any more. The booster's last one may still be on its way.
    static inline Engine::EventOf<Level, int> OnLayerCompleted;
    static inline Engine::EventOf<Level, int, LayerChoice> OnLayerChosen;

    // The one that is played on the screen.
    static Level& Current();

    // The record says which pieces are placed. Until the level ends, it alone adds one; the board shows it.
    void Begin(PolygonsData pieces, std::shared_ptr<SerializedStateData> record);
    void End() { Begin({}, {}); }

    void Take(const PolygonData& piece);
    void Drop(const PolygonData& piece);
    void SendOff(const PolygonData& piece);
    void Place(const PolygonData& piece);
    // The player has a piece: it hangs at his finger or flies back to the tray.
    bool IsPieceTaken() const { return taken; }
    // By layer and number.
    PolygonsData OpenPieces() const;
    PolygonsData OpenPieces(int layer) const;
    bool HasOpenPieces(int layer) const { return !OpenPieces(layer).empty(); }
    bool IsOpen(const PolygonData& piece) const { return !IsPlaced(piece) && !flying.count(piece.PolygonId); }
    // Every piece lies in the picture.
    bool IsComplete(int layer) const;
    bool IsComplete() const;

    // A layer without open pieces stays the played one until another one is chosen. It stands for the next one above it
    // that has some, or else for the highest one.
    int PlayedLayer() const { return playedLayer; }
    void ChooseLayer(int layer, LayerChoice how);

    // Seconds that the booster still helps, also in the next level.
    float BoosterTime() const { return boosterTime; }
    void SetBoosterTime(float seconds);
    // How many pieces it sends off after each one that the player places.
    void SetBoosterRun(int pieces) { boosterRun = pieces; }
    // It has some of them left. The player can't choose another layer meanwhile.
    bool IsBoosterPlacing() const { return boosterPieces > 0; }

private:
    bool IsPlaced(const PolygonData& piece) const { return Game::IsPlaced(record->Progress[piece.PolygonId]); }
    bool EndLayer(int layer);

    PolygonsData pieces;
    std::shared_ptr<SerializedStateData> record;
    const PolygonData* taken = nullptr;
    std::set<int> flying; // to their places
    int playedLayer = None;
    float boosterTime = 0;
    int boosterRun = 0, boosterPieces = 0;
};

}
