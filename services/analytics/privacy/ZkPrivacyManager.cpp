#include "services/analytics/privacy/ZkPrivacyManager.h"

#include <algorithm>
#include <array>

#include "engine/core/Log.h"
#include "engine/device/Analytics.h"
#include "framework/general/device/IAdvertisingIdentifier.h"
#include "framework/general/settings/Deployment.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/CustomPreferences.h"
#include "services/analytics/privacy/AtTrackingManager.h"
#include "services/analytics/privacy/ZkEeaLocationManager.h"
#include "services/analytics/privacy/ZkPrivacySettings.h"

namespace Modules::Privacy {

namespace CustomPreferences = General::CustomPreferences;
using Engine::Bind;
using Networking::ReachabilityHandler;

DESCRIBED(ZkPrivacyManager)

void ZkPrivacyManager::DescribeAttributes(Engine::Type& type) {
    General::TakePlace<IPrivacyManager>(type, -100, {&Engine::TypeOf<General::IAdvertisingIdentifier>()});
    type.AddAttribute(General::ExistingInstance{[]() -> Engine::Component* { return InstanceIfExist().Get(); }});
}

bool ZkPrivacyManager::IsPrivacyButtonAvailable() const {
    return CustomPreferences::GetBool(PrivacyKeys::WasPopupsShown) && !ZkPrivacySettings::TermsOfUseUri().empty();
}
bool ZkPrivacyManager::WasPersonalDataDeleted() const {
    return CustomPreferences::GetBool(PrivacyKeys::WasPersonalDataDeleted);
}
void ZkPrivacyManager::SetWasPersonalDataDeleted(bool value) {
    CustomPreferences::SetBool(PrivacyKeys::WasPersonalDataDeleted, value);
}

void ZkPrivacyManager::OnEnable() {
    Listen(ReachabilityHandler::Instance().NetworkReachabilityStatusChanged, &ZkPrivacyManager::SendWaitingAgreement);
}

std::function<void()> ZkPrivacyManager::OnMain(void (ZkPrivacyManager::*method)()) {
    return [self = Engine::Ref(this), method] {
        Engine::MainThread::Run([self, method] {
            if (self) (self.Get()->*method)();
        });
    };
}

void ZkPrivacyManager::InitializeService(
    General::IServiceContainer& container, std::function<void()> onComplete, ErrorCallback) {
    initCallback = std::move(onComplete);
    Listen(AtTrackingManager::OnAuthorizationStatusChange, &ZkPrivacyManager::OnAuthorizationStatusChange);
    try {
        auto abTests = General::Services::AbTestService();
        if (auto data = abTests ? abTests->GetTestData<General::Abstraction::AbTestPopupData>() : nullptr)
            abTestPopupData = *data;
    } catch (const Engine::Error&) {
        Engine::Log::Exception(std::current_exception(), "Privacy");
    }
    popupContentTexts = Halvex::Ioc::GetService<General::Abstraction::PrivacyPopupContentTexts>(container);
    if (!popupContentTexts) popupContentTexts = std::make_shared<DefaultPrivacyPopupContentTexts>();
    client->FetchDeviceId();
    client->FetchAdvertisingId(Bind(this, &ZkPrivacyManager::CheckUserState));
}

void ZkPrivacyManager::CheckUserState() {
    // Whoever is locked out waits for the whole answer: it may let him in again.
    client->CheckUserState(Bind(this, &ZkPrivacyManager::Decide),
        WasPersonalDataDeleted() ? UserStorageClient::Wait::Whole : UserStorageClient::Wait::Limited);
}

// Without one of these addresses nothing about the player leaves the machine.
static bool IsAnybodyTold() {
    static constexpr std::array addresses{"consent.server", "consent.development.server", "crosspromo.server",
        "appsflyer.impression", "appsflyer.click", "abtest.endpoint", "geo.endpoint"};
    return std::any_of(
        addresses.begin(), addresses.end(), [](const char* name) { return !General::Deployment::Get(name).empty(); });
}

void ZkPrivacyManager::Decide() {
    if (WasPersonalDataDeleted()) return LockOut();
    if (CustomPreferences::GetBool(PrivacyKeys::WasPopupsShown)) {
        ApplyConsent(CustomPreferences::GetBool(PrivacyKeys::IsConsentGiven, true));
        return CustomPreferences::GetBool(PrivacyKeys::WasAdvertisingIdSaved) ? client->RefreshIds()
                                                                              : client->SendAgreement();
    }
    if (!IsAnybodyTold()) return ApplyConsent(true);
    auto ask = [self = Engine::Ref(this)](bool isInside) {
        if (self) isInside ? self->ShowFirstPopup() : self->ApplyConsent(true);
    };
    if (ReachabilityHandler::Instance().GetNetworkStatus() == Networking::NetworkStatus::NotReachable)
        return ask(CustomPreferences::GetBool(PrivacyKeys::IsLastPositionInEurope, true));
    ZkEeaLocationManager::RequestIsEeaLocation([ask](bool isInside) {
        Engine::MainThread::Run([ask, isInside] {
            CustomPreferences::SetBool(PrivacyKeys::IsLastPositionInEurope, isInside);
            ask(isInside);
        });
    });
}

void ZkPrivacyManager::ApplyConsent(bool isGiven) {
    SetUserConsent(isGiven);
    Engine::Analytics::SetEnabled(true);
    SendCounters();
    if (initCallback) initCallback();
}

void ZkPrivacyManager::DeletePersonalData() {
    using namespace PrivacyKeys;
    std::map<const char*, std::string> texts;
    for (const char* key : {PrivacyKeys::UserId, SavedAdvertisingId, SavedDeviceId, SavedFirebaseId})
        texts[key] = CustomPreferences::GetString(key);
    std::map<const char*, bool> flags;
    for (const char* key : {PrivacyKeys::WasPersonalDataDeleted, IsDeletionConfirmed, WasPopupsShown,
             WasAdvertisingIdSaved, WasDeviceIdSaved})
        flags[key] = CustomPreferences::GetBool(key);
    for (const char* key : {IsConsentGiven, IsLastPositionInEurope}) flags[key] = CustomPreferences::GetBool(key, true);
    CustomPreferences::DeleteAll();
    for (const auto& [key, value] : texts) CustomPreferences::SetString(key, value);
    for (const auto& [key, value] : flags) CustomPreferences::SetBool(key, value);
}

void ZkPrivacyManager::LockOut() {
    bool isConfirmed = CustomPreferences::GetBool(PrivacyKeys::IsDeletionConfirmed);
    if (isConfirmed) DeletePersonalData();
    // It must still be known when the program is killed now.
    CustomPreferences::Save();
    ShowDataRemovalPopup(isConfirmed);
    Halvex::EventDispatcher::Dispatch(General::Abstraction::PrivacyPersonalDataDeletingDetected());
    OnPersonalDataDeletingDetect();
}

void ZkPrivacyManager::LockOutIfAsked() {
    if (WasPersonalDataDeleted()) LockOut();
}

void ZkPrivacyManager::OnApplicationPause(bool isPaused) {
    if (isPaused) return;
    client->RefreshIds();
    client->CheckUserState(Bind(this, &ZkPrivacyManager::LockOutIfAsked), UserStorageClient::Wait::Whole);
}

void ZkPrivacyManager::OnApplicationFocus(bool isFocused) {
    hasFocus = isFocused;
    ShowFirstPopupAgain();
}

void ZkPrivacyManager::SendWaitingAgreement(Networking::NetworkStatus status) {
    if (status == Networking::NetworkStatus::NotReachable) return;
    Engine::MainThread::Run([client = client] {
        if (CustomPreferences::GetBool(PrivacyKeys::WasPopupsShown) &&
            !CustomPreferences::GetBool(PrivacyKeys::WasAdvertisingIdSaved))
            client->SendAgreement();
    });
}

void ZkPrivacyManager::OnAuthorizationStatusChange(UserAuthorizationStatus status) {
    bool isGiven = status == UserAuthorizationStatus::Authorized;
    CustomPreferences::SetBool(PrivacyKeys::IsConsentGiven, isGiven);
    SetUserConsent(isGiven);
}

}
