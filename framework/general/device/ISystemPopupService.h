#pragma once

#include <functional>
#include <string>

#include "engine/core/Object.h"

namespace Modules::General {

// Popups of the phone itself, which work before the game can show anything.
class ISystemPopupService : public Engine::Interface {
public:
    virtual void ShowPopupWithoutButtons(const std::string& title, const std::string& message) = 0;
    virtual void HidePopupWithoutButtons() = 0;
    virtual void ShowPopUp(const std::string& title, const std::string& message, const std::string& buttonTitle,
        std::function<void()> onClick) = 0;
    virtual void ShowPopUpWithTwoButtons(const std::string& title, const std::string& message,
        const std::string& firstButtonTitle, const std::string& secondButtonTitle, std::function<void()> onFirstClick,
        std::function<void()> onSecondClick, bool isVerticalLayout) = 0;
};

}
