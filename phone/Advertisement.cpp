#include "phone/Advertisement.h"

#include "engine/core/Time.h"
#include "engine/ui/Facets.h"
#include "phone/Advertising.h"
#include "phone/Widgets.h"

namespace Phone {

using namespace Engine;
using namespace Widgets;

DESCRIBED(Advertisement)

void Advertisement::OnAwake() {
    isVideo = Advertising::Shown() == Advertising::RewardedVideo;
    length = isVideo ? VideoSeconds : InterstitialSeconds;
    Ref<SceneObject> owner = &Owner();
    owner->GetComponent<Image>()->SetColor({0.05f, 0.04f, 0.16f});
    auto art = SceneObject::Create("Facets", owner);
    RectOf(*art).Stretch();
    art->AddComponent<Facets>()->SetTakesTouches(false);

    auto card = AddBox("Card", owner, {0, 0}, {920, 400}, Paper, 56);
    RectOf(*card).SetAnchors({0.5f, 0}, {0.5f, 0});
    RectOf(*card).SetAnchoredPosition({0, 330});
    AddText(card, {0, 110}, {800, 50}, "ADVERTISEMENT", 30, Quiet, FontWeight::Bold, Corner::MiddleLeft);
    AddText(card, {0, 40}, {800, 90}, isVideo ? "Watch to the end for your reward" : "A short break", 50, Ink,
        FontWeight::Bold, Corner::MiddleLeft);
    AddText(card, {0, -40}, {800, 60}, "This is only a sample.", 36, Quiet, FontWeight::Regular, Corner::MiddleLeft);
    AddBox("Track", card, {0, -120}, {800, 12}, {0.9f, 0.9f, 0.95f}, 6);
    progress = AddBox("Progress", card, {-400, -120}, {12, 12}, Accent, 6)->GetComponent<Image>();
    RectOf(*progress).SetPivot({0, 0.5f});

    close = AddButton(owner, {0, 0}, {250, 92}, "", {0.05f, 0.04f, 0.16f, 0.72f}, Paper);
    close->Owner().SetName("Close");
    RectTransform& place = RectOf(*close);
    place.SetAnchors({1, 1}, {1, 1});
    place.SetAnchoredPosition({-185, -320}); // where no button of the game lies
    closeText = close->Owner().GetComponentsBelow<TextGraphic>()[0];
    close->OnClick += [this] { Advertising::Close(!isVideo || age >= length); };
    Update();
    FadeIn(owner);
}

void Advertisement::GoBack() {
    if (age >= length) Advertising::Close(true);
}

void Advertisement::Update() {
    age += Time::UnscaledDelta();
    float part = Clamp01(age / length);
    bool isOver = age >= length;
    RectOf(*progress).SetSizeDelta({12 + 788 * part, 12});
    int left = static_cast<int>(std::ceil(length - age));
    closeText->SetText(isOver ? "Close" : (isVideo ? "Skip  " : "") + std::to_string(left));
    close->SetInteractable(isVideo || isOver);
}

}
