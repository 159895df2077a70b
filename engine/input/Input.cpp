/*
 * Turns what is reported about fingers, keys and the wheel into one state that holds for a whole
 * frame. Press, Move, Release and Cancel queue their reports, while PressKey and TurnWheel gather
 * theirs aside. BeginFrame, hooked to Scene::OnInput, works them into touches, hands, pressed and
 * wheel, and then raises OnChanged. What a finger can't show within one frame stays queued for the
 * next. The methods of Hand judge a finger by the record that BeginFrame keeps of it.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <deque>
#include <map>
#include <set>

#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Window.h"
#include "engine/input/Hand.h"
#include "engine/scene/Scene.h"

namespace Engine {

namespace Input {

struct Raiser : EventRaiser<Raiser> {};

namespace {

struct Report {
    int finger;
    TouchPhase phase;
    Vector2 position;
};

std::deque<Report> reports;
std::vector<Touch> touches; // as the game sees them
// A record outlives its touch and is replaced when the finger next begins, so Hand::Of can still
// answer after the lift. Asking for an unknown finger adds an empty record.
std::map<int, Hand> hands;
std::vector<int> fingersDown; // every finger, also those that don't count
float returnTime = -1e9f;     // when the player last came back to the window
std::set<Key> pressed, pressedSoon;
Vector2 wheel{0}, wheelSoon{0}, mouse{0};
bool isMultiTouch = false, isHidden = false;

// The pointer goes stale when touches grows or shrinks, so BeginFrame looks it up anew for each
// report.
Touch* FindTouch(int finger) {
    auto found =
        std::find_if(touches.begin(), touches.end(), [&](const Touch& touch) { return touch.finger == finger; });
    return found == touches.end() ? nullptr : &*found;
}

// The desktop may tell of the click before it tells that the player is back.
bool IsReturning() {
    constexpr float clickSeconds = 0.3f;
    return Time::UnscaledNow() < returnTime + clickSeconds;
}

bool IsOver(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled; }

void BeginFrame() {
    isHidden = false;
    // Touches that ended were left in for one frame, so that the game could see their last phase.
    std::erase_if(touches, IsOver);
    for (Touch& touch : touches) {
        touch.phase = TouchPhase::Stationary;
        touch.movement = {0, 0};
        touch.time += Time::UnscaledDelta();
    }

    // Fingers that have already changed in this frame. Several moves add up, but a move after a
    // press, or a lift after a move, waits in later.
    std::set<int> changed;
    std::deque<Report> later;
    for (const Report& report : reports) {
        Touch* touch = FindTouch(report.finger);
        bool isMove = report.phase == TouchPhase::Moved;
        // One press or release a frame for each finger, so that the game misses none.
        if (changed.contains(report.finger) && !(isMove && touch && touch->phase == TouchPhase::Moved)) {
            later.push_back(report);
            continue;
        }
        if (report.phase == TouchPhase::Began) {
            changed.insert(report.finger);
            fingersDown.push_back(report.finger);
            for (Touch& other : touches)
                if (!IsOver(other) && hands[other.finger].IsResting()) {
                    other.phase = TouchPhase::Canceled;
                    changed.insert(other.finger);
                }
            // A finger left out here stays in fingersDown until it is lifted, but without a touch
            // its moves have no effect.
            if (touch || (!isMultiTouch && !std::all_of(touches.begin(), touches.end(), IsOver))) continue;
            touches.push_back({report.finger, TouchPhase::Began, report.position, {0, 0}, 0});
            hands[report.finger] = {report.position, report.position, 0, Time::UnscaledNow(), IsReturning()};
            continue;
        }
        if (!isMove) std::erase(fingersDown, report.finger);
        if (!touch) continue;
        // Cancel knows no place and reports 0, so the touch ends where it last was instead of
        // jumping to the corner.
        Vector2 position = report.phase == TouchPhase::Canceled ? touch->position : report.position;
        // A move to the same place leaves the touch Stationary and its time running on.
        if (isMove && position == touch->position) continue;
        changed.insert(report.finger);
        touch->movement += position - touch->position;
        touch->position = position;
        touch->phase = report.phase;
        Hand& hand = hands[report.finger];
        hand.position = position;
        hand.reach = std::max(hand.reach, glm::distance(position, hand.start));
        touch->time = Time::UnscaledDelta();
    }
    reports = std::move(later);

    // Must come before the swap, which then also leaves pressedSoon empty. While reports are held
    // over, the keys keep gathering there.
    pressed.clear();
    if (reports.empty()) std::swap(pressed, pressedSoon); // what hands have done before comes first
    wheel = std::exchange(wheelSoon, Vector2(0));
    Raiser::Raise(OnChanged);
}

// Input is part of every frame, whoever runs it.
const bool isHooked = [] {
    Scene::OnInput += [] { BeginFrame(); };
    // While the player is away this lies far in the future, so IsReturning holds for a click that
    // comes before the news of the focus.
    Window::OnFocusChanged += [](bool hasFocus) { returnTime = hasFocus ? Time::UnscaledNow() : 1e9f; };
    return true;
}();

}

const std::vector<Touch>& Touches() {
    static const std::vector<Touch> none;
    return isHidden ? none : touches;
}
bool IsMultiTouch() { return isMultiTouch; }
void SetMultiTouch(bool value) { isMultiTouch = value; }
bool WasPressed(Key key) { return !isHidden && pressed.contains(key); }
Vector2 MousePosition() { return mouse; }
Vector2 Wheel() { return isHidden ? Vector2(0) : wheel; }
bool IsMouseHeld() { return !std::all_of(Touches().begin(), Touches().end(), IsOver); }
// Only covers the input: touches stay as they are, and a finger still down shows again after the
// next BeginFrame.
void Reset() { isHidden = true; }
const std::vector<Touch>& HiddenTouches() { return touches; }

// The mouse's place changes at once, whereas the touch waits for the next frame.
void Press(int finger, Vector2 position) {
    reports.push_back({finger, TouchPhase::Began, position});
    mouse = position;
}
void Move(int finger, Vector2 position) {
    // Between two frames only the last place counts.
    if (!reports.empty() && reports.back().finger == finger && reports.back().phase == TouchPhase::Moved)
        reports.back().position = position;
    else
        reports.push_back({finger, TouchPhase::Moved, position});
    mouse = position;
}
void Release(int finger, Vector2 position) { reports.push_back({finger, TouchPhase::Ended, position}); }
void Cancel(int finger) { reports.push_back({finger, TouchPhase::Canceled, {0, 0}}); }
// A press still in the queue isn't in fingersDown yet, so both are searched. The fingers are
// collected first because Cancel itself appends to reports.
void CancelAll() {
    std::set<int> fingers(fingersDown.begin(), fingersDown.end());
    for (const Report& report : reports) fingers.insert(report.finger);
    for (int finger : fingers) Cancel(finger);
}
void PressKey(Key key) { pressedSoon.insert(key); }
void TurnWheel(Vector2 amount) { wheelSoon += amount; }
void PointMouse(Vector2 position) { mouse = position; }

}

const Hand& Hand::Of(int finger) { return Input::hands[finger]; }
// With 1920 reported pixels drawn as 960, this gives 20 reported ones, which are 10 drawn. Where
// more are drawn than reported, it stays at 10.
float Hand::Tremor() {
    constexpr float tremor = 10; // pixels, both reported and drawn ones
    return tremor * std::max(Application::ScreenSize().y / Graphics::ScreenPixels().y, 1.0f);
}
// On a screen 1080 wide with a tremor of 10, up to 42.4 pixels count as a slip.
bool Hand::IsSlip(float way) {
    constexpr float slip = 0.03f; // of the window's width
    return way <= Application::ScreenSize().x * slip + Tremor();
}
bool Hand::IsPress() const { return IsSlip(reach); }
// Since reach never shrinks, a finger that has once gone too far doesn't become resting by coming
// back.
bool Hand::IsResting() const {
    constexpr float longestPress = 1.2f; // seconds
    return IsPress() && Time::UnscaledNow() - pressTime > longestPress;
}
// After a reach of 200 pixels, a finger now 150 from its start still strokes, but at 130, below
// 140, it has turned back.
Vector2 Hand::Stroke() const {
    constexpr float end = 0.7f; // of the farthest it has been; a stroke may swing back a little
    float way = glm::distance(position, start);
    return IsSlip(way) || way < reach * end ? Vector2(0) : position - start;
}

}
