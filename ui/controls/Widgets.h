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

// Scales its own object as a rectangle grows from a reference size.
class RectObjectScaler : public Engine::Component {
protected:
    void OnRectChanged() override;

private:
    Engine::Ref<Engine::RectTransform> rect;
    Engine::Vector2 referenceSize{1};
    DESCRIBE(RectObjectScaler, Engine::Component, rect, referenceSize)
};

}
