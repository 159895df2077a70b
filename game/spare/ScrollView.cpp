#include "game/spare/ScrollView.h"

#include <cmath>

#include "engine/animation/Ease.h"
#include "engine/core/Time.h"

namespace Game {

using Engine::PointerEvent, Engine::Vector2;

DESCRIBED(ScrollView)

static constexpr float GlideSeconds = 2, RestSeconds = 0.1f;

void ScrollView::OnBeginDrag(PointerEvent& event) {
    if (isDragging) return; // by another finger
    pointer = event.pointer;
    bool isAcross = std::abs(event.delta.x) > std::abs(event.delta.y);
    moving = (isAcross ? Horizontal() : Vertical()) ? Engine::Ref<ScrollView>(this) : parent;
    finger = event.WorldPosition();
    // A finger stops both views, and draws both back when it leaves.
    Begin();
    if (parent) parent->Begin();
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (!isDragging || event.pointer != pointer) return;
    Vector2 before = std::exchange(finger, event.WorldPosition());
    if (moving) moving->Move(finger - before);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
    if (!isDragging || event.pointer != pointer) return;
    moving = {};
    End();
    if (parent) parent->End();
}

void ScrollView::Begin() {
    Stop();
    lastMoves = {};
    lastIdx = 0;
    isDragging = true;
    elasticityValue = 1;
}

void ScrollView::Move(Vector2 way) {
    way *= axis;
    lastMoves[lastIdx] = way;
    lastIdx = (lastIdx + 1) % lastMoves.size();
    lastMoveTime = Engine::Time::UnscaledNow();
    Content().SetPosition(Content().Position() + Engine::Vector3(way, 0));
    ClampPosition();
}

void ScrollView::End() {
    constexpr float averageOver = 7;
    isDragging = false;
    if (Engine::Time::UnscaledNow() - lastMoveTime > RestSeconds) lastMoves = {}; // it lay still before it left
    Vector2 sum(0);
    for (Vector2 move : lastMoves) sum += move;
    inertiaStartPos = Place();
    inertiaDelta = sum / averageOver * inertia;
    if (Snapping) inertiaDelta = Snapping(inertiaStartPos + inertiaDelta) - inertiaStartPos;
    inertiaProgress = 0;
}

void ScrollView::Stop() {
    StopAllRoutines();
    inertiaProgress = 1;
}

void ScrollView::Correct() {
    lastMoves = {};
    elasticityValue = 1;
    if (std::exchange(isDragging, false) && parent && !parent->IsDoomed()) parent->End();
}

Vector2 ScrollView::MaxOffset() const {
    Vector2 beyond = (Content().Size() - Engine::RectOf(*workingArea).Size()) / 2.0f;
    return glm::max(beyond, Vector2(0)) * axis;
}

void ScrollView::ClampPosition() {
    Vector2 limit = MaxOffset() + elasticity * elasticityValue;
    SetPlace(glm::clamp(Place(), -limit, limit));
}

void ScrollView::Update() {
    bool isGliding = inertiaProgress < 1;
    if (isGliding) {
        inertiaProgress = std::min(inertiaProgress + Engine::Time::Delta() / GlideSeconds, 1.0f);
        auto ease = [this](float from, float way) { return ::Ease::Expo::EaseOut(inertiaProgress, from, way, 1); };
        SetPlace({ease(inertiaStartPos.x, inertiaDelta.x), ease(inertiaStartPos.y, inertiaDelta.y)});
    }
    if (isDragging || Snapping || (elasticityValue <= 0 && !isGliding)) return;
    elasticityValue -= elasticityValue * std::min(elasticityFactor * Engine::Time::Delta(), 1.0f);
    if (elasticityValue < 0.001f) elasticityValue = 0;
    ClampPosition();
}

void ScrollView::ScrollTo(float position) {
    float limit = MaxOffset().x;
    GoToPosition({-std::clamp(position, -limit, limit), Place().y});
}

void ScrollView::GoToPosition(Vector2 target) {
    Stop();
    if (!Owner().IsActiveInHierarchy()) return SetPlace(target);
    StartRoutine(Travel(target));
}

Engine::Routine ScrollView::Travel(Vector2 target) {
    Vector2 from = Place();
    for (float time = 0; time < 1;) {
        time = std::min(time + Engine::Time::Delta(), 1.0f);
        auto ease = [time](float start, float way) { return ::Ease::Sine::EaseInOut(time, start, way, 1); };
        SetPlace({ease(from.x, target.x - from.x), ease(from.y, target.y - from.y)});
        co_await Engine::NextFrame();
    }
}

}
