#include "platform/device/SystemPopupService.h"

#include "platform/device/ZkSystemPopupManager.h"

namespace Modules::General {

DESCRIBED(SystemPopupService)

void SystemPopupService::DescribeAttributes(Engine::Type& type) {
    type.AddAttribute(InitQueueServiceAttribute(-300, &Engine::TypeOf<ISystemPopupService>));
}

void SystemPopupService::InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) {
    ZkSystemPopupManager::Initialize();
    if (onComplete) onComplete();
}

void SystemPopupService::ShowPopupWithoutButtons(const std::string& title, const std::string& message) {
    ZkSystemPopupManager::ShowPopupWithoutButtons(title, message);
}

void SystemPopupService::HidePopupWithoutButtons() { ZkSystemPopupManager::HidePopupWithoutButtons(); }

void SystemPopupService::ShowPopUp(const std::string& title, const std::string& message, const std::string& buttonTitle,
    std::function<void()> onClick) {
    ZkSystemPopupManager::ShowPopUp(title, message, buttonTitle, std::move(onClick));
}

void SystemPopupService::ShowPopUpWithTwoButtons(const std::string& title, const std::string& message,
    const std::string& firstButtonTitle, const std::string& secondButtonTitle, std::function<void()> onFirstClick,
    std::function<void()> onSecondClick, bool isVerticalLayout) {
    ZkSystemPopupManager::ShowPopUpWithTwoButtons(title, message, firstButtonTitle, secondButtonTitle,
        std::move(onFirstClick), std::move(onSecondClick), isVerticalLayout, true);
}

}
