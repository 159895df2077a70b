#include "services/analytics/privacy/UserStorageClient.h"

#include "engine/core/Encoding.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "framework/container/PlatformInfo.h"
#include "framework/general/device/DeviceInfo.h"
#include "framework/general/device/IAdvertisingIdentifier.h"
#include "framework/general/scheduling/Scheduler.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/CustomPreferences.h"
#include "platform/device/Reachability.h"
#include "services/analytics/privacy/UserConsent.h"
#include "services/analytics/privacy/ZkPrivacyManager.h"
#include "services/analytics/privacy/ZkPrivacySettings.h"

namespace Modules::Privacy {

namespace Http = Halvex::Http;
namespace CustomPreferences = General::CustomPreferences;
using General::Scheduler;
using std::string;

namespace {

constexpr float LongestWaitForState = 0.5f;

struct AcceptMessage {
    string appId, idfa, idfv, osType;
    bool targeting = false;
    string deviceId;
    DESCRIBE(AcceptMessage, (), appId, idfa, idfv, osType, targeting, deviceId)
};
DESCRIBED(AcceptMessage)
struct AcceptResponseMessage {
    string id;
    DESCRIBE(AcceptResponseMessage, (), id)
};
DESCRIBED(AcceptResponseMessage)
struct AddIDFAMessage {
    string appId, idfa, userId, deviceId;
    DESCRIBE(AddIDFAMessage, (), appId, idfa, userId, deviceId)
};
DESCRIBED(AddIDFAMessage)
struct CheckUserStateResponseMessage {
    std::optional<bool> targeting;
    string userStatus; // "ACTIVE" until the player has his data deleted
    DESCRIBE(CheckUserStateResponseMessage, (), targeting, userStatus)
};
DESCRIBED(CheckUserStateResponseMessage)

string PlatformType() {
    switch (Halvex::PlatformInfo::Target) {
    case Halvex::AndroidTarget::GooglePlay: return "ANDROID";
    case Halvex::AndroidTarget::Amazon: return "AMAZON";
    default:
        throw Engine::NotSupportedError("Privacy plugin: android target " +
            std::to_string(static_cast<int>(Halvex::PlatformInfo::Target)) + " is not supported");
    }
}

// Wrong settings switch the server off and never keep the game from starting.
bool IsServerSet() {
    try {
        if (ZkPrivacySettings::ServerUri().empty()) return false;
        ZkPrivacySettings::AppId();
        PlatformType();
        return true;
    } catch (const Engine::Error&) {
        Engine::Log::Exception(std::current_exception(), "Privacy");
        return false;
    }
}

string UserId() { return CustomPreferences::GetString(PrivacyKeys::UserId); }

Http::EngineHttpClient Client(const string& path, bool isJson = true) {
    Http::EngineHttpClient client(ZkPrivacySettings::ServerUri() + path);
    client.SetBasicAuthorizationToken(
        Engine::Encoding::ToBase64(Engine::AsBytes(ZkPrivacySettings::AppId() + ":" + ZkPrivacySettings::SecretKey())));
    if (isJson) client.SetHeader("Content-Type", "application/json");
    return client;
}

void StoreConsent(bool isGiven) {
    if (isGiven == CustomPreferences::GetBool(PrivacyKeys::IsConsentGiven, true)) return;
    CustomPreferences::SetBool(PrivacyKeys::IsConsentGiven, isGiven);
    ZkPrivacyManager::SetUserConsent(isGiven);
}

}

void UserStorageClient::Ask(
    const std::shared_ptr<Http::HttpRequest>& request, std::function<void(const Response&)> answer) {
    request->SendAsync().OnMain([weak = weak_from_this(), answer](const Engine::Task<Response>& task) {
        if (auto self = weak.lock()) answer(task.HasSucceeded() ? task.Result() : Response());
    });
}

void UserStorageClient::Post(const string& path, const string& message, bool& isPending,
    std::function<void(const string&)> accept, void (UserStorageClient::*repeat)()) {
    auto client = Client(path);
    Ask(client.Post(client.Endpoint(), message), [this, &isPending, accept, repeat](const Response& response) {
        if (response.responseCode == Http::HttpResponseCode::Ok) {
            isPending = false;
            try {
                return accept(response.body);
            } catch (const Engine::Error&) {
                return Engine::Log::Exception(std::current_exception(), "Privacy");
            }
        }
        auto again = [weak = weak_from_this(), repeat] {
            if (auto self = weak.lock()) (self.get()->*repeat)();
        };
        Scheduler::Instance()->CallMethodWithDelay(
            this, again, ZkPrivacySettings::Instance()->SecondsForSendDataOnServer());
    });
}

void UserStorageClient::SendAgreement() {
    bool isReachable =
        Networking::ReachabilityHandler::Instance().GetNetworkStatus() != Networking::NetworkStatus::NotReachable;
    if (isAgreementPending || !isReachable || !IsServerSet()) return;
    isAgreementPending = true;
    PostAgreement();
}

static void StoreIds(const string& advertisingId, const string& deviceId) {
    CustomPreferences::SetString(PrivacyKeys::SavedAdvertisingId, advertisingId);
    CustomPreferences::SetString(PrivacyKeys::SavedDeviceId, deviceId);
}

void UserStorageClient::PostAgreement() {
    AcceptMessage message{ZkPrivacySettings::AppId(), TellIdentifier(advertisingId),
        TellIdentifier(General::DeviceInfo::UUID()), PlatformType(),
        CustomPreferences::GetBool(PrivacyKeys::IsConsentGiven, true), TellIdentifier(deviceId)};
    auto accept = [message](const string& answer) {
        auto response = Engine::Json::Read<AcceptResponseMessage>(answer);
        StoreIds(message.idfa, message.deviceId);
        CustomPreferences::SetBool(PrivacyKeys::WasAdvertisingIdSaved, true);
        CustomPreferences::SetBool(PrivacyKeys::WasDeviceIdSaved, true);
        CustomPreferences::SetString(PrivacyKeys::UserId, response.id);
    };
    Post("/user", Engine::Json::Write(message), isAgreementPending, accept, &UserStorageClient::PostAgreement);
}

void UserStorageClient::PostAdvertisingId() {
    if (advertisingId.empty() || UserId().empty() || deviceId.empty()) return void(isAdvertisingIdPending = false);
    AddIDFAMessage message{
        ZkPrivacySettings::AppId(), TellIdentifier(advertisingId), UserId(), TellIdentifier(deviceId)};
    auto accept = [message](const string&) { StoreIds(message.idfa, message.deviceId); };
    Post("/user/idfa", Engine::Json::Write(message), isAdvertisingIdPending, accept,
        &UserStorageClient::PostAdvertisingId);
}

void UserStorageClient::FetchDeviceId() {
    General::DeviceInfo::RequestDeviceId([weak = weak_from_this()](const string& id) {
        if (auto self = weak.lock(); self && !id.empty()) self->deviceId = id;
    });
}

void UserStorageClient::FetchAdvertisingId(Engine::Action callback) {
    auto source = General::Services::GetService<General::IAdvertisingIdentifier>();
    if (!source) return callback();
    source->GetAdvertisingIdentifier(
        [weak = weak_from_this(), callback](const string& id) {
            auto self = weak.lock();
            if (!self) return;
            if (!id.empty()) self->advertisingId = id;
            callback();
        },
        true);
}

void UserStorageClient::RefreshIds() {
    FetchDeviceId();
    FetchAdvertisingId([this] {
        bool isKnown = TellIdentifier(advertisingId) == CustomPreferences::GetString(PrivacyKeys::SavedAdvertisingId);
        if (isAdvertisingIdPending || isKnown || !IsServerSet()) return;
        isAdvertisingIdPending = true;
        PostAdvertisingId();
    });
}

void UserStorageClient::CheckUserState(Engine::Action callback, Wait wait) {
    if (UserId().empty() || deviceId.empty() || !IsServerSet()) return callback();
    auto finish = [rest = std::make_shared<Engine::Action>(callback)] {
        if (auto call = std::exchange(*rest, {})) call();
    };
    if (wait == Wait::Limited) Scheduler::Instance()->CallMethodWithDelay(this, finish, LongestWaitForState);
    auto client = Client("/user/" + Engine::Encoding::ToAddressPart(UserId()));
    Ask(client.Get(client.Endpoint()), [this, finish](const Response& response) {
        try {
            if (response.responseCode == Http::HttpResponseCode::Ok) {
                auto state = Engine::Json::Read<CheckUserStateResponseMessage>(response.body);
                if (state.targeting) StoreConsent(*state.targeting);
                if (state.userStatus.empty())
                    Engine::Log::Warning("The store of players' consent names no state of the player.");
                else
                    StoreDeletion(state.userStatus != "ACTIVE");
            }
        } catch (const Engine::Error&) {
            Engine::Log::Exception(std::current_exception(), "Privacy");
        }
        finish();
    });
}

// Whoever is active again may play again.
void UserStorageClient::StoreDeletion(bool isWanted) {
    bool wasWanted = CustomPreferences::GetBool(PrivacyKeys::WasPersonalDataDeleted);
    bool isConfirmed = CustomPreferences::GetBool(PrivacyKeys::IsDeletionConfirmed) ||
        (wasWanted && (!deletionHeard || Engine::Time::Realtime() - *deletionHeard >= 3600));
    CustomPreferences::SetBool(PrivacyKeys::IsDeletionConfirmed, isWanted && isConfirmed);
    if (!isWanted)
        deletionHeard.reset();
    else if (!deletionHeard)
        deletionHeard = Engine::Time::Realtime();
    CustomPreferences::SetBool(PrivacyKeys::WasPersonalDataDeleted, isWanted);
}

void UserStorageClient::GetTermsAndPolicyURI(std::function<void(bool, const string&)> callback) {
    string terms = ZkPrivacySettings::TermsOfUseUri();
    if (UserId().empty() || !IsServerSet()) return callback(!terms.empty(), terms);
    auto client = Client("/user/token/" + Engine::Encoding::ToAddressPart(UserId()), false);
    Ask(client.Get(client.Endpoint()), [terms, callback](const Response& response) {
        bool isSuccess = response.responseCode == Http::HttpResponseCode::Ok && !terms.empty();
        callback(isSuccess,
            isSuccess ? terms + "?token=" + Engine::Encoding::ToAddressPart(response.body) +
                    (Engine::Application::IsDebugBuild() ? "&dev=true" : "")
                      : "");
    });
}

}
