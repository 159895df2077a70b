#pragma once

#include "engine/ui/RectTransform.h"

namespace Game {

// A bar that fills its track from the left.
class ProgressBar : public Engine::Component {
public:
    static constexpr float MIN_VALUE = 0.11f;
    float CurrentProgress = 0;

    // How full the bar is, from 0 to 1. Below MIN_VALUE it looks empty.
    void FillAmount(float value);

private:
    Engine::Ref<Engine::RectTransform> fillImage;
    DESCRIBE(ProgressBar, Engine::Component, fillImage, CurrentProgress)
};

// A badge for light and dark grounds.
class NotificationSpriteSwitcher : public Engine::Component {
public:
    void SwitchTheme(bool isLight);

private:
    Engine::Ref<Engine::Transform> lightSprite, darkSprite;
    DESCRIBE(NotificationSpriteSwitcher, Engine::Component, lightSprite, darkSprite)
};

// A component that is often asked for its rectangle, which is null while its object has a plain place.
class BehaviourWrapper : public Engine::Component {
public:
    Engine::RectTransform* rectTransform() const { return dynamic_cast<Engine::RectTransform*>(&GetTransform()); }
    bool HasRectTransform() const { return rectTransform(); }

private:
    DESCRIBE(BehaviourWrapper, Engine::Component)
};

}
