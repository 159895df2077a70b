#include "phone/Widgets.h"

#include "engine/animation/Tween.h"
#include "engine/device/Application.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointers.h"

namespace Phone::Widgets {

using namespace Engine;

Ref<SceneObject> AddBox(
    const char* name, Ref<SceneObject> parent, Vector2 place, Vector2 size, Color color, float radius) {
    auto object = SceneObject::Create(name, parent);
    RectOf(*object).SetSizeDelta(size);
    RectOf(*object).SetAnchoredPosition(place);
    auto image = object->AddComponent<Image>();
    image->SetColor(color);
    image->SetRadius(radius);
    return object;
}

Ref<TextGraphic> AddText(Ref<SceneObject> parent, Vector2 place, Vector2 size, const std::string& text, int fontSize,
    Color color, FontWeight weight, Corner alignment) {
    auto object = SceneObject::Create("Text", parent);
    RectOf(*object).SetSizeDelta(size);
    RectOf(*object).SetAnchoredPosition(place);
    auto label = object->AddComponent<TextGraphic>();
    label->SetText(text);
    label->SetFontSize(fontSize);
    label->SetColor(color);
    label->SetWeight(weight);
    label->SetAlignment(alignment);
    label->SetTakesTouches(false);
    return label;
}

Ref<Button> AddButton(
    Ref<SceneObject> parent, Vector2 place, Vector2 size, const std::string& text, Color back, Color front) {
    auto box = AddBox(text.c_str(), parent, place, size, back, size.y / 2);
    AddText(box, {0, 0}, size, text, 42, front, FontWeight::Bold, Corner::MiddleCenter);
    return box->AddComponent<Button>();
}

Ref<SceneObject> AddCover(Ref<SceneObject> parent, const char* name) {
    auto cover = AddBox(name, parent, {0, 0}, Application::ScreenSize(), Dim, 0);
    RectOf(*cover).Stretch();
    cover->AddComponent<Interruption>();
    return cover;
}

static constexpr float FadeSeconds = 0.18f;

void FadeIn(Ref<SceneObject> object) {
    auto group = object->AddComponent<CanvasGroup>();
    group->SetAlpha(0);
    Tween::Fade(group, 1, FadeSeconds).SetUnscaled();
}

void FadeOut(Ref<SceneObject> object) {
    if (!object) return;
    auto group = object->GetComponent<CanvasGroup>();
    Tween::KillTarget(group.Get());
    Tween::Fade(group, 0, FadeSeconds).SetUnscaled().OnComplete([object] { Destroy(object); });
}

}
