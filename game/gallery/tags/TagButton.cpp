#include "game/gallery/tags/TagButton.h"

namespace Game {

void TagButton::OnEnable() { pressButton->OnClick += Engine::Bind(this, &TagButton::PressButtonHandle); }
void TagButton::OnDisable() { pressButton->OnClick -= Engine::Bind(this, &TagButton::PressButtonHandle); }

void TagButton::Initilaize(const GalleryTagDescription& description) {
    cachedDescription = &description;
    Owner().SetName(description.localizedTagName);
    textLabel->SetText(description.localizedTagName);
    SetChosen(false);
    SetNotificationShown(false);
}

void TagButton::SetChosen(bool value) {
    textLabel->SetColor(value ? chosenColor : defaultColor);
    notification->SwitchTheme(value);
}

}
