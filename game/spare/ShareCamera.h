#pragma once

#include "engine/core/Callback.h"
#include "game/board/Puzzle.h"
#include "game/play/GameplayData.h"
#include "game/play/result/Screenshoter.h"

namespace Game {

// Lets a finished picture come together once more, beside the screen, in the order in which its pieces were placed, and
// photographs every frame of it.
class ShareCamera : public Engine::Component {
public:
    static Engine::Ref<ShareCamera> Create(Engine::Transform& neighbour);
    // Calls back at the end. Nothing happens while a replay runs, or within a second after the last one began.
    void Share(const GalleryArtwork& picture, Engine::Action callback);

private:
    void SetUp(const GalleryArtwork& picture);
    Engine::Routine Replay(Engine::Action callback);

    Engine::Ref<Screenshoter> screenShooter;
    Engine::Ref<Puzzle> puzzle;
    GameplayData data;
    float shareTime = -1; // real seconds
    bool isReplaying = false;
    DESCRIBE(ShareCamera, Engine::Component, screenShooter, puzzle)
};

}
