#include "ui/controls/Widgets.h"

#include "engine/scene/SceneObject.h"

namespace Game {

DESCRIBED(ProgressBar)
DESCRIBED(NotificationSpriteSwitcher)
DESCRIBED(RectObjectScaler)

void ProgressBar::FillAmount(float value) {
    CurrentProgress = value < MIN_VALUE ? 0 : std::min(value, 1.0f);
    fillImage->Owner().SetActive(CurrentProgress > 0);
    fillImage->SetAnchorMax({CurrentProgress, fillImage->AnchorMax().y});
}

void NotificationSpriteSwitcher::SwitchTheme(bool isLight) {
    lightSprite->Owner().SetActive(isLight);
    darkSprite->Owner().SetActive(!isLight);
}

void RectObjectScaler::OnRectChanged() {
    if (rect) GetTransform().SetLocalScale({rect->Size() / referenceSize, 0});
}

}
