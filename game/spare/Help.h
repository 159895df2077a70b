#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Object.h"
#include "framework/general/helpers/BaseExtension.h"
#include "framework/general/helpers/StringExtension.h"

namespace Engine {
class Font;
class Transform;
}

// Small things for any screen of the game.
namespace Game::Help {

// These go from a to b as t goes from 0 to 1: slowing down, speeding up, or both, the last one more softly.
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
void FlyAway(const std::string& text, Engine::Ref<Engine::Font> font, int size, Engine::Color color,
    Engine::Vector3 position, float shift);

std::optional<Modules::General::Abstraction::SystemVersion> ToVersion(std::string_view text);

using Modules::General::BaseExtension::GetEnumValues;
using Modules::General::StringExtension::ParseFloat, Modules::General::StringExtension::ParseInt;

// The mean of the newest samples. What a mean is depends on the type: vectors are added, angles aren't.
template <class T> class SignalSmoother {
public:
    explicit SignalSmoother(std::size_t samplesCount) : samplesCount(samplesCount) {}
    virtual ~SignalSmoother() = default;
    virtual void Clear() { inputSamples.clear(); }
    virtual void AddInputSample(T sample) {
        inputSamples.push_front(sample);
        if (inputSamples.size() > samplesCount) inputSamples.pop_back();
    }
    virtual T GetAverage() const = 0;

protected:
    std::deque<T> inputSamples; // the newest first

private:
    std::size_t samplesCount;
};
class SignalSmootherVector3 : public SignalSmoother<Engine::Vector3> {
public:
    using SignalSmoother::SignalSmoother;
    // Zero without any.
    Engine::Vector3 GetAverage() const override {
        Engine::Vector3 sum(0);
        for (const auto& sample : inputSamples) sum += sample;
        return inputSamples.empty() ? sum : sum / static_cast<float>(inputSamples.size());
    }
};

}
