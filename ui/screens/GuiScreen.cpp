#include "ui/screens/GuiScreen.h"

namespace Game {

DESCRIBED(GuiScreen)

void GuiScreen::Show(Callback callback, bool isImmediately) {
    EngineUiControl::Show({}, isImmediately);
    if (callback) callback(*this);
    OnShow(screenType);
}

void GuiScreen::Hide(Callback callback, bool isImmediately) {
    GuiScreenType type = screenType;
    EngineUiControl::Hide({}, isImmediately);
    if (callback) callback(*this);
    OnHide(type);
}

}
