#include "ui/controls/Widgets.h"

#include "engine/scene/SceneObject.h"

namespace Game {

DESCRIBED(ProgressBar)
DESCRIBED(NotificationSpriteSwitcher)
DESCRIBED(BehaviourWrapper)

void ProgressBar::FillAmount(float value) {
    bool isSeen = value >= MIN_VALUE;
    fillImage->Owner().SetActive(isSeen);
    value = isSeen ? std::min(value, 1.0f) : 0;
    if (isSeen) {
        fillImage->SetSize({value * WIDTH, HEIGHT});
        auto& rect = Engine::RectOf(*mask);
        rect.SetAnchoredPosition({value * WIDTH, rect.AnchoredPosition().y});
    }
    CurrentProgress = value;
}

void NotificationSpriteSwitcher::SwitchTheme(bool isLight) {
    lightSprite->Owner().SetActive(isLight);
    darkSprite->Owner().SetActive(!isLight);
}

}
