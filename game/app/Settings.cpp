#include "game/app/Settings.h"

#include "engine/device/Application.h"
#include "framework/general/abstraction/Privacy.h"
#include "framework/general/scheduling/Scheduler.h"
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

static constexpr float LongestWaitForTerms = 5;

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
    bool hasTerms = privacy && privacy->IsPrivacyButtonAvailable(), canRate = RateUs::CanRate();
    termsAndPrivacyButton->Owner().SetActive(hasTerms);
    rateButton->Owner().SetActive(canRate);
    links->SetActive(hasTerms || canRate);
    rateButton->SetOn(true);
    rateButton->SetInteractionActive(true);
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
    // A server may have to be asked. Meanwhile the player sees that it is, and may go back instead.
    auto isAnswered = std::make_shared<bool>(false);
    auto waiting = std::make_shared<Engine::Ref<GuiPopup>>();
    auto answer = [=](bool isSuccess, const std::string& address) {
        if (std::exchange(*isAnswered, true) || (!*waiting && !waiting->IsEmpty())) return;
        // The address comes from outside; the player's browser is opened for web pages only.
        if (!isSuccess || !address.starts_with("https://"))
            return void(GuiPopupManager::Instance()->ShowNow(GuiPopupType::GdprRequestError));
        if (*waiting) GuiPopupManager::Instance()->Hide();
        Engine::Application::OpenAddress(address);
    };
    privacy->GetTermsAndPolicyURI(answer);
    if (*isAnswered) return;
    *waiting = GuiPopupManager::Instance()->ShowNow(GuiPopupType::Loading);
    Modules::General::Scheduler::Instance()->CallMethodWithDelay(
        this, [=] { answer(false, {}); }, LongestWaitForTerms, true);
}

void Settings::Close() { GuiScreenManager::Instance()->ChangeTo(GuiScreenType::Gallery); }

}
