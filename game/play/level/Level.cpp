#include "game/play/level/Level.h"

#include <algorithm>

namespace Game {

Level& Level::Current() {
    static Level level;
    return level;
}

void Level::Begin(PolygonsData newPieces, std::shared_ptr<SerializedStateData> newRecord) {
    pieces = std::move(newPieces);
    record = std::move(newRecord);
    if (record)
        std::erase_if(pieces, [&](const auto& piece) { return piece->PolygonId >= std::ssize(record->Progress); });
    std::sort(pieces.begin(), pieces.end(),
        [](const auto& a, const auto& b) { return std::tie(a->LayerIndex, a->Idx) < std::tie(b->LayerIndex, b->Idx); });
    taken = nullptr;
    flying.clear();
    boosterPieces = 0;
    auto open = OpenPieces();
    playedLayer = open.empty() ? None : open.front()->LayerIndex;
    OnLayerChosen(playedLayer, LayerChoice::Next);
}

void Level::Take(const PolygonData& piece) {
    taken = &piece;
    ChooseLayer(piece.LayerIndex, LayerChoice::Piece);
    OnPolygonTaken(piece);
}

// The player has let it go anywhere but at its place, and it has flown back to the tray.
void Level::Drop(const PolygonData& piece) {
    taken = nullptr;
    OnPolygonDroped(piece);
}

void Level::SendOff(const PolygonData& piece) {
    flying.insert(piece.PolygonId);
    boosterPieces--;
    bool isLast = EndLayer(piece.LayerIndex);

    OnPolygonTaken(piece);
    if (isLast) OnLayerCompleted(piece.LayerIndex);
}

// A piece has found its place, from the player's hand or at the end of its flight. The board, the gallery and the store
// share the record.
void Level::Place(const PolygonData& piece) {
    bool isSent = flying.erase(piece.PolygonId) > 0, isLast = false;
    record->Progress[piece.PolygonId] = 1;
    record->History.push_back(piece.PolygonId);
    record->isEdited = true;
    if (!isSent) {
        taken = nullptr;
        if (boosterTime > 0 && boosterPieces == 0) boosterPieces = boosterRun;
        isLast = EndLayer(piece.LayerIndex);
    }

    // The board shows the piece, the store saves it, and the tray closes its gap. When a layer is complete, it is
    // celebrated, and after a while the next one comes or the result.
    OnPolygonPlaced(piece);
    if (isLast) OnLayerCompleted(piece.LayerIndex); // the strip gives it a check mark
    if (!isSent)                                    // the booster may offer its help
        OnPolygonInsertedByUser(static_cast<int>(OpenPieces(piece.LayerIndex).size()));
}

// Answers whether the layer has no open piece any more. The booster rests then.
bool Level::EndLayer(int layer) {
    if (HasOpenPieces(layer)) return false;
    boosterPieces = 0;
    return true;
}

PolygonsData Level::OpenPieces() const {
    PolygonsData open;
    std::copy_if(
        pieces.begin(), pieces.end(), std::back_inserter(open), [&](const auto& piece) { return IsOpen(*piece); });
    return open;
}

PolygonsData Level::OpenPieces(int layer) const {
    PolygonsData open = OpenPieces();
    std::erase_if(open, [&](const auto& piece) { return piece->LayerIndex != layer; });
    return open;
}

bool Level::IsComplete() const {
    return std::all_of(pieces.begin(), pieces.end(), [&](const auto& piece) { return IsPlaced(*piece); });
}

bool Level::IsComplete(int layer) const {
    return std::all_of(pieces.begin(), pieces.end(),
        [&](const auto& piece) { return piece->LayerIndex != layer || IsPlaced(*piece); });
}

void Level::ChooseLayer(int layer, LayerChoice how) {
    int chosen = None;
    for (const auto& piece : OpenPieces())
        if (chosen == None || chosen < layer) chosen = piece->LayerIndex;
    if (std::exchange(playedLayer, chosen) == chosen) return;
    boosterPieces = 0;
    OnLayerChosen(chosen, how);
}

void Level::SetBoosterTime(float seconds) {
    boosterTime = std::max(seconds, 0.0f);
    if (boosterTime == 0) boosterPieces = 0;
}

}
