#pragma once

#include "framework/foundation/Sharing.h"
#include "game/pictures/ArtworkCollection.h"
#include "game/play/result/Screenshoter.h"

namespace Game {

// Where a picture is sent: to the one service, or to whatever the player chooses.
enum class SharingType { None = 0, Instagram = 1, Other = 2 };

// Lets the player send a finished picture to others. The photograph is taken once.
class PictureSharing {
public:
    explicit PictureSharing(Engine::Ref<Screenshoter> screenshoter) : screenshoter(screenshoter) {}
    // Impatient presses count once a second. What was really sent is reported, and counts for the achievement.
    void Share(SharingType type, const GalleryArtwork& picture);

private:
    Engine::Ref<Screenshoter> screenshoter;
    std::shared_ptr<Halvex::ISharingAsset> image;
    float lastPress = -1; // in real seconds
};

}
