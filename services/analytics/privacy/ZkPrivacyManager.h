#pragma once

#include "framework/general/abstraction/AbTests.h"
#include "framework/general/abstraction/Privacy.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "framework/general/start/InitializationQueue.h"
#include "platform/device/Reachability.h"
#include "services/analytics/privacy/UserConsent.h"
#include "services/analytics/privacy/UserStorageClient.h"

namespace Modules::Privacy {

// What the consent popups say when the game brings no words of its own.
class DefaultPrivacyPopupContentTexts : public General::Abstraction::PrivacyPopupContentTexts {
public:
    General::Abstraction::PopupContentTexts& FirstSystemPopupContentTexts() override { return first; }
    General::Abstraction::PopupContentTexts& SecondSystemPopupContentTexts() override { return second; }

private:
    General::Abstraction::PopupContentTexts first{
        "Important", "By choosing ACCEPT, I agree with the Terms of Use and Privacy Policy.", "Terms of Use", "ACCEPT"},
        second{"Important",
            "Tap ACCEPT to get better experience in the game and receive personalized ads. When you tap ACCEPT, you "
            "let our ad partners to reach you with personalized ads, "
            "delivering high quality content that is relevant to you, and process your data for this purpose. Such "
            "processing should help to ensure the quality of relevant titles "
            "and improve experience of users.  Check out our privacy policy to know who our ad partners are and what "
            "kind of data they process. You must be at least 16 years old to ACCEPT.",
            "Deny", "ACCEPT"};
};

// Holds the start back until it is known whether the player lets his data be used, asks him where the law wants it,
// keeps his answer and tells it to everybody who uses his data. When he has had his data deleted, the game doesn't
// start until that is confirmed or the server counts him as active again.
class ZkPrivacyManager : public General::SingletonBehaviour<ZkPrivacyManager>,
                         public General::Abstraction::IPrivacyManager,
                         public General::IInitializableService {
public:
    static inline Engine::EventOf<ZkPrivacyManager> OnFirstGDPRPopupReadyToShow, OnPersonalDataDeletingDetect;

    // Tells everybody who listens to OnUserConsent.
    static void SetUserConsent(bool isGiven) { OnUserConsent(isGiven); }

    bool IsPrivacyButtonAvailable() const override;
    bool WasPersonalDataDeleted() const override;
    void SetWasPersonalDataDeleted(bool value) override;
    void GetTermsAndPolicyURI(std::function<void(bool, const std::string&)> callback) override {
        client->GetTermsAndPolicyURI(std::move(callback));
    }

    // Completes when the player has answered, or needn't be asked.
    void InitializeService(
        General::IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;

protected:
    void OnEnable() override;
    void OnApplicationPause(bool isPaused) override;
    void OnApplicationFocus(bool isFocused) override;

private:
    // Makes a method callable from the phone's thread: it runs on the main one.
    std::function<void()> OnMain(void (ZkPrivacyManager::*method)());
    void SendWaitingAgreement(Networking::NetworkStatus status);
    void OnAuthorizationStatusChange(General::Abstraction::UserAuthorizationStatus status);

    void CheckUserState();
    void Decide();
    void ApplyConsent(bool isGiven);
    // Who has had his data deleted can't play on. Once that is confirmed, the next start begins as a new installation.
    void LockOut();
    void LockOutIfAsked();
    static void DeletePersonalData();

    // The popups, in ConsentPopups.cpp.
    void ShowFirstPopup();
    void ShowFirstPopupNow();
    void ShowTerms();
    void ShowFirstPopupAgain();
    void ShowSecondPopup();
    void AcceptTerms();
    void DenyConsent();
    void AcceptConsent();
    void Answer(bool isGiven);
    static void ShowDataRemovalPopup(bool isConfirmed);
    static void SendCounters();

    std::shared_ptr<UserStorageClient> client = std::make_shared<UserStorageClient>();
    std::shared_ptr<General::Abstraction::PrivacyPopupContentTexts> popupContentTexts;
    General::Abstraction::AbTestPopupData abTestPopupData;
    Engine::Action initCallback;
    bool hasFocus = true, isNeedShowFirstSystemPopupOnGameFocus = false;

    DESCRIBE(ZkPrivacyManager,
        (General::SingletonBehaviour<ZkPrivacyManager>, General::Abstraction::IPrivacyManager,
            General::IInitializableService))
    static void DescribeAttributes(Engine::Type& type);
};

}
