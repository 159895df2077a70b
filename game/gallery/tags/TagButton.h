#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "game/pictures/ArtworkCollection.h"
#include "ui/controls/Widgets.h"

namespace Game {

// A collection's name above the grid; pressed, it shows the collection.
class TagButton : public Engine::Component {
public:
    Engine::EventOf<TagButton, TagButton&> OnPressed;

    // The entry stays where it is: in the gallery's settings.
    void Initilaize(const GalleryTagDescription& description);
    const GalleryTagDescription* Description() const { return cachedDescription; }
    Engine::Ref<Game::GalleryMatcher> GalleryMatcher() const {
        return cachedDescription ? cachedDescription->galleryMatcher : Engine::Ref<Game::GalleryMatcher>();
    }
    const std::string& TagText() const { return textLabel->GetText(); }
    void SetTagText(const std::string& value) { textLabel->SetText(value); }
    float PreferredWidth() const { return layoutElement->PreferredSize(0); }
    Engine::RectTransform& Rect() const { return Engine::RectOf(*this); }

    // The colours of the word: on the dark mark when the tag is chosen, or on the page.
    void SetChosen(bool value, float duration = 0);
    void SetNotificationShown(bool value) {
        if (notification) notification->Owner().SetActive(value);
    }

protected:
    void OnEnable() override { Listen(pressButton->OnClick, &TagButton::PressButtonHandle); }

private:
    void PressButtonHandle() { OnPressed(*this); }

    Engine::Ref<Engine::Button> pressButton;
    Engine::Ref<Engine::TextGraphic> textLabel;
    Engine::Ref<Engine::LayoutElement> layoutElement;
    Engine::Ref<NotificationSpriteSwitcher> notification;
    Engine::Color defaultColor, chosenColor = Engine::Color::White;
    float margin = 32; // beside the word
    const GalleryTagDescription* cachedDescription = nullptr;
    DESCRIBE(TagButton, Engine::Component, pressButton, textLabel, layoutElement, notification, defaultColor,
        chosenColor, margin)
};

}
