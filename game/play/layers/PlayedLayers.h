#pragma once

#include <map>

#include "engine/core/Event.h"
#include "game/board/PolygonData.h"

namespace Game {

// Why another layer is played now: the player moved the strip or tapped a layer there, he took a piece of a layer that
// was about to leave the tray, or the layer before is finished.
enum class LayerChoice { Swipe, Tap, Piece, Next };

// Knows which layers of the picture miss pieces, and which layer is played. Board, tray and strip show it and ask it
// for changes.
class PlayedLayers {
public:
    static constexpr int None = -2; // every layer is finished
    Engine::EventOf<PlayedLayers, int, LayerChoice> OnChanged;

    // Begins a level with the pieces that are still missing.
    void Begin(const PolygonsData& missingPieces);
    // A piece of the layer found its place. Answers whether it was the last one. A finished layer stays the played one
    // until another one is chosen.
    bool Place(int layer);
    // A finished layer stands for the next unfinished one above it, or else for the highest one.
    void Choose(int layer, LayerChoice how);

    int Played() const { return played; }
    int MissingPieces(int layer) const;
    bool IsUnfinished(int layer) const { return MissingPieces(layer) > 0; }
    bool AreFinished() const { return missing.empty(); }

private:
    std::map<int, int> missing; // pieces, for each unfinished layer
    int played = None;
};

}
