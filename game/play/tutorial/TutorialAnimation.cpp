#include "game/play/tutorial/TutorialAnimation.h"

#include "engine/scene/Transform.h"

namespace Game {

using Engine::Tween;

DESCRIBED(TutorialAnimation)
DESCRIBED(TutorialSwipeAnimation)
DESCRIBED(TutorialTapAnimation::AnimationInfo)
DESCRIBED(TutorialTapAnimation)

static constexpr float TapFadeOut = 0.2f;

void TutorialSwipeAnimation::OnAwake() {
    TutorialAnimation::OnAwake();
    skeletonAnimation->OnComplete += Engine::Bind(this, &TutorialSwipeAnimation::HearLoop);
}

void TutorialSwipeAnimation::Play(Engine::Action) {
    isStopping = false;
    root->SetActive(true);
}

void TutorialTapAnimation::Play(Engine::Action onComplete) {
    if (IsPlaying()) return;
    root->SetActive(true);
    ownScale = image->GetTransform().LocalScale();
    callback = std::move(onComplete);
    image->SetAlpha(0);
    show = Tween::Fade(image, 1, showInfo.duration)
               .SetDelay(showInfo.delay)
               .SetEase(showInfo.animationCurve)
               .OnComplete(Engine::Bind(this, &TutorialTapAnimation::Tap));
}

void TutorialTapAnimation::Tap() {
    auto& transform = image->GetTransform();
    tap = Tween::Scale(&transform, Engine::Vector3(maxScale), tapAnimationInfo.duration)
              .SetDelay(tapAnimationInfo.delay)
              .SetEase(tapAnimationInfo.animationCurve)
              .SetLoops(-1)
              .SetTarget(&transform);
}

void TutorialTapAnimation::Stop() {
    if (!IsPlaying()) return;
    root->SetActive(false);
    show.Kill();
    tap.Kill();
    image->GetTransform().SetLocalScale(ownScale); // from which the next taps set out
    Tween::Fade(image, 0, TapFadeOut);
    if (auto stopped = std::exchange(callback, {})) stopped(); // may play it again
}

}
