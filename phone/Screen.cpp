#include "phone/Screen.h"

#include "engine/animation/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Facets.h"
#include "engine/ui/Pointers.h"
#include "phone/Activity.h"
#include "phone/Advertisement.h"
#include "phone/Advertising.h"
#include "phone/Toast.h"
#include "phone/Widgets.h"

namespace Phone {

using namespace Engine;

DESCRIBED(Screen)

namespace {

using namespace Widgets;

constexpr int AboveEverything = 30000;
constexpr float CardWidth = 860, Margin = 64;
constexpr float QuietSeconds = 0.4f; // until the game is silent, or heard again

}

Ref<Screen> Screen::Create() {
    auto object = SceneObject::Create("Phone");
    object->SetSurvivesLoads(true);
    auto canvas = object->AddComponent<Canvas>();
    canvas->SetSortingOrder(AboveEverything);
    object->AddComponent<Raycaster>();
    object->AddComponent<Toast>();
    return object->AddComponent<Screen>();
}

void Screen::OnEnable() {
    Listen(Activity::OnPopupChanged, &Screen::ShowPopup);
    Listen(Advertising::OnChanged, &Screen::ShowAdvertisement);
    ShowPopup();
}

void Screen::ShowPopup() {
    FadeOut(std::exchange(popup, {}));
    auto content = Activity::CurrentPopup();
    if (!content) return;
    popup = AddCover(&Owner(), "Popup");
    if (content->isCancelable) popup->AddComponent<Button>()->OnClick += [] { Activity::DismissPopup(); };

    auto card = AddBox("Card", popup, {0, 0}, {CardWidth, 100}, Paper, 48);
    float inner = CardWidth - 2 * Margin;
    auto title = AddText(card, {0, 0}, {inner, 100}, content->title, 54, Ink, FontWeight::Bold, Corner::UpperLeft);
    auto message =
        AddText(card, {0, 0}, {inner, 100}, content->message, 42, Quiet, FontWeight::Regular, Corner::UpperLeft);
    float titleHeight = content->title.empty() ? 0 : title->PreferredSize(1) + 20,
          messageHeight = content->message.empty() ? 0 : message->PreferredSize(1);
    int buttons = 0;
    for (const auto& label : content->labels) buttons += !label.empty();
    // Two buttons stand side by side, three above one another.
    int rows = buttons == 3 ? 3 : buttons > 0;
    // A long message has smaller letters, so that its buttons stay on the screen.
    float around = 2 * Margin + titleHeight + (rows ? 48 + rows * 116 - 16 : 0),
          room = RectOf(*popup).Size().y - 2 * Margin - around;
    message->SetFitsRect(messageHeight > room);
    messageHeight = std::min(messageHeight, room);
    float height = around + messageHeight, top = height / 2 - Margin;
    RectOf(*card).SetSizeDelta({CardWidth, height});
    auto placeText = [&](Ref<TextGraphic> text, float lines) {
        RectOf(*text).SetSizeDelta({inner, lines});
        RectOf(*text).SetAnchoredPosition({0, top - lines / 2});
        top -= lines;
    };
    placeText(title, titleHeight);
    placeText(message, messageHeight);

    int index = 0;
    float width = buttons == 2 ? (inner - 24) / 2 : inner;
    for (int order : {0, 1, 2}) {
        const std::string& label = content->labels[order];
        if (label.empty()) continue;
        // The positive one stands on the right, where the thumb is.
        float x = buttons == 2 ? (index == 0 ? 1.0f : -1.0f) * (width + 24) / 2 : 0;
        float y = -height / 2 + Margin + 50 + (buttons == 3 ? (2 - index) * 116.0f : 0);
        auto button = AddButton(card, {x, y}, {width, 100}, label, order == 0 ? Accent : Color{0.89f, 0.886f, 0.945f},
            order == 0 ? Paper : Ink);
        button->OnClick += [order] { Activity::PressButton(order); };
        index++;
    }
    FadeIn(popup);
}

void Screen::ShowAdvertisement() {
    // The phone lets only what is in front be heard.
    Tween::KillTarget(this);
    Tween::To<float>(
        &AudioSource::Loudness, &AudioSource::SetLoudness, Advertising::Shown() ? 0.0f : 1.0f, QuietSeconds)
        .SetUnscaled()
        .SetTarget(this);
    if (!Advertising::Shown()) FadeOut(std::exchange(advertisement, {}));
    if (!Advertising::IsBannerShown()) {
        Destroy(banner);
        banner = {};
    }
    if (Advertising::Shown() && !advertisement) {
        advertisement = AddCover(&Owner(), "Advertisement");
        advertisement->AddComponent<Advertisement>();
    }
    if (Advertising::IsBannerShown() && !banner) {
        banner = AddBox("Banner", &Owner(), {0, 0}, {0, 150}, {0.05f, 0.04f, 0.16f}, 0);
        RectTransform& rect = RectOf(*banner);
        rect.SetAnchors({0, 0}, {1, 0});
        rect.SetPivot({0.5f, 0});
        auto art = SceneObject::Create("Facets", banner);
        RectOf(*art).Stretch();
        auto facets = art->AddComponent<Facets>();
        facets->SetFacetSize({72, 75});
        facets->SetStill(true);
        facets->SetTakesTouches(false);
        AddBox("Label", banner, {0, 0}, {330, 64}, {0.05f, 0.04f, 0.16f, 0.72f}, 32);
        AddText(banner, {0, 0}, {900, 80}, "Advertisement", 34, Paper, FontWeight::Bold, Corner::MiddleCenter);
    }
}

void Screen::Update() {
    // What the phone shows in front of the game gets the Back key.
    if ((popup || advertisement) && Input::WasPressed(Key::Back)) {
        popup ? Activity::DismissPopup() : advertisement->GetComponent<Advertisement>()->GoBack();
        Input::Reset();
    }
}

}
