/*
 * Declares two renderers that make their own meshes from state that changes over time: one of
 * separate flying squares, one of a band along a path. Their settings are described by name, while
 * the particles, points and clocks are running state that isn't. The update methods change that
 * state, and Collect and WorldBounds read it.
 */
#pragma once

#include <vector>

#include "engine/animation/Curve.h"
#include "engine/graphics/Renderer.h"

namespace Engine {

enum class ParticleShape { Point, Rectangle, Edge, Circle, Mesh };
DESCRIBE_ENUM(ParticleShape, Point, Rectangle, Edge, Circle, Mesh)

struct ParticleBurst {
    // Counted from the start of each round, after the delay.
    float time = 0;
    // Multiplied by the system's rate multiplier and rounded when the burst comes.
    int count = 10;
    DESCRIBE(ParticleBurst, (), time, count)
};

struct FloatRange {
    float minimum = 1, maximum = 1;
    DESCRIBE(FloatRange, (), minimum, maximum)
};

// Many small pictures that appear, fly and fade.
class ParticleSystem : public Renderer {
public:
    // With `alsoBelow` every system below the object does the same.
    void Play(bool alsoBelow = true);
    // Lets those that fly finish, or takes them away too.
    void Stop(bool alsoBelow = true, bool clears = false);
    // Stays true after Stop until the last particle is gone, so it tells when an effect has really
    // finished.
    bool IsPlaying() const { return IsActiveAndEnabled() && (isPlaying || !particles.empty()); }
    int Count() const { return static_cast<int>(particles.size()); }

    void SetLoops(bool value) { loops = value; }
    void SetSimulationSpeed(float value) { simulationSpeed = value; }
    float StartDelay() const { return startDelay; }
    void SetStartDelay(float value) { startDelay = value; }
    void SetLifetimeMultiplier(float value) { lifetimeMultiplier = value; }
    // More particles at a time, for a larger shape.
    void SetRateMultiplier(float value) { rateMultiplier = value; }
    float SizeMultiplier() const { return sizeMultiplier; }
    void SetSizeMultiplier(float value) { sizeMultiplier = value; }
    ParticleShape Shape() const { return shape; }
    // A rectangle takes width and height, an edge its length from x, a circle its radius from x;
    // points and meshes ignore the size. Leaving it out sets it back to 1.
    void SetShape(ParticleShape value, Vector2 size = Vector2(1)) {
        shape = value;
        shapeSize = size;
    }
    Ref<Mesh> ShapeMesh() const { return shapeMesh; }
    void SetShapeMesh(Ref<Mesh> value) { shapeMesh = value; }

    Bounds WorldBounds() const override;
    void Collect(DrawList& list, const Camera& camera) override;

protected:
    void OnEnable() override;
    void OnDisable() override; // what comes again begins anew
    void Update() override;

private:
    struct Particle {
        // In the object's space if isLocal was set at birth, otherwise in the world's.
        Vector3 position, velocity;
        Color color;
        // Age and lifetime are in seconds of the simulation's own speed, angle in degrees and spin
        // in degrees a second. Size is the full width before sizeOverLife.
        float age, lifetime, size, angle, spin;
    };
    void Emit(int count);
    void EmitDue(float from, float to);

    bool playsOnWake = true, loops = true, isLocal = true;
    // Direction and spread are in degrees, with 90 along the y axis. Gravity pulls along y of the
    // space that the particles live in.
    float duration = 1, startDelay = 0, simulationSpeed = 1, rate = 10, gravity = 0, drag = 0, direction = 90,
          spread = 360;
    // Each particle draws its own values from these once, at birth.
    FloatRange lifetime, speed{50, 100}, size{10, 20}, spin{0, 0};
    std::vector<ParticleBurst> bursts;
    std::vector<Color> colors{Color::White};
    // Both are read at age divided by lifetime and multiply the particle's own size and alpha.
    Curve sizeOverLife = Curve::Line(0, 1, 1, 1), alphaOverLife = Curve::Line(0, 1, 1, 0);
    ParticleShape shape = ParticleShape::Point;
    Vector2 shapeSize{1};
    Ref<Mesh> shapeMesh;
    int maximum = 500;

    std::vector<Particle> particles;
    // Time is below zero during the delay. Owed keeps the part of a particle that the rate hasn't
    // filled yet.
    float lifetimeMultiplier = 1, sizeMultiplier = 1, rateMultiplier = 1, time = 0, owed = 0;
    bool isPlaying = false;
    Ref<Mesh> mesh;
    DESCRIBE(ParticleSystem, Renderer, playsOnWake, loops, isLocal, duration, startDelay, simulationSpeed, rate,
        gravity, drag, direction, spread, lifetime, speed, size, spin, bursts, colors, sizeOverLife, alphaOverLife,
        shape, shapeSize, shapeMesh, maximum)
};

// A band that follows the object and fades behind it.
class RibbonRenderer : public Renderer {
public:
    void SetWidth(float start, float end) {
        startWidth = start;
        endWidth = end;
    }
    float StartWidth() const { return startWidth; }
    float EndWidth() const { return endWidth; }
    void SetColors(Color start, Color end) {
        startColor = start;
        endColor = end;
    }
    void Clear() { points.clear(); }

    Bounds WorldBounds() const override;
    void Collect(DrawList& list, const Camera& camera) override;

protected:
    void OnDisable() override; // what comes again begins anew
    void LateUpdate() override;

private:
    struct Point {
        Vector3 position;
        // The width is the start width at the point's birth; from there it goes to the current
        // endWidth with age.
        float age, width;
    };
    std::vector<Point> points; // the newest first
    // Time is how many seconds a point lasts, and so how long the band trails.
    float startWidth = 20, endWidth = 0, time = 0.3f, minimumDistance = 2;
    Color startColor = Color::White, endColor{1, 1, 1, 0};
    bool emits = true;
    Ref<Mesh> mesh;
    DESCRIBE(RibbonRenderer, Renderer, startWidth, endWidth, time, minimumDistance, startColor, endColor, emits)
};

}
