#pragma once

#include "engine/animation/Curve.h"
#include "engine/scene/Component.h"

namespace Modules::General {

// Moves an object and those below it along curves over time.
class ClipAnimation : public Engine::Component {
public:
    // The value that a curve drives, as the object's parent sees it; angles are degrees.
    enum class Property { PositionX, PositionY, PositionZ, AngleX, AngleY, AngleZ, ScaleX, ScaleY, ScaleZ };
    struct Track {
        std::string path; // of the object below this one, such as "Door/Handle"; empty for this one
        Property property = Property::PositionX;
        Engine::Curve curve; // over seconds
        DESCRIBE(Track, (), path, property, curve)
    };

    void SetTracks(std::vector<Track> value) {
        tracks = std::move(value);
        Rewind();
    }
    void SetLooping(bool value) { isLooping = value; }
    // How many seconds of the clip pass in one second; below 0 it runs from its end to its beginning.
    void SetSpeed(float value) { speed = value; }
    bool IsPlaying() const { return isPlaying && IsActiveAndEnabled(); }
    // Goes on from where the clip stands; one that has ended starts again.
    void Play() { isPlaying = true; }
    // Leaves the objects where they are.
    void Stop() { isPlaying = false; }
    void Rewind() { time = 0; }
    // Puts the objects where they are at the clip's present time.
    void Sample();

protected:
    void Update() override;

private:
    std::vector<Track> tracks;
    bool isLooping = false, isPlaying = false;
    float speed = 1, time = 0;
    DESCRIBE(ClipAnimation, Engine::Component, tracks, isLooping, speed)
};
DESCRIBE_ENUM(ClipAnimation::Property, PositionX, PositionY, PositionZ, AngleX, AngleY, AngleZ, ScaleX, ScaleY, ScaleZ)

}
