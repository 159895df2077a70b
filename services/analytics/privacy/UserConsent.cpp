#include "services/analytics/privacy/UserConsent.h"

#include "framework/general/device/IAdvertisingIdentifier.h"

namespace Modules::Privacy {

static bool mayIdentify = true;
static const ConsentReceiver identifierConsent([](bool isGiven) { mayIdentify = isGiven; });

std::string TellIdentifier(const std::string& identifier) {
    return mayIdentify ? identifier : General::IAdvertisingIdentifier::None;
}

}
