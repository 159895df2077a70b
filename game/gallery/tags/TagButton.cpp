#include "game/gallery/tags/TagButton.h"

#include "engine/animation/Tween.h"

namespace Game {

DESCRIBED(TagButton)

void TagButton::Initilaize(const GalleryTagDescription& description) {
    cachedDescription = &description;
    Owner().SetName(description.localizedTagName);
    SetTagText(description.localizedTagName);
    layoutElement->SetPreferredSize(0, textLabel->PreferredSize(0) + 2 * margin);
    SetChosen(false);
    SetNotificationShown(false);
}

void TagButton::SetChosen(bool value, float duration) {
    if (notification) notification->SwitchTheme(value);
    Engine::Tween::KillTarget(textLabel.Get());
    Engine::Color from = textLabel->GetColor(), to = value ? chosenColor : defaultColor;
    if (duration <= 0) return textLabel->SetColor(to);
    Engine::Tween::Progress([=, label = textLabel](float t) { label->SetColor(Engine::Lerp(from, to, t)); }, duration)
        .SetTarget(textLabel);
}

}
