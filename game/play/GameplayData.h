#pragma once

#include <optional>

#include "game/pictures/ArtworkCollection.h"

namespace Game {

// What a level is played with: the picture, and what the player has done to it before.
struct GameplayData {
    std::optional<Game::GalleryArtwork> GalleryArtwork;
    std::shared_ptr<SerializedStateData> ArtworkStateData; // null for a picture that was never opened

    std::string Name() const { return GalleryArtwork ? GalleryArtwork->artwork->Name() : std::string(); }
    void Save() const {
        if (GalleryArtwork && ArtworkStateData) SerializedStateData::Save(ArtworkStateData, Name());
    }
};

}
