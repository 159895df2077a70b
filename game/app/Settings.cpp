#include "game/app/Settings.h"

#include "engine/device/Application.h"
#include "engine/scene/SceneObject.h"
#include "framework/general/abstraction/Privacy.h"
#include "framework/general/start/Services.h"
#include "game/app/ApplicationManager.h"
#include "game/common/GameNames.h"
#include "game/player/RateUs.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/sound/SoundManager.h"
#include "ui/screens/ApplicationEvents.h"
#include "ui/screens/GuiPopupManager.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Modules::General::SoundManager;

DESCRIBED(Settings)

static void SendSwitchEvent(const char* name, bool wasOn) {
    AnalyticsStats().Track("settings_switch", {{"settings", name}, {"settings_type", wasOn ? "off" : "on"}},
        AnalyticsStatistics::Minutes::Whole);
}
static void PlaySwitchTaptic(bool wasOn) {
    TapticManager::Instance()->PlayTaptic(wasOn ? TapticEventType::SettingsDisable : TapticEventType::SettingsEnable);
}

std::vector<Settings::Binding> Settings::Bindings() const {
    return {{soundButton, &Settings::SoundButton_OnClick}, {musicButton, &Settings::MusicButton_OnClick},
        {tapticButton, &Settings::TapticButton_OnClick}, {ecoButton, &Settings::Eco_Button},
        {rateButton, &Settings::RateUs_OnClick}, {termsAndPrivacyButton, &Settings::TermsAndPrivacyButton_OnClick},
        {closeButton, &Settings::Close}};
}

void Settings::OnEnable() {
    Listen(ApplicationEvents::OnEscapeButtonClicked, &Settings::Close);
    for (auto [button, handler] : Bindings()) Listen(button->OnClick, handler);
}

void Settings::OnStart() {
    soundButton->SetOn(SoundManager::Instance()->IsSoundsEnabled());
    musicButton->SetOn(SoundManager::Instance()->IsMusicEnabled());
    tapticButton->SetOn(CommonStats().IsTapticEnabled);
    ecoButton->SetOn(CommonStats().IsEcoMode());
    auto privacy = Modules::General::Services::PrivacyManager();
    termsAndPrivacyButton->Owner().SetActive(privacy && privacy->IsPrivacyButtonAvailable());
    rateButton->Owner().SetActive(RateUs::CanRate());
    rateButton->SetOn(true);
    rateButton->SetInteractionActive(true);
    RecalculateGdprButtonLayout();
}

void Settings::RecalculateGdprButtonLayout() {
    float spacing = middleButtonsLayoutGroup->Spacing(), height = -spacing;
    for (Engine::SceneObject* row : middleButtonsRect->Owner().Children())
        if (row->IsActive()) height += Engine::RectOf(*row).Size().y + spacing;
    middleButtonsRect->SetSize(1, height);
}

void Settings::SoundButton_OnClick() {
    bool wasOn = SoundManager::Instance()->IsSoundsEnabled();
    SendSwitchEvent("sounds", wasOn);
    SoundManager::Instance()->SetIsSoundsEnabled(!wasOn);
    PlaySwitchTaptic(wasOn);
}

void Settings::MusicButton_OnClick() {
    bool wasOn = SoundManager::Instance()->IsMusicEnabled();
    SendSwitchEvent("music", wasOn);
    SoundManager::Instance()->SetIsMusicEnabled(!wasOn);
    if (!wasOn) SoundManager::Instance()->PlayMusic(AudioKeys::Music::BACKGROUND_SOUND, true);
    PlaySwitchTaptic(wasOn);
}

void Settings::TapticButton_OnClick() {
    bool wasOn = CommonStats().IsTapticEnabled;
    SendSwitchEvent("taptic", wasOn);
    CommonStats().IsTapticEnabled = !wasOn;
    if (!wasOn) TapticManager::Instance()->PlayTaptic(TapticEventType::EnableTaptic);
}

void Settings::Eco_Button() {
    bool wasOn = CommonStats().IsEcoMode();
    SendSwitchEvent("eco", wasOn);
    PlaySwitchTaptic(wasOn);
    CommonStats().SetEcoMode(!wasOn);
}

bool Settings::CheckNetworkReachability() const {
    if (ApplicationManager::IsInternetAvailable()) return true;
    GuiPopupManager::Instance()->ShowNow(GuiPopupType::NoInternet);
    return false;
}

void Settings::RateUs_OnClick() {
    if (CheckNetworkReachability()) RateUs::Rate();
}

void Settings::TermsAndPrivacyButton_OnClick() {
    auto privacy = Modules::General::Services::PrivacyManager();
    if (!CheckNetworkReachability() || !privacy) return;
    privacy->GetTermsAndPolicyURI([](bool isSuccess, const std::string& address) {
        // The address comes from a server; the player's browser is opened for web pages only.
        if (isSuccess && address.starts_with("https://"))
            Engine::Application::OpenAddress(address);
        else
            GuiPopupManager::Instance()->ShowNow(GuiPopupType::GdprRequestError);
    });
}

void Settings::Close() { GuiScreenManager::Instance()->ChangeTo(GuiScreenType::Gallery); }

}
