/*
 * Registers three components for the engine's type descriptions and forwards their questions: the
 * version check is the opposite of ZkActivity::IsNeedUpdate, and a page address goes to the
 * engine's OpenAddress.
 */
#include "platform/device/ZkApplicationComponents.h"

#include "engine/device/Application.h"
#include "platform/device/ZkActivity.h"

namespace Modules::Halvex {

DESCRIBED(ZkCountryCodeRegister)
DESCRIBED(ZkApplicationVersionComparator)
DESCRIBED(ZkApplicationWebViewController)

bool ZkApplicationVersionComparator::IsCurrentGameVersionLatest() { return !General::ZkActivity::IsNeedUpdate(); }

void ZkApplicationWebViewController::ShowUrlInApplication(const std::string& url, const std::string&) {
    Engine::Application::OpenAddress(url);
}

}
