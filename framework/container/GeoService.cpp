#include "framework/container/GeoService.h"

#include "engine/device/Reachability.h"
#include "framework/container/http/HttpClient.h"
#include "framework/general/scheduling/Scheduler.h"
#include "framework/general/serialization/JsonConvert.h"
#include "framework/general/settings/Deployment.h"

namespace Modules::Halvex {

using General::InitializationStatus;

DESCRIBED(GeoService)

void GeoService::DescribeAttributes(Engine::Type& type) {
    General::TakePlace<IGeoService>(type, -5, {&Engine::TypeOf<General::IStatisticsManager>()});
}

namespace {

// The game starts without the country too.
constexpr float LongestWait = 1;

// The country's code in a good answer; empty for any other answer.
std::string ReadCountry(const std::string& body) {
    if (body.empty()) return {};
    Engine::JsonNode reply = General::JsonConvert::Deserialize(body);
    const Engine::JsonNode* status = reply.Find("status");
    bool isFound =
        status && (status->IsNumber() ? status->Integer() == 1 : status->IsText() && status->Text() == "SUCCESS");
    const Engine::JsonNode *place = reply.Find("place"), *address = place ? place->Find("address") : nullptr,
                           *code = address ? address->Find("country_code") : nullptr;
    return isFound && code && code->IsText() ? code->Text() : "";
}

}

void GeoService::Initialize(
    std::shared_ptr<General::IStatisticsManager> statistics, std::function<void(bool)> onComplete) {
    // The answer and the time limit may both report; only the first one counts. A country that comes later is kept.
    auto report = std::make_shared<std::function<void(bool)>>([onComplete](bool isKnown) {
        if (onComplete) onComplete(isKnown);
    });
    auto reportOnce = [report](bool isKnown) {
        if (auto call = std::exchange(*report, nullptr)) call(isKnown);
    };
    if (!statistics->CountryCode().empty()) return reportOnce(true);
    std::string endpoint = General::Deployment::GetSecureAddress("geo.endpoint", "The country lookup");
    if (Engine::Reachability::Current() == Engine::NetworkKind::None || endpoint.empty()) return reportOnce(false);

    Http::EngineHttpClient client(endpoint);
    client.SetBasicAuthorizationToken(General::Deployment::Get("geo.key"));
    General::Scheduler::Instance()->CallMethodWithDelay(
        this, [reportOnce] { reportOnce(false); }, LongestWait, true);
    client.Get("/geo")->SendAsync().OnMain([statistics, reportOnce](const Engine::Task<Http::HttpResponse>& sent) {
        bool isHeard = sent.HasSucceeded() && sent.Result().responseCode == Http::HttpResponseCode::Ok;
        if (std::string country = isHeard ? ReadCountry(sent.Result().body) : ""; !country.empty())
            statistics->SetCountryCode(country);
        reportOnce(isHeard);
    });
}

void GeoService::InitializeService(
    General::IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) {
    auto statistics = Ioc::GetService<General::IStatisticsManager>(container);
    if (!statistics) return onError(InitializationStatus::Failed);
    Initialize(statistics, [=](bool isKnown) { isKnown ? onComplete() : onError(InitializationStatus::Warning); });
}

}
