#pragma once

#include <string>

namespace CrossPromo::CrossPromoUtils {

// Whether the app that a deep link leads to is on the device. Throws ArgumentNullError for an empty link.
bool IsApplicationInstalled(const std::string& identifier);

}
