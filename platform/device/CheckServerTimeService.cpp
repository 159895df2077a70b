#include "platform/device/CheckServerTimeService.h"

#include "engine/core/JsonNode.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Task.h"
#include "engine/device/Application.h"
#include "engine/device/WebRequest.h"
#include "framework/general/settings/Deployment.h"
#include "framework/general/storage/CustomPreferences.h"
#include "platform/device/ZkApplicationStateRegister.h"

namespace Modules::General {

using Engine::DateTime;
using Engine::TimeSpan;

DESCRIBED(CheckServerTimeService)

namespace {

constexpr const char* LastRealUtcTimeKey = "last_real_utc_time";

// Empty when no server is set.
const std::string& RequestAddress() {
    static const std::string address = [] {
        std::string server = Deployment::GetSecureAddress("server.api", "The check of the clock");
        if (server.empty()) return server;
        // The server knows the program by the last parts of its identifier.
        std::string_view name = Engine::Application::Identifier;
        for (int i = 0; i < 2; i++)
            name = name.find('.') == std::string_view::npos ? std::string_view() : name.substr(name.find('.') + 1);
        return server + "/v1/info/time?build=" + std::string(name) + Engine::Application::Version;
    }();
    return address;
}

Engine::Task<> Check(std::shared_ptr<TimeSpan> offset) {
    if (RequestAddress().empty()) co_return;
    auto request = Engine::WebRequest::Get(RequestAddress());
    request.Start();
    while (!request.IsDone()) co_await Engine::Delay(std::chrono::milliseconds(250));
    if (request.Status() != 200) {
        if (request.IsNetworkError()) Engine::Log::Error("Check time: network problem!");
        co_return;
    }
    std::string body = request.Text();
    if (body.empty()) {
        Engine::Log::Error("Check time: Data cannot be handled");
        co_return;
    }
    auto answer = Engine::JsonNode::Parse(body);
    if (answer.IsNull()) co_return;
    DateTime serverTime = ReadServerTime(answer.Text());
    *offset = DateTime::UtcNow() - serverTime;
    CustomPreferences::SetDateTime(LastRealUtcTimeKey, serverTime);
}

void StartCheck(std::shared_ptr<TimeSpan> offset) {
    Check(offset).OnMain([](const Engine::Task<>& check) {
        if (check.Error()) Engine::Log::Exception(check.Error(), "Check time");
    });
}

}

DateTime ReadServerTime(const std::string& text) {
    auto time = text.size() == 24 && text[19] == '.' && text.back() == 'Z' ? DateTime::FromText(text) : std::nullopt;
    if (!time) throw Engine::FormatError("'" + text + "' is no server time.");
    return *time;
}

DateTime CheckServerTimeService::CheckedDate() const {
    return std::max(RealUtcTime(), CustomPreferences::GetDateTime(LastRealUtcTimeKey));
}

void CheckServerTimeService::InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) {
    StartCheck(offset);
    listening.To(ZkApplicationStateRegister::OnApplicationEnteredBackground, [offset = offset](bool isHidden) {
        if (!isHidden) StartCheck(offset);
    });
    using Networking::NetworkStatus;
    listening.To(Networking::ReachabilityHandler::Instance().NetworkReachabilityStatusChanged,
        [offset = offset](NetworkStatus status) {
            if (status != NetworkStatus::NotReachable) Engine::MainThread::Post([offset] { StartCheck(offset); });
        });
    if (onComplete) onComplete();
}

}
