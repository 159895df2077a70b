#include "platform/device/AdvertisingIdentifierService.h"

#include "engine/device/Application.h"
#include "framework/container/PlatformInfo.h"
#include "platform/device/ZkAndroidJavaSingletone.h"

namespace Modules::General::Utilities {

DESCRIBED(AdvertisingIdentifierService)

static constexpr std::chrono::seconds LongestSilence{2};

void AdvertisingIdentifierService::GetAdvertisingIdentifier(Callback callback, bool shouldResetCachedId) {
    if (shouldResetCachedId) advertisingIdentifier->clear();
    if (!advertisingIdentifier->empty()) {
        if (callback) callback(std::string(*advertisingIdentifier)); // he may ask for a new one meanwhile
        return;
    }

    struct Request {
        std::shared_ptr<std::string> cache;
        Callback callback;
        bool isAnswered = false;

        // A late answer is kept, but nobody hears of it twice.
        void Answer(const std::string& identifier) {
            *cache = identifier;
            if (!std::exchange(isAnswered, true) && callback) callback(identifier);
        }
    };
    auto request = std::make_shared<Request>(advertisingIdentifier, callback);
    bool isOffered = Engine::Application::RequestAdvertisingIdentifier(
        [request](const std::string& identifier, bool, const std::string&) { request->Answer(identifier); });
    if (!isOffered) {
        bool isAmazon = Halvex::PlatformInfo::Target == Halvex::AndroidTarget::Amazon;
        return request->Answer(isAmazon
                ? ZkAndroidJavaSingletone<Utilities>::CallStatic<std::string>("UtilitiesGetAmazonAdvertisingId")
                : None);
    }
    Engine::Delay(LongestSilence).OnMain([request](const Engine::Task<>&) {
        // Another request may have been answered since.
        if (!request->isAnswered) request->Answer(request->cache->empty() ? None : std::string(*request->cache));
    });
}

Engine::Task<std::string> AdvertisingIdentifierService::GetAdvertisingIdentifierAsync(
    int delay, bool shouldResetCachedId) {
    auto cache = advertisingIdentifier;
    auto answer = std::make_shared<std::optional<std::string>>();
    GetAdvertisingIdentifier([answer](const std::string& identifier) { *answer = identifier; }, shouldResetCachedId);
    while (!*answer) co_await Engine::Delay(std::chrono::milliseconds(delay));
    co_return cache->empty() ? **answer : *cache; // somebody else may have asked for a new one
}

void AdvertisingIdentifierService::InitializeService(
    IServiceContainer&, std::function<void()> onComplete, ErrorCallback) {
    GetAdvertisingIdentifier({});
    onComplete();
}

}
