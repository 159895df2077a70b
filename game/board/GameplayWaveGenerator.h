#pragma once

#include <functional>

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"
#include "game/board/Puzzle.h"
#include "game/board/ResultPolygon.h"

namespace Game {

ENUMERATION(PolygonWaveType, Diagonal = 1, BothDiagonal = 2, Circle = 3)

// One kind of wave: a piece moves by `offset` and back, and the wave crosses the picture `speed` times a second. What
// has risen catches the light by up to `shine`, and throws a shadow of the strength `shade` on the picture below it.
struct WaveShape {
    float speed = 1, offset = 0, shine = 0, shade = 0;
    Engine::Curve curveIn;
    float durationIn = 0;
    Engine::Curve curveOut;
    float durationOut = 0;
    DESCRIBE(WaveShape, (), speed, offset, shine, shade, curveIn, durationIn, curveOut, durationOut)
};

class ResultPolygonsWaveSettings : public Engine::Asset {
public:
    PolygonWaveType currentPolygonWaveType = PolygonWaveType::Diagonal;
    WaveShape diagonal, bothDiagonal, circle;
    const WaveShape& Shape() const {
        return currentPolygonWaveType == PolygonWaveType::Diagonal ? diagonal
            : currentPolygonWaveType == PolygonWaveType::Circle    ? circle
                                                                   : bothDiagonal;
    }
    DESCRIBE(ResultPolygonsWaveSettings, Engine::Asset, currentPolygonWaveType, diagonal, bothDiagonal, circle)
};

// The timing of what happens when a layer or a picture is finished. Times are seconds.
class ResultSequenceSettings : public Engine::Asset {
public:
    // From the last piece of a layer: until the strip shows its check mark, and until the next layer or the result
    // comes.
    float DelayBeforeFragmentCompleted() const { return delayBeforeFragmentCompleted; }
    float DelayBeforeNextFragment() const { return delayBeforeNextFragment; }
    float DelayBeforeResult() const { return delayBeforeResult; }
    float GameplayFadeDuration() const { return gameplayFadeDuration; }
    float WaveParticleEffectDuration() const { return waveParticleEffectScaleDuration; }
    float DelayBeforePolygonsWave() const { return delayBeforePolygonsWave; }

private:
    float delayBeforeFragmentCompleted = 0, delayBeforeNextFragment = 0, delayBeforeResult = 0,
          gameplayFadeDuration = 0, waveParticleEffectScaleDuration = 1, delayBeforePolygonsWave = 0;
    DESCRIBE(ResultSequenceSettings, Engine::Asset, delayBeforeFragmentCompleted, delayBeforeNextFragment,
        delayBeforeResult, gameplayFadeDuration, waveParticleEffectScaleDuration, delayBeforePolygonsWave)
};

// Lets every placed piece of the picture rise and settle again, one after the other. It sits on the board's object.
class GameplayWaveGenerator : public Engine::Component {
public:
    Engine::Ref<Game::Puzzle> Puzzle;

    // Call these three in their order.
    void Initialize(PolygonsData data) { polygonsData = std::move(data); }
    void PlayResultAnimation();
    void PlayWave(Engine::Vector2 meshBoundsSize, std::function<void()> onCompleted);
    void Clear(); // ends a running wave
    bool IsWaveStarted() const { return !risers.empty(); }
    // The pieces that are up now.
    Engine::Ref<Engine::Mesh> Risen() const { return risen->SharedMesh(); }

    // Makes an object that shows this piece alone and can be moved freely.
    Engine::Ref<ResultPolygon> CreateResultPolygon(const PolygonData& data);

protected:
    void OnAwake() override { risen->SetSharedMesh(Engine::Make<Engine::Mesh>()); }
    void Update() override;
    void OnDisable() override { Clear(); }

private:
    struct Riser {
        int piece;
        float delay; // seconds
    };
    float StartDelay(Engine::Vector2 place, Engine::Vector2 boundsSize) const;
    void SortRisers();
    float Lift(float age) const;

    Engine::Ref<ResultPolygonsWaveSettings> resultPolygonsWaveSettings;
    Engine::Ref<Engine::MeshFilter> risen; // above the picture at rest
    Engine::Ref<Engine::Mesh> picture;
    PolygonsData polygonsData;
    std::vector<Riser> risers; // the lowest first
    float time = 0, lastDelay = 0;
    std::function<void()> onCompleted;

    DESCRIBE(GameplayWaveGenerator, Engine::Component, Puzzle, resultPolygonsWaveSettings, risen)
};

}
