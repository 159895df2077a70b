#include "services/analytics/privacy/UserConsent.h"

#include "framework/general/device/IAdvertisingIdentifier.h"
#include "framework/general/storage/CustomPreferences.h"

namespace Modules::Privacy {

std::string TellIdentifier(const std::string& identifier) {
    return General::CustomPreferences::GetBool(PrivacyKeys::IsConsentGiven, true)
        ? identifier
        : General::IAdvertisingIdentifier::None;
}

}
