/*
 * Tells callers and listeners of a screen's showing and hiding without waiting for the animation.
 */
#include "ui/screens/GuiScreen.h"

namespace Game {

DESCRIBED(GuiScreen)

void GuiScreen::Show(Callback callback) {
    EngineUiControl::Show({});
    if (callback) callback(*this);
    OnShow(screenType);
}

void GuiScreen::Hide(Callback callback, Pace pace) {
    // Copied first, since the callback may destroy this screen.
    GuiScreenType type = screenType;
    EngineUiControl::Hide({}, pace);
    if (callback) callback(*this);
    OnHide(type);
}

}
