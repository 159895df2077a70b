#include "game/play/layers/PlayedLayers.h"

namespace Game {

void PlayedLayers::Begin(const PolygonsData& missingPieces) {
    missing.clear();
    for (const auto& piece : missingPieces) missing[piece->LayerIndex]++;
    played = AreFinished() ? None : missing.begin()->first;
    OnChanged(played, LayerChoice::Next);
}

int PlayedLayers::MissingPieces(int layer) const {
    auto found = missing.find(layer);
    return found == missing.end() ? 0 : found->second;
}

bool PlayedLayers::Place(int layer) {
    auto found = missing.find(layer);
    if (found == missing.end() || --found->second > 0) return false;
    missing.erase(found);
    return true;
}

void PlayedLayers::Choose(int layer, LayerChoice how) {
    auto next = missing.lower_bound(layer);
    int chosen = AreFinished() ? None : next == missing.end() ? missing.rbegin()->first : next->first;
    if (std::exchange(played, chosen) != chosen) OnChanged(chosen, how);
}

}
