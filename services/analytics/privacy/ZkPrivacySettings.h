#pragma once

#include "framework/general/settings/ScriptableSingleton.h"

namespace Modules::Privacy {

// How players are asked for consent. Where their answers go, and with which keys, stands in the deployment's settings.
class ZkPrivacySettings : public General::ScriptableSingleton<ZkPrivacySettings> {
public:
    // "com.maker.game" in small letters; another form is an error.
    static std::string AppId();         // "consent.app"
    static std::string SecretKey();     // "consent.key", in a debug build "consent.development.key"
    static std::string ServerUri();     // the same with "consent.server"; empty when there is none
    static std::string TermsOfUseUri(); // "urls.terms"; empty when there is none, and nothing offers to open it
    static std::string PublisherId();   // "consent.publisher"

    float SecondsForSendDataOnServer() const { return secondsForSendDataOnServer; }
    float MaxSecondsBeforeEeaLocationResponse() const { return maxSecondsBeforeEeaLocationResponse; }
    float AdditionalDelayBeforeFirstGDPRPopup() const { return additionalDelayBeforeFirstGDPRPopup; }

private:
    float secondsForSendDataOnServer = 10;
    float maxSecondsBeforeEeaLocationResponse = 2;
    float additionalDelayBeforeFirstGDPRPopup = -1;

    DESCRIBE(ZkPrivacySettings, General::ScriptableSingleton<ZkPrivacySettings>, secondsForSendDataOnServer,
        maxSecondsBeforeEeaLocationResponse, additionalDelayBeforeFirstGDPRPopup)
};

}
