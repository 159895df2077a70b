#pragma once

#include "engine/core/Callback.h"
#include "engine/scene/Component.h"
#include "game/board/GameplayWaveGenerator.h"
#include "game/play/view/TransformGestureTarget.h"

namespace Game {

// What happens over the board when a layer or the whole picture is finished. One celebration runs at a time; a new one
// ends the one before.
class Celebration : public Engine::Component {
public:
    // The whole picture comes into view and a wave runs over it. Meanwhile the player can't move it.
    void CelebrateLayer(PolygonsData pieces, Engine::Action whenOver);
    // The result screen takes the place of the play screen, a wave runs over the picture, and confetti falls.
    void CelebratePicture(PolygonsData pieces, Engine::Action whenWaveIsOver);
    // Ends whatever runs, without calling back. Call it when the level ends.
    void Stop();

private:
    Engine::Routine Layer(PolygonsData pieces, Engine::Action whenOver);
    Engine::Routine Picture(PolygonsData pieces, Engine::Action whenWaveIsOver);
    Engine::Routine PlayPolygonsWave(PolygonsData pieces, std::string music);
    Engine::Routine Confetti();
    void ShowWaveEffect();

    Engine::Ref<Game::Puzzle> puzzle;
    Engine::Ref<GameplayWaveGenerator> gameplayWaveGenerator;
    Engine::Ref<TransformGestureTarget> gestureTarget;
    Engine::Ref<ResultSequenceSettings> resultSequenceSettings;
    float confettiPlayDelay = 1, confettiDuration = 2; // seconds, the first from the wave's beginning

    Engine::Ref<Engine::SceneObject> resultEffect, confettiEffect;

    DESCRIBE(Celebration, Engine::Component, puzzle, gameplayWaveGenerator, gestureTarget, resultSequenceSettings,
        confettiPlayDelay, confettiDuration)
};

}
