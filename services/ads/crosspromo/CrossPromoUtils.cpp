#include "services/ads/crosspromo/CrossPromoUtils.h"

#include "engine/core/Errors.h"
#include "phone/Java.h"

namespace CrossPromo {

bool CrossPromoUtils::IsApplicationInstalled(const std::string& identifier) {
    if (identifier.empty()) throw Engine::ArgumentNullError("identifier");
    static const Phone::JavaClass utils("com.quorvane.crosspromo.CrossPromoUtils");
    return utils.CallStatic<bool>("isApplicationInstalled", {identifier});
}

}
