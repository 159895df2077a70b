#include "game/spare/Help.h"

#include <cmath>

#include "game/spare/TextLabel.h"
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
    for (int place = static_cast<int>(text.size()) - 3; place > (money < 0); place -= 3)
        text.insert(text.begin() + place, '.');
    return isShort ? text + "KK" : text;
}

static constexpr int InnerTag = 96, OuterTag = 69;

static void Bounce(const Engine::Transform& transform, IntervalTween away, int tag) {
    StopTween(transform, InnerTag);
    StopTween(transform, OuterTag);
    auto bounce = std::make_shared<HalvexTween::Sequence>(
        std::vector<FiniteTween>{away, EaseElasticOut(ScaleTo({1, 1, 1}, 0.4f, XY), Engine::Pi / 4)});
    bounce->Tag = tag;
    RunTween(transform, bounce);
}
void BounceInner(const Engine::Transform& transform) {
    Bounce(transform, ScaleTo({0.8f, 0.8f, 1}, 0.1f, XY), InnerTag);
}
void BounceOuter(const Engine::Transform& transform) {
    Bounce(transform, EaseElasticIn(ScaleTo({1.2f, 1.2f, 1}, 0.3f, XY), -Engine::Pi / 4), OuterTag);
}

void FlyAway(const std::string& text, Engine::Ref<Engine::Font> font, int size, Engine::Color color,
    Engine::Vector3 position, float shift) {
    auto label = Engine::SceneObject::Create("FlyAwayText")->AddComponent<TextLabel>();
    label->GetTransform().SetPosition(position);
    label->SetFont(font);
    label->SetFontSize(size);
    label->SetColor(color);
    label->SetText(text);
    auto away = std::make_shared<Union>(std::vector<FiniteTween>{ColorTo({color.r, color.g, color.b, 0}, 1.5f),
        EaseExponentialOut(PositionBy({0, shift, 0}, 1.5f, Space::Self))});
    RunTween(*label,
        std::make_shared<HalvexTween::Sequence>(std::vector<FiniteTween>{away, DestroyObject(&label->Owner())}));
}

std::optional<Modules::General::Abstraction::SystemVersion> ToVersion(std::string_view text) {
    return Modules::General::Abstraction::SystemVersion::FromText(text);
}

}
