#include "ui/controls/EngineUiControl.h"

#include "engine/core/Random.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"

namespace Game {

using Engine::RectTransform;
using Engine::Ref;
using Engine::Sequence;
using Engine::Transform;
using Engine::Tween;
using Engine::Vector2;
using Engine::Vector3;

DESCRIBED(AnimationInfo)
DESCRIBED(ElementAnimationInfo)
DESCRIBED(UIElementAnimationInfo)
DESCRIBED(EngineUiControl)

namespace BaseAnimationSettings {

// The same angles, written so that they lie nearest to others.
static Vector3 NearestAngles(Vector3 others, Vector3 angles) {
    return angles - glm::round((angles - others) / 360.0f) * 360.0f;
}

static Tween MakeTween(Ref<Transform> target, const AnimationInfo& info) {
    Vector3 end = info.endVector3Value;
    auto rect = target.As<RectTransform>();
    switch (info.animationType) {
    case AnimationType::LocalMove: return Tween::Move(target, end, info.duration);
    case AnimationType::LocalRotate:
        return Tween::To<Vector3>([=] { return NearestAngles(end, target->LocalEuler()); },
            [=](Vector3 value) { target->SetLocalEuler(value); }, end, info.duration);
    case AnimationType::Scale: return Tween::Scale(target, end, info.duration);
    case AnimationType::Fade:
        if (auto group = target->GetComponent<Engine::CanvasGroup>())
            return Tween::Fade(group, info.endFloatValue, info.duration);
        if (auto graphic = target->GetComponent<Engine::Graphic>())
            return Tween::Fade(graphic, info.endFloatValue, info.duration);
        return {};
    case AnimationType::SizeDelta:
        if (!rect) return {};
        return Tween::To<Vector2>(
            [=] { return rect->SizeDelta(); }, [=](Vector2 value) { rect->SetSizeDelta(value); }, end, info.duration);
    case AnimationType::AnchorPosition:
        if (!rect) return {};
        return Tween::To<Vector2>([=] { return rect->AnchoredPosition(); },
            [=](Vector2 value) { rect->SetAnchoredPosition(value); }, end, info.duration);
    default: return {};
    }
}

Tween CreateTweener(Ref<Transform> target, const AnimationInfo& info) {
    Tween tween = target ? MakeTween(target, info) : Tween();
    if (!tween.IsAlive()) return tween;
    tween.SetTarget(target);
    if (info.isBackwards) tween.From();
    if (!info.animationCurves.empty())
        tween.SetEase(info.animationCurves[Engine::Random::Range(0, static_cast<int>(info.animationCurves.size()))]);
    return tween.SetDelay(info.delay);
}

Sequence CreateSequence(
    Ref<Transform> target, const std::vector<AnimationInfo>& animations, Order order, Engine::Action callback) {
    Sequence sequence;
    for (const AnimationInfo& info : animations)
        order == Order::SideBySide ? sequence.Join(CreateTweener(target, info))
                                   : sequence.Append(CreateTweener(target, info));
    sequence.AppendCallback([callback] {
        if (callback) callback();
    });
    return sequence;
}

}

Tween EngineUiControl::Play(const Elements& (UIElementAnimationInfo::*elements)() const) const {
    Sequence all;
    bool isAny = false;
    for (const auto& info : elementsInfos) {
        if (!info) continue;
        for (const ElementAnimationInfo& element : ((*info).*elements)()) {
            all.Join(BaseAnimationSettings::CreateSequence(
                element.transform, element.animations, BaseAnimationSettings::Order::SideBySide));
            isAny = true;
        }
    }
    if (isAny) return all;
    all.Kill();
    return {};
}

void EngineUiControl::ReportAtEnd(const Tween& sequence, Callback callback, Pace pace) {
    if (!callback) return;
    if (pace == Pace::AtOnce || !sequence.IsAlive()) return callback(*this);
    sequence.OnComplete([this, self = Ref(this), callback] {
        if (self) callback(*this);
    });
}

void EngineUiControl::Show(Callback callback) {
    Owner().SetActive(true);
    for (const auto& object : deactivateOnHideObjects)
        if (object) object->SetActive(true);
    showSequence = Play(&UIElementAnimationInfo::ShowElementsInfos);
    ReportAtEnd(showSequence, std::move(callback), Owner().IsActiveInHierarchy() ? Pace::Animated : Pace::AtOnce);
}

void EngineUiControl::Hide(Callback callback, Pace pace) {
    if (!Owner().IsActiveInHierarchy()) pace = Pace::AtOnce;
    hideSequence = Play(&UIElementAnimationInfo::HideElementsInfos);
    if (pace == Pace::AtOnce)
        for (const auto& object : deactivateOnHideObjects)
            if (object) object->SetActive(false);
    ReportAtEnd(hideSequence, std::move(callback), pace);
}

}
