#include "services/ads/crosspromo/ApiClient.h"

#include "engine/core/Encoding.h"
#include "engine/device/Application.h"
#include "framework/container/http/HttpPolicies.h"
#include "framework/general/device/DeviceInfo.h"
#include "framework/general/device/IAdvertisingIdentifier.h"
#include "framework/general/start/Services.h"
#include "services/ads/crosspromo/CrossPromoDebug.h"
#include "services/ads/crosspromo/CrossPromoService.h"
#include "services/analytics/privacy/UserConsent.h"

namespace CrossPromo {

using namespace Modules::Halvex::Http;
using std::string;

static std::shared_ptr<EngineHttpClient> MakeClient(
    const string& endpoint, const string& applicationId, const string& secretKey) {
    auto client = std::make_shared<EngineHttpClient>(endpoint);
    if (!applicationId.empty() && !secretKey.empty())
        client->SetBasicAuthorizationToken(
            Engine::Encoding::ToBase64(Engine::AsBytes(applicationId + ":" + secretKey)));
    return client;
}

ApiClient::ApiClient(const string& endpoint, const string& applicationId, const string& secretKey)
    : client(MakeClient(endpoint, applicationId, secretKey)), downloadingQueue(client) {}

void ApiClient::Warn(const string& problem) {
    if (std::exchange(lastProblem, problem) != problem)
        CrossPromoDebug::Warn(CrossPromoDebug::Tags::ApiClient, problem);
}

void ApiClient::SetStatus(ConnectionStatus value) {
    status = value;
    try {
        StatusChanged(value);
    } catch (...) {
        Warn(Engine::DescribeError(std::current_exception()));
    }
}

void ApiClient::Connect() {
    if (status == ConnectionStatus::Disconnecting)
        throw Engine::InvalidOperationError("Cannot perform connect while disconnecting.");
    if (status != ConnectionStatus::Disconnected) return;
    mainCycleCancellation = {};
    isCycleRunning = true;
    SetStatus(ConnectionStatus::Connecting);
    RunMainCycle(shared_from_this(), mainCycleCancellation.Token()).Forget();
}

void ApiClient::Disconnect() {
    if (status != ConnectionStatus::Connecting && status != ConnectionStatus::Connected) return;
    SetStatus(ConnectionStatus::Disconnecting);
    mainCycleCancellation.Cancel();
    // A cycle that runs tells of its end itself, maybe already.
    if (status == ConnectionStatus::Disconnecting && !isCycleRunning) SetStatus(ConnectionStatus::Disconnected);
}

Task<> ApiClient::RunMainCycle(std::shared_ptr<ApiClient> self, CancellationToken token) {
    try {
        self->downloadingQueue.SetExecutionCancellationToken(token);
        Configuration configuration = co_await RequestUntilAnswered(self, token);
        token.ThrowIfCancelled();
        self->SetStatus(ConnectionStatus::Connected);
        token.ThrowIfCancelled(); // by whoever heard of it
        self->AdSourcesConfigurationReceived(configuration);
    } catch (...) {
        if (!token.IsCancelled()) self->Warn(Engine::DescribeError(std::current_exception()));
        self->Disconnect();
    }
    self->isCycleRunning = false;
    if (self->status == ConnectionStatus::Disconnecting) self->SetStatus(ConnectionStatus::Disconnected);
}

Task<ApiClient::Configuration> ApiClient::RequestUntilAnswered(
    std::shared_ptr<ApiClient> self, CancellationToken token) {
    constexpr std::chrono::seconds shortest{1}, longest{60};
    for (auto pause = shortest;; pause = std::min(pause * 2, longest)) {
        co_await TaskExtensions::WaitForInternetReachableAsync(token);
        if (Configuration configuration = co_await Request(self, token)) co_return configuration;
        co_await Engine::Delay(pause, token);
    }
}

Task<ApiClient::Configuration> ApiClient::GetAdSourcesConfigurationAsync(CancellationToken token) {
    return Request(shared_from_this(), token);
}

Task<ApiClient::Configuration> ApiClient::Request(std::shared_ptr<ApiClient> self, CancellationToken token) {
    Configuration configuration;
    try {
        HttpResponse response = co_await Ask(self, token);
        if (response.responseCode != HttpResponseCode::Ok)
            throw Engine::InputOutputError("The server has answered " + std::to_string(response.responseCode) + ".");
        configuration = std::make_shared<AdSourcesConfiguration>(response.body);
        self->lastProblem.clear();
    } catch (const Engine::CancelledError&) {
        throw;
    } catch (...) {
        self->Warn("There is no list of promotions. " + Engine::DescribeError(std::current_exception()));
    }
    co_return configuration;
}

Task<HttpResponse> ApiClient::Ask(std::shared_ptr<ApiClient> self, CancellationToken token) {
    auto tracker = CrossPromoService::Instance().Tracker();
    Engine::Vector2 screen = Engine::Application::ScreenSize();
    auto request = self->client->Get("/promotions/v2/grouped");
    request->SetParameter("countryCode", "US")
        .SetParameter("width", static_cast<int>(screen.x))
        .SetParameter("height", static_cast<int>(screen.y));
    string campaign = tracker ? tracker->CampaignName() : "";
    CrossPromoDebug::Log(CrossPromoDebug::Tags::ApiClient, "Campaign Name: " + campaign);
    request->SetParameter("uaCampaignName", campaign).SetParameter("idfv", "").SetParameter("idKey", "advertising_id");
    if (auto identifier = Modules::General::Services::GetService<Modules::General::IAdvertisingIdentifier>()) {
        string value = co_await identifier->GetAdvertisingIdentifierAsync(250);
        request->SetParameter("idValue", Modules::Privacy::TellIdentifier(value));
    }
    string deviceId = co_await Modules::General::DeviceInfo::RequestDeviceIdAsync(250);
    request->SetParameter("DeviceId", Modules::Privacy::TellIdentifier(deviceId));
    HttpResponse response = co_await request->SendAsync(token);
    CrossPromoDebug::Log(CrossPromoDebug::Tags::ApiClient,
        "GetAdSourcesConfigurationAsync: rc = " + std::to_string(response.responseCode) + "; body = " + response.body);
    co_return response;
}

Task<DownloadFileResponse> ApiClient::DownloadFileAsync(
    const string& url, const std::filesystem::path& path, const std::optional<string>& eTag, CancellationToken token) {
    if (!IsReady()) throw Engine::InvalidOperationError("Connection is not ready.");
    return Download(shared_from_this(), url, path, eTag, token);
}

Task<DownloadFileResponse> ApiClient::Download(std::shared_ptr<ApiClient> self, string url, std::filesystem::path path,
    std::optional<string> eTag, CancellationToken token) {
    Engine::CancellationSource either{self->mainCycleCancellation.Token(), token};
    auto request = std::make_shared<DownloadFileRequest>(url, path, eTag, either.Token());
    self->downloadingQueue.Enqueue(request);
    co_return co_await request->GetTask();
}

}
