// The popups in which the privacy manager asks the player, and the count of what he pressed.
#include <algorithm>

#include "engine/device/Analytics.h"
#include "engine/device/Application.h"
#include "framework/general/scheduling/Scheduler.h"
#include "framework/general/storage/CustomPreferences.h"
#include "platform/device/ZkActivity.h"
#include "services/analytics/privacy/AtTrackingManager.h"
#include "services/analytics/privacy/UserConsent.h"
#include "services/analytics/privacy/ZkPrivacyManager.h"
#include "services/analytics/privacy/ZkPrivacySettings.h"

namespace Modules::Privacy {

namespace CustomPreferences = General::CustomPreferences;
using General::Scheduler;
using General::ZkActivity;
using General::Abstraction::PopupContentTexts;
using General::Abstraction::SystemPopupType;

// Each is also the name of the event that reports it.
static constexpr const char *FirstShown = "terms_of_use_popup_show", *FirstAccepted = "terms_of_use_popup_accept",
                            *TermsOpened = "terms_of_use_popup_details", *SecondShown = "consent_popup_show",
                            *SecondAccepted = "consent_popup_accept", *SecondDenied = "consent_popup_deny";

static constexpr float ShortestDelay = 0.1f, TimeToLeave = 3;

// Nobody presses a button more often; a larger number is damage.
static int CountOf(const char* counter) { return std::min(CustomPreferences::GetInt(counter), 100); }
static void Count(const char* counter) { CustomPreferences::SetInt(counter, CountOf(counter) + 1); }

void ZkPrivacyManager::SendCounters() {
    for (const char* counter : {FirstShown, FirstAccepted, TermsOpened, SecondShown, SecondAccepted, SecondDenied}) {
        for (int i = CountOf(counter); i > 0; i--) Engine::Analytics::SendEvent(counter);
        CustomPreferences::SetInt(counter, 0);
    }
}

// Without a first action its button is missing.
static void ShowPopup(const PopupContentTexts& texts, std::function<void()> onFirst, std::function<void()> onSecond) {
    using Index = General::ZkAndroidButtonOnPopup::ButtonIndex;
    std::vector<General::ZkAndroidButtonOnPopup> buttons{
        {texts.SecondButtonText, std::move(onSecond), Index::Positive}};
    if (onFirst) buttons.push_back({texts.FirstButtonText, std::move(onFirst), Index::Neutral});
    ZkActivity::ShowPopup(texts.Header, texts.Message, false, buttons, true);
}

void ZkPrivacyManager::ShowFirstPopup() {
    if (!abTestPopupData.IsShowGdprPopup()) return ShowSecondPopup();
    Halvex::EventDispatcher::Dispatch(General::Abstraction::PrivacyFirstGdprPopupReadyToShow());
    OnFirstGDPRPopupReadyToShow();
    float delay = std::max(ZkPrivacySettings::Instance()->AdditionalDelayBeforeFirstGDPRPopup(), ShortestDelay);
    Scheduler::Instance()->CallMethodWithDelay(this, Engine::Bind(this, &ZkPrivacyManager::ShowFirstPopupNow), delay);
}

void ZkPrivacyManager::ShowFirstPopupNow() {
    Count(FirstShown);
    bool hasTerms = !ZkPrivacySettings::TermsOfUseUri().empty();
    ShowPopup(*popupContentTexts->OfType(SystemPopupType::First),
        hasTerms ? OnMain(&ZkPrivacyManager::ShowTerms) : nullptr, OnMain(&ZkPrivacyManager::AcceptTerms));
}

void ZkPrivacyManager::ShowTerms() {
    Count(TermsOpened);
    isNeedShowFirstSystemPopupOnGameFocus = true;
    // The popup is back when the player is. When no page has taken him away, nothing else would bring it back.
    bool isOpened = Engine::Application::OpenAddress(ZkPrivacySettings::TermsOfUseUri());
    Scheduler::Instance()->CallMethodWithDelay(
        this, Engine::Bind(this, &ZkPrivacyManager::ShowFirstPopupAgain), isOpened ? TimeToLeave : 0, true);
}

void ZkPrivacyManager::ShowFirstPopupAgain() {
    if (!hasFocus || !std::exchange(isNeedShowFirstSystemPopupOnGameFocus, false)) return;
    ShowFirstPopup();
    client->FetchDeviceId();
    client->FetchAdvertisingId([client = client] { client->CheckUserState([] {}, UserStorageClient::Wait::Limited); });
}

void ZkPrivacyManager::AcceptTerms() {
    Count(FirstAccepted);
    ShowSecondPopup();
}

void ZkPrivacyManager::ShowSecondPopup() {
    if (!abTestPopupData.IsShowGdprPopup()) {
        CustomPreferences::SetBool(PrivacyKeys::WasPopupsShown, true);
        bool isGiven = AtTrackingManager::Instance()->AuthorizationStatus() == UserAuthorizationStatus::Authorized;
        CustomPreferences::SetBool(PrivacyKeys::IsConsentGiven, isGiven);
        if (isGiven) client->SendAgreement();
        return ApplyConsent(isGiven);
    }
    Count(SecondShown);
    ShowPopup(*popupContentTexts->OfType(SystemPopupType::Second), OnMain(&ZkPrivacyManager::DenyConsent),
        OnMain(&ZkPrivacyManager::AcceptConsent));
}

void ZkPrivacyManager::DenyConsent() {
    Count(SecondDenied);
    Answer(false);
}

void ZkPrivacyManager::AcceptConsent() {
    Count(SecondAccepted);
    Answer(true);
}

void ZkPrivacyManager::Answer(bool isGiven) {
    CustomPreferences::SetBool(PrivacyKeys::WasPopupsShown, true);
    CustomPreferences::SetBool(PrivacyKeys::IsConsentGiven, isGiven);
    client->SendAgreement();
    ApplyConsent(isGiven);
}

void ZkPrivacyManager::ShowDataRemovalPopup(bool isConfirmed) {
    Engine::Analytics::SendEvent("deleted_data_popup_show");
    ZkActivity::ShowPopup("Data removal",
        isConfirmed
            ? "Your data has been deleted. Please close the game and open it again to start from the very beginning."
            : "Your data is being deleted. Please close the game and open it again.",
        false, {}, true);
}

}
