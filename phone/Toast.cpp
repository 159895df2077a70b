#include "phone/Toast.h"

#include <algorithm>

#include "engine/device/Application.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/ui/Pointers.h"
#include "phone/Activity.h"
#include "phone/Widgets.h"

namespace Phone {

using namespace Engine;
using namespace Widgets;

DESCRIBED(Toast)

static constexpr float Away = 122; // from the middle of what was pressed, so that the whole button stays in sight

// The middle of a button's height, wherever it was hit.
static float RowOf(Vector2 place) {
    auto button = Pointers::ObjectAt(place);
    bool isButton = button && Camera::Main() && RectOf(*button).Size().y < 2 * Away;
    return isButton ? Camera::Main()->WorldToScreen(button->GetTransform().Position()).y : place.y;
}

void Toast::OnEnable() {
    Listen(Activity::OnToast, &Toast::Show);
    Listen(Input::OnChanged, &Toast::NoteInput);
}

void Toast::NoteInput() {
    if (Input::WasPressed(Key::Back)) NotePress({});
    for (const Touch& touch : Input::Touches())
        if (touch.phase == TouchPhase::Began) NotePress(Vector2(touch.position.x, RowOf(touch.position)));
}

// A second press on the same spot is the rest of a double click.
void Toast::NotePress(Place place) {
    constexpr float sameSpot = 60;
    bool isSame = place && pressed ? glm::distance(*place, *pressed) < sameSpot : !place && !pressed;
    pressed = place;
    if (shown && !isSame) Activity::ShowToast("");
}

void Toast::Show(const std::string& text) {
    FadeOut(std::exchange(shown, {}));
    if (text.empty()) return;
    constexpr float height = 96, margin = 8, widest = 900;
    constexpr float topmost = 156; // below a page's name, above a finished picture
    shown = AddBox("Toast", &Owner(), {0, 0}, {0, height}, {0.13f, 0.13f, 0.2f, 0.94f}, height / 2);
    shown->GetComponent<Image>()->SetTakesTouches(false);
    auto label = AddText(shown, {0, 0}, {widest, height}, text, 44, Paper, FontWeight::Regular, Corner::MiddleCenter);
    float width = std::min(label->PreferredSize(0), widest) + 88;

    Vector2 middle = Application::ScreenSize() / 2.0f, place(0, middle.y - topmost);
    if (pressed) {
        place = *pressed - middle - Vector2(0, Away);
        if (place.y < margin + height / 2 - middle.y) place.y += 2 * Away;
        float reach = std::max(middle.x - margin - width / 2, 0.0f);
        place.x = std::clamp(place.x, -reach, reach);
    }
    RectOf(*shown).SetSizeDelta({width, height});
    RectOf(*shown).SetAnchoredPosition(place);
    FadeIn(shown);
}

void Toast::Update() {
    if (shown && Activity::CurrentToast().empty()) FadeOut(std::exchange(shown, {}));
}

}
