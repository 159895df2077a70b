#pragma once

#include "engine/core/Event.h"
#include "ui/controls/EngineUiControl.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// A view that fills the screen. Show and Hide call back as soon as their animation has begun.
class GuiScreen : public EngineUiControl {
public:
    static inline Engine::EventOf<GuiScreen, GuiScreenType> OnShow, OnHide;

    GuiScreenType ScreenType() const { return screenType; }
    void Show(Callback callback = {}) override;
    void Hide(Callback callback = {}, Pace pace = Pace::Animated) override;

private:
    GuiScreenType screenType = GuiScreenType::None;
    DESCRIBE(GuiScreen, EngineUiControl, screenType)
};

}
