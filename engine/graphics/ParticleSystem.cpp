/*
 * Simulates particles on the processor and turns them into meshes that the draw list takes. A
 * particle system's Update first moves what flies, then lets EmitDue work out what the passed time
 * brings, and Emit creates it; Collect rebuilds one mesh with a square for each particle. A ribbon
 * works alike: LateUpdate records where the object has been and Collect joins those points into a
 * band. Both drop what they hold when disabled.
 */
#include "engine/graphics/ParticleSystem.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace Engine {

DESCRIBED(ParticleBurst)
DESCRIBED(FloatRange)
DESCRIBED(ParticleSystem)
DESCRIBED(RibbonRenderer)

static float Draw(const FloatRange& range) { return Random::Range(range.minimum, range.maximum); }

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    if (playsOnWake) Play(false);
}

void ParticleSystem::OnDisable() {
    Stop(false, true);
    Renderer::OnDisable();
}

// Time starts below zero by the delay and Update counts it up, so nothing flows at the rate before
// zero. Particles that still fly from an earlier run stay.
void ParticleSystem::Play(bool alsoBelow) {
    time = -startDelay;
    owed = 0;
    isPlaying = true;
    if (!alsoBelow) return;
    // The others get false, since this list already holds the systems further down and each would
    // otherwise start them again.
    for (const auto& system : Owner().GetComponentsBelow<ParticleSystem>())
        if (system != this) system->Play(false);
}

void ParticleSystem::Stop(bool alsoBelow, bool clears) {
    isPlaying = false;
    if (clears) particles.clear();
    if (!alsoBelow) return;
    for (const auto& system : Owner().GetComponentsBelow<ParticleSystem>())
        if (system != this) system->Stop(false, clears);
}

void ParticleSystem::Emit(int count) {
    // The limit grows with the rate: a maximum of 500 and a multiplier of 2 let 1000 fly. What
    // finds no room is dropped, not made up for later.
    for (int i = 0; i < count && static_cast<float>(particles.size()) < static_cast<float>(maximum) * rateMultiplier;
         i++) {
        Vector3 place(0);
        switch (shape) {
        case ParticleShape::Rectangle:
            place = {Random::Range(-0.5f, 0.5f) * shapeSize.x, Random::Range(-0.5f, 0.5f) * shapeSize.y, 0};
            break;
        case ParticleShape::Edge: place = {Random::Range(-0.5f, 0.5f) * shapeSize.x, 0, 0}; break;
        case ParticleShape::Circle: {
            // The root spreads places evenly over the disc, as half the radius encloses only a
            // quarter of the area: a value of 0.25 gives half the radius. Without it they would
            // crowd in the middle. Here shapeSize.x is the radius, not the whole width.
            float angle = Random::Range(0.0f, 2 * Pi), radius = std::sqrt(Random::Value()) * shapeSize.x;
            place = {std::cos(angle) * radius, std::sin(angle) * radius, 0};
            break;
        }
        case ParticleShape::Mesh:
            if (shapeMesh && shapeMesh->Triangles().size() >= 3) {
                // Anywhere on one of its triangles.
                const auto& triangles = shapeMesh->Triangles();
                // Three indices make a triangle, so 12 of them give 4 triangles, and drawing
                // number 2 starts at index 6.
                std::size_t first = static_cast<std::size_t>(Random::Range(0, int(triangles.size() / 3))) * 3;
                float a = Random::Value(), b = Random::Value();
                // Two free shares cover a parallelogram, whose far half lies outside the triangle.
                // Turning that half back keeps the spread even: 0.8 and 0.6 become 0.2 and 0.4.
                if (a + b > 1) {
                    a = 1 - a;
                    b = 1 - b;
                }
                const auto& vertices = shapeMesh->Vertices();
                Vector3 corner = vertices[triangles[first]];
                place = corner + (vertices[triangles[first + 1]] - corner) * a +
                    (vertices[triangles[first + 2]] - corner) * b;
            }
            break;
        case ParticleShape::Point: break;
        }
        // Spread is the full width of the fan in degrees: a direction of 90 with a spread of 30
        // gives angles from 75 to 105.
        float angle = (direction + Random::Range(-0.5f, 0.5f) * spread) * Pi / 180;
        Vector3 velocity = Vector3(std::cos(angle), std::sin(angle), 0) * Draw(speed);
        // Particles that aren't local are put into the world at birth and no longer follow the
        // object. Velocity is only rotated, so the object's scale doesn't change their speed.
        if (!isLocal) {
            place = GetTransform().ToWorld(place);
            velocity = GetTransform().Rotation() * velocity;
        }
        Color color =
            colors.empty() ? Color::White : colors[static_cast<std::size_t>(Random::Range(0, int(colors.size())))];
        // A lifetime of at least 0.01 keeps Collect from dividing by zero.
        particles.push_back({place, velocity, color, 0, std::max(Draw(lifetime) * lifetimeMultiplier, 0.01f),
            Draw(size) * sizeMultiplier, Random::Range(0.0f, 360.0f), Draw(spin)});
    }
}

// Takes the start of the span but not its end, so a burst on the border of two spans comes once.
void ParticleSystem::EmitDue(float from, float to) {
    // The end of the time brings what is left.
    for (const ParticleBurst& burst : bursts)
        if (burst.time >= from && (burst.time < to || to == duration))
            Emit(static_cast<int>(std::lround(static_cast<float>(burst.count) * rateMultiplier)));
    // While the delay runs only the bursts are looked at; a span that reaches past zero counts
    // from zero on.
    if (to <= 0) return;
    // The fraction is carried over, or low rates would never emit: 10 a second at steps of 0.016
    // adds 0.16 each time, the seventh step reaches 1.12, emits one and keeps 0.12.
    owed += rate * rateMultiplier * (to - std::max(from, 0.0f));
    int whole = static_cast<int>(owed);
    owed -= static_cast<float>(whole);
    Emit(whole);
}

// Those that fly are moved before new ones come, so a new particle keeps age 0 and its birthplace
// until the next update. They also go on after Stop.
void ParticleSystem::Update() {
    float step = Time::Delta() * simulationSpeed;
    for (Particle& particle : particles) {
        particle.age += step;
        particle.velocity.y -= gravity * step;
        // The exponential makes the slowing independent of the step's length: two half steps
        // multiply to the same factor as a whole one.
        particle.velocity *= std::exp(-drag * step);
        particle.position += particle.velocity * step;
        particle.angle += particle.spin * step;
    }
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    if (!isPlaying) return;
    float end = time + step;
    // A step may cross the end, even several times. With a duration of 1, a time of 0.9 and a step
    // of 0.3 this emits for 0.9 to 1, and the line after the loop for 0 to 0.2. The delay isn't
    // repeated. The check for a duration above zero prevents an endless loop.
    while (end >= duration && duration > 0) {
        EmitDue(time, duration);
        time = 0;
        end -= duration;
        if (loops) continue;
        isPlaying = false;
        return;
    }
    EmitDue(time, end);
    time = end;
}

Bounds ParticleSystem::WorldBounds() const {
    if (particles.empty()) return {GetTransform().Position(), GetTransform().Position()};
    Bounds bounds{particles[0].position, particles[0].position};
    float largest = 0;
    for (const Particle& particle : particles) {
        bounds.Include(particle.position);
        largest = std::max(largest, particle.size);
    }
    // A turned square reaches about 0.71 of its size from its middle, so the whole size is added
    // on each side.
    bounds.min -= Vector3(largest, largest, 0);
    bounds.max += Vector3(largest, largest, 0);
    return isLocal ? ToWorld(bounds) : bounds;
}

void ParticleSystem::Collect(DrawList& list, const Camera&) {
    if (particles.empty()) return;
    if (!mesh) mesh = Make<Mesh>();
    if (!material) material = Make<Material>("Particle");
    std::vector<Vector3> vertices;
    std::vector<Vector2> places;
    std::vector<Color> tints;
    std::vector<int> triangles;
    for (const Particle& particle : particles) {
        // Age stays below lifetime here because Update removes the rest, so life runs from 0 to
        // just under 1.
        float life = particle.age / particle.lifetime, half = particle.size * sizeOverLife.Evaluate(life) / 2;
        Color tint = particle.color;
        tint.a *= Clamp01(alphaOverLife.Evaluate(life));
        float angle = particle.angle * Pi / 180;
        // Up is right turned by a quarter, so the square spins in its own plane and doesn't turn
        // towards the camera.
        Vector3 right = Vector3(std::cos(angle), std::sin(angle), 0) * half, up(-right.y, right.x, 0);
        int first = static_cast<int>(vertices.size());
        for (Vector2 side : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)}) {
            vertices.push_back(particle.position + right * side.x + up * side.y);
            places.push_back((side + Vector2(1)) * 0.5f);
            tints.push_back(tint);
        }
        for (int index : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + index);
    }
    mesh->SetVertices(std::move(vertices));
    mesh->SetTexCoords(0, std::move(places));
    mesh->SetColors(std::move(tints));
    mesh->SetTriangles(std::move(triangles));
    // Places that aren't local are in the world already and must not be moved a second time.
    list.Add({mesh.Get(), material.Get(), &Values(), isLocal ? GetTransform().LocalToWorld() : Matrix(1), {}}, *this);
}

void RibbonRenderer::OnDisable() {
    Clear();
    Renderer::OnDisable();
}

// Points age even when nothing is emitted, so the band runs out by itself. A new one comes only
// after enough movement, which keeps a resting object from piling up points in one place.
void RibbonRenderer::LateUpdate() {
    for (Point& point : points) point.age += Time::Delta();
    std::erase_if(points, [&](const Point& point) { return point.age > time; });
    Vector3 place = GetTransform().Position();
    if (emits && (points.empty() || glm::distance(points.front().position, place) >= minimumDistance))
        points.insert(points.begin(), {place, 0, startWidth});
}

Bounds RibbonRenderer::WorldBounds() const {
    Bounds bounds{GetTransform().Position(), GetTransform().Position()};
    for (const Point& point : points) bounds.Include(point.position);
    float reach = std::max(startWidth, endWidth);
    return {bounds.min - Vector3(reach), bounds.max + Vector3(reach)};
}

void RibbonRenderer::Collect(DrawList& list, const Camera&) {
    if (points.size() < 2) return;
    if (!mesh) mesh = Make<Mesh>();
    if (!material) material = Make<Material>("Colored");
    std::vector<Vector3> vertices;
    std::vector<Color> tints;
    std::vector<Vector2> uvs;
    std::vector<int> triangles;
    Vector2 across(0);
    for (std::size_t i = 0; i < points.size(); i++) {
        // Points from the older neighbour to the newer one; at both ends the point itself stands
        // in for the missing neighbour.
        Vector2 way = Normalized(
            Vector2(points[i > 0 ? i - 1 : 0].position - points[std::min(i + 1, points.size() - 1)].position));
        // Where the path turns sharply the ribbon bends softly, so that its sides don't cross.
        Vector2 left(-way.y, way.x);
        // The sideways direction is flipped to the side of the last one before they are added. At
        // the first point the last one is zero, so left is taken as it is.
        across = Normalized(across + (glm::dot(left, across) < 0 ? -left : left));
        float t = time > 0 ? Clamp01(points[i].age / time) : 1;
        Vector3 side(across * (Lerp(points[i].width, endWidth, t) / 2), 0);
        vertices.push_back(points[i].position + side);
        vertices.push_back(points[i].position - side);
        // Through a round picture's middle, so that it fades to its sides.
        uvs.insert(uvs.end(), {{0.5f, 0}, {0.5f, 1}});
        tints.insert(tints.end(), 2, Lerp(startColor, endColor, t));
        int first = static_cast<int>(i) * 2;
        // Joins this pair of corners with the pair before: the second point gives 0, 2, 1 and 1,
        // 2, 3.
        if (i > 0) triangles.insert(triangles.end(), {first - 2, first, first - 1, first - 1, first, first + 1});
    }
    mesh->SetVertices(std::move(vertices));
    mesh->SetColors(std::move(tints));
    mesh->SetTexCoords(0, std::move(uvs));
    mesh->SetTriangles(std::move(triangles));
    list.Add({mesh.Get(), material.Get(), &Values(), Matrix(1), {}}, *this);
}

}
