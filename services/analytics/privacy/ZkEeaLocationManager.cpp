#include "services/analytics/privacy/ZkEeaLocationManager.h"

#include <mutex>

#include "engine/core/Log.h"
#include "platform/device/ZkAndroidJavaCallback.h"
#include "platform/device/ZkAndroidJavaSingletone.h"
#include "services/analytics/privacy/ZkPrivacySettings.h"

namespace Modules::Privacy {

namespace PluginClasses {
struct ZkEeaLocationManager {};
}
using Plugin = General::ZkAndroidJavaSingletone<PluginClasses::ZkEeaLocationManager>;

namespace ZkEeaLocationManager {

static std::mutex lock;
static std::vector<std::function<void(bool)>> requestCallbacks;
static bool isRequestAvailable = true;

static void LocationReceived(bool isInside) {
    std::vector<std::function<void(bool)>> waiting;
    {
        std::lock_guard guard(lock);
        waiting.swap(requestCallbacks);
        isRequestAvailable = true;
    }
    for (const auto& callback : waiting)
        if (callback) callback(isInside);
}

void RequestIsEeaLocation(std::function<void(bool)> callback) {
    {
        std::lock_guard guard(lock);
        requestCallbacks.push_back(std::move(callback));
        if (!std::exchange(isRequestAvailable, false)) return;
    }
    try {
        Plugin::CallStatic("ZkEEALocationManagerRequestLocation", ZkPrivacySettings::PublisherId(),
            ZkPrivacySettings::Instance()->MaxSecondsBeforeEeaLocationResponse(),
            General::ZkAndroidJavaCallback::ProxyCallback(&LocationReceived, -1));
    } catch (...) {
        Engine::Log::Exception(std::current_exception());
        LocationReceived(true);
    }
}

bool IsLocationInEeaOrUnknown() { return Plugin::CallStatic<bool>("ZkEEALocationManagerIsLocationInEEAOrUknown"); }
bool IsLocationReceived() { return Plugin::CallStatic<bool>("ZkEEALocationManagerIsLocationReceived"); }

}

}
