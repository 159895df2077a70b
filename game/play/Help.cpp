#include "game/play/Help.h"

#include <cmath>

#include "legacy/tweens/Actions.h"
#include "legacy/tweens/Eases.h"

namespace Game::Help {

using namespace HalvexTween;

float LerpOut(float a, float b, float t) { return a + (b - a) * std::sin(Engine::Clamp01(t) * Engine::Pi / 2); }
float LerpIn(float a, float b, float t) { return a + (b - a) * (1 - std::cos(Engine::Clamp01(t) * Engine::Pi / 2)); }
float LerpInOut(float a, float b, float t) {
    t = Engine::Clamp01(t);
    return a + (b - a) * t * t * (3 - 2 * t);
}
float LerpInOutSmooth(float a, float b, float t) {
    t = Engine::Clamp01(t);
    return a + (b - a) * t * t * t * (10 + t * (6 * t - 15));
}

std::string FormatMoney(int money) {
    bool isShort = money >= 10'000'000;
    std::string text = std::to_string(isShort ? money / 1'000'000 : money);
    for (int place = static_cast<int>(text.size()) - 3; place > (money < 0); place -= 3) text.insert(static_cast<std::size_t>(place), ".");
    return isShort ? text + "KK" : text;
}

static constexpr int InnerTag = 96, OuterTag = 69;

static void Bounce(const Engine::Transform& transform, IntervalTween away, int tag) {
    StopTween(transform, InnerTag);
    StopTween(transform, OuterTag);
    auto bounce = std::make_shared<Sequence>(std::vector<FiniteTween>{away, EaseElasticOut(ScaleTo({1, 1, 1}, 0.4f, XY), Engine::Pi / 4)});
    bounce->Tag = tag;
    RunTween(transform, bounce);
}
void BounceInner(const Engine::Transform& transform) { Bounce(transform, ScaleTo({0.8f, 0.8f, 1}, 0.1f, XY), InnerTag); }
void BounceOuter(const Engine::Transform& transform) { Bounce(transform, EaseElasticIn(ScaleTo({1.2f, 1.2f, 1}, 0.3f, XY), -Engine::Pi / 4), OuterTag); }

void SignalSmoother::AddInputSample(Engine::Vector3 sample) {
    samples.push_back(sample);
    if (static_cast<int>(samples.size()) > samplesCount) samples.erase(samples.begin());
}

Engine::Vector3 SignalSmoother::GetAverage() const {
    Engine::Vector3 sum(0);
    for (Engine::Vector3 sample : samples) sum += sample;
    return samples.empty() ? sum : sum / float(samples.size());
}

}
