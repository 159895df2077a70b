#pragma once

#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Object.h"

namespace Engine {
class Font;
class Transform;
}

// Small things for any screen of the game.
namespace Game::Help {

// From a to b as t goes from 0 to 1: slowing down, speeding up, or both, the last one more softly.
float LerpOut(float a, float b, float t);
float LerpIn(float a, float b, float t);
float LerpInOut(float a, float b, float t);
float LerpInOutSmooth(float a, float b, float t);

// "1.234.567"; from ten millions on only the millions, "12KK".
std::string FormatMoney(int money);

// The object shrinks, or grows, and swings back. A new bounce takes the place of a running one.
void BounceInner(const Engine::Transform& transform);
void BounceOuter(const Engine::Transform& transform);

// A text that glides off from a place in the world and fades.
void FlyAway(const std::string& text, Engine::Ref<Engine::Font> font, int size, Engine::Color color, Engine::Vector3 position, float shift);

// The mean of the newest samples.
class SignalSmoother {
public:
    explicit SignalSmoother(int samplesCount) : samplesCount(samplesCount) {}
    void Clear() { samples.clear(); }
    void AddInputSample(Engine::Vector3 sample);
    // Zero without samples.
    Engine::Vector3 GetAverage() const;

private:
    int samplesCount;
    std::vector<Engine::Vector3> samples;
};

}
