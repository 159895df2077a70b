#pragma once

#include "framework/general/device/ISystemPopupService.h"
#include "framework/general/start/InitializationQueue.h"

namespace Modules::General {

// The phone's own popups as a service.
class SystemPopupService : public ISystemPopupService, public IInitializableService {
public:
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;

    void ShowPopupWithoutButtons(const std::string& title, const std::string& message) override;
    void HidePopupWithoutButtons() override;
    void ShowPopUp(const std::string& title, const std::string& message, const std::string& buttonTitle,
        std::function<void()> onClick) override;
    void ShowPopUpWithTwoButtons(const std::string& title, const std::string& message,
        const std::string& firstButtonTitle, const std::string& secondButtonTitle, std::function<void()> onFirstClick,
        std::function<void()> onSecondClick, bool isVerticalLayout) override;

private:
    DESCRIBE(SystemPopupService, (ISystemPopupService, IInitializableService))
    static void DescribeAttributes(Engine::Type& type);
};

}
