#pragma once

#include "framework/general/device/ISystemPopupService.h"
#include "framework/general/start/InitializationQueue.h"
#include "platform/device/ZkSystemPopupManager.h"

namespace Modules::General {

// The phone's own popups as a service.
class SystemPopupService : public ISystemPopupService, public IInitializableService {
public:
    void InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) override {
        ZkSystemPopupManager::Initialize();
        if (onComplete) onComplete();
    }
    void ShowPopupWithoutButtons(const std::string& title, const std::string& message) override {
        ZkSystemPopupManager::ShowPopupWithoutButtons(title, message);
    }
    void HidePopupWithoutButtons() override { ZkSystemPopupManager::HidePopupWithoutButtons(); }
    void ShowPopUp(const std::string& title, const std::string& message, const std::string& buttonTitle,
        std::function<void()> onClick) override {
        ZkSystemPopupManager::ShowPopUp(title, message, buttonTitle, std::move(onClick));
    }
    void ShowPopUpWithTwoButtons(const std::string& title, const std::string& message,
        const std::string& firstButtonTitle, const std::string& secondButtonTitle, std::function<void()> onFirstClick,
        std::function<void()> onSecondClick, bool isVerticalLayout) override {
        ZkSystemPopupManager::ShowPopUpWithTwoButtons(title, message, firstButtonTitle, secondButtonTitle,
            std::move(onFirstClick), std::move(onSecondClick), isVerticalLayout, true);
    }
    DESCRIBE(SystemPopupService, (ISystemPopupService, IInitializableService))
    static void DescribeAttributes(Engine::Type& type) { TakePlace<ISystemPopupService>(type, -300); }
};

}
