#include "framework/general/device/DeviceInfo.h"

#include "engine/core/Guid.h"
#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "framework/general/device/IAdvertisingIdentifier.h"
#include "framework/general/helpers/HashUtilities.h"
#include "framework/general/scheduling/ThreadDispatcher.h"
#include "framework/general/settings/Deployment.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/StorageUtility.h"
#include "phone/Java.h"

namespace Modules::General::DeviceInfo {

using Utilities::StorageUtility;

static constexpr const char* DeviceIdKey = "deviceIdKey";
static std::string deviceId;

std::string UUID() { return Engine::Application::DeviceIdentifier(); }

std::string OperationSystemVersion() {
    Phone::JavaValue release;
    ThreadDispatcher::CheckThreadAttach(
        [&] { release = Phone::JavaClass("android.os.Build$VERSION").StaticField("RELEASE"); });
    auto* text = std::get_if<std::string>(&release);
    return text ? *text : "";
}

static std::string Derive(const std::string& advertisingId) {
    std::string salt = Deployment::Get("device.salt");
    if (salt.empty()) Engine::Log::Information("The device gets a random name: \"device.salt\" isn't set.");
    // An identifier that many devices share would give them all one name, and without the salt anybody could find the
    // identifier behind the name.
    bool isOwn = !advertisingId.empty() && advertisingId != IAdvertisingIdentifier::None && !salt.empty();
    return HashUtilities::Sha1Hash(isOwn ? advertisingId : Engine::Guid::New().ToText(), salt);
}

void RequestDeviceId(std::function<void(const std::string&)> callback) {
    auto answer = [callback](const std::string& advertisingId) {
        if (deviceId.empty()) StorageUtility::Instance().Save(DeviceIdKey, deviceId = Derive(advertisingId));
        if (callback) callback(deviceId);
    };
    if (deviceId.empty()) deviceId = StorageUtility::Instance().Load(DeviceIdKey);
    auto source = deviceId.empty() ? Services::GetService<IAdvertisingIdentifier>() : nullptr;
    if (source)
        source->GetAdvertisingIdentifier(answer);
    else
        answer({});
}

Engine::Task<std::string> RequestDeviceIdAsync(int delay) {
    auto isReceived = std::make_shared<bool>(false);
    RequestDeviceId([isReceived](const std::string&) { *isReceived = true; });
    while (!*isReceived) co_await Engine::Delay(std::chrono::milliseconds(delay));
    co_return deviceId;
}

}
