/*
 * Draws labels and buttons anew from the calls of each frame, on top of a pool of ordinary
 * interface objects. BeginFrame hides the pool once per frame, and Next hands its objects out
 * again in the order of the calls, adding one when they run out. One shared state holds the pool,
 * the press and the scroll offset, so controls that scroll must be asked for between BeginScroll
 * and EndScroll.
 */
#include "engine/ui/DebugGui.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointers.h"
#include "engine/ui/Text.h"

namespace Engine::DebugGui {

namespace {

constexpr int AboveTheGame = 29000;
constexpr float PlateMargin = 8;

struct State {
    Ref<SceneObject> root;
    int frame = -1;
    std::size_t used = 0;
    std::optional<Rect> scrollArea;
    float scrolled = 0;
    bool isUsed = false;
    std::vector<Rect> buttons, buttonsBefore; // of this frame and of the last one
    std::optional<Rect> pressed;              // on which the finger went down
};
State state;

// The finger's place from the upper left corner.
std::optional<Vector2> FingerAt(TouchPhase phase) {
    for (const Touch& touch : Input::HiddenTouches())
        if (touch.phase == phase)
            return Vector2(touch.position.x, Application::ScreenSize().y - touch.position.y + state.scrolled);
    return {};
}

// Once in a frame; what nobody asks for any more goes.
void BeginFrame() {
    if (std::exchange(state.frame, Time::Frame()) == Time::Frame()) return;
    state.buttonsBefore = std::exchange(state.buttons, {});
    // A new press forgets the old one; a button asked for later in this frame may claim it.
    if (FingerAt(TouchPhase::Began)) state.pressed.reset();
    state.used = 0;
    state.isUsed = false;
    for (SceneObject* child : state.root->Children()) child->SetActive(false);
}

// Sits on the root so that BeginFrame runs even when no control is asked for; otherwise the last
// ones would stay visible.
struct DebugControls : Component {
    void OnDebugGui() override { BeginFrame(); }
    DESCRIBE(DebugControls, Component)
};
DESCRIBED(DebugControls)

// One object for each control, taken again in every frame.
SceneObject& Next(Rect area) {
    if (!state.root) {
        state.root = SceneObject::Create("Debug controls");
        state.root->SetSurvivesLoads(true);
        state.root->AddComponent<Canvas>()->SetSortingOrder(AboveTheGame);
        state.root->AddComponent<Raycaster>(); // the game below doesn't feel what is meant for them
        state.root->AddComponent<DebugControls>();
    }
    BeginFrame();
    if (state.used == state.root->Children().size()) {
        auto made = SceneObject::Create("Control", state.root);
        RectOf(*made).SetPivot({0, 1});
        RectOf(*made).SetAnchors({0, 1}, {0, 1});
        auto plate = made->AddComponent<Image>();
        plate->SetColor({0, 0, 0, 0.7f});
        plate->SetRadius(PlateMargin);
        auto words = SceneObject::Create("Words", made);
        RectOf(*words).SetAnchors({0, 0}, {1, 1});
        RectOf(*words).SetSizeDelta(Vector2(-2 * PlateMargin));
        auto text = words->AddComponent<TextGraphic>();
        text->SetTakesTouches(false);
        text->SetFitsRect(true);
    }
    SceneObject& control = *state.root->Children()[state.used++];
    control.SetActive(true);
    // Anchored at the upper left with y pointing up, hence the minus: y 300 with 50 scrolled gives
    // -250, which is 250 below the top.
    RectOf(control).SetAnchoredPosition({area.x, -area.y + state.scrolled});
    RectOf(control).SetSizeDelta({area.width, area.height});
    return control;
}

bool IsInside(std::optional<Vector2> finger, Rect area) {
    // The finger's place includes the scroll offset but the scroll area doesn't move, so the
    // offset is taken off before comparing.
    return finger && area.Contains(*finger) &&
        (!state.scrollArea || state.scrollArea->Contains(*finger - Vector2(0, state.scrolled)));
}

}

void Label(Rect area, const std::string& text, Style style) {
    auto label = Next(area).Children().front()->GetComponent<TextGraphic>();
    label->SetText(text);
    label->SetFontSize(style.fontSize);
    label->SetColor(style.color);
    label->SetAlignment(Corner::UpperLeft);
}

bool Button(Rect area, const std::string& text, Style style) {
    Label(area, text, style);
    for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Moved, TouchPhase::Stationary})
        state.isUsed |= IsInside(FingerAt(phase), area);
    state.buttons.push_back(area);
    // The press that makes a control appear isn't meant for it.
    const auto& before = state.buttonsBefore;
    // Buttons are recognised by their exact area, so one that moves or changes size between two
    // frames misses a press.
    if (IsInside(FingerAt(TouchPhase::Began), area) && std::find(before.begin(), before.end(), area) != before.end())
        state.pressed = area;
    return state.pressed == area && IsInside(FingerAt(TouchPhase::Ended), area);
}

bool Column::Button(const std::string& text) {
    Vector2 screen = Application::ScreenSize();
    Rect area{screen.x * 0.1f, screen.y * top, screen.x * 0.8f, screen.y * height};
    top += step;
    return DebugGui::Button(area, text, {.fontSize = static_cast<int>(screen.y * 0.035f)});
}

void BeginScroll(Rect area, float height, float& position) {
    state.scrollArea = area;
    // The touches below are placed without an offset, so IsInside must not take one off.
    state.scrolled = 0;
    for (const Touch& touch : Input::HiddenTouches())
        if (IsInside(Vector2(touch.position.x, Application::ScreenSize().y - touch.position.y), area))
            position += touch.movement.y;
    // Content 1500 high in an area of 1000 scrolls from 0 to 500; content that fits stays at 0.
    position = std::clamp(position, 0.0f, std::max(height - area.height, 0.0f));
    state.scrolled = position;
}

void EndScroll() {
    state.scrollArea.reset();
    state.scrolled = 0;
}
// The last frame still counts, so that the answer holds before this frame's controls have been
// asked for.
bool IsUsed() { return state.frame >= Time::Frame() - 1 && state.isUsed; }

}
