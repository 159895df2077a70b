#include "services/analytics/abtest/AbTestService.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "framework/container/PlatformInfo.h"
#include "framework/container/Serializers.h"
#include "framework/general/debug/CustomDebug.h"
#include "framework/general/settings/Deployment.h"
#include "framework/general/start/RemoteAvailabilityService.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/CustomPreferences.h"
#include "framework/general/storage/DataStateService.h"

namespace Modules::AbTest {

DESCRIBED(AbTestServiceSettings)
DESCRIBED(AbTestService)

static constexpr const char* TestUrlToggleState = "test_url_toggle_state";

static bool ShouldUseTests() { return General::DataStateService::Instance()->Get(TestUrlToggleState, false); }

AbTestServiceSettings::AbTestServiceSettings(std::string testManifestAssetPath)
    : testManifestAssetPath(std::move(testManifestAssetPath)) {
    for (const Engine::Type* type : General::RequiredAbDataStorage::Instance()->GetAllTestDataTypes()) {
        std::shared_ptr<void> record = type->Make();
        AddTestData({record, static_cast<IAbTestData*>(*type->Upcast(record.get(), Engine::TypeOf<IAbTestData>()))});
    }
}

void AbTestServiceSettings::AddTestData(std::shared_ptr<IAbTestData> record) {
    auto isSameClass = [&](const auto& known) { return typeid(*known) == typeid(*record); };
    auto place = std::find_if(testsData.begin(), testsData.end(), isSameClass);
    if (place != testsData.end())
        *place = std::move(record);
    else
        testsData.push_back(std::move(record));
}

std::string AbTestServiceSettings::FormatProjectName(std::string name) {
    std::erase_if(name, [](char part) { return (part & 0xC0) == 0x80; }); // letters of several bytes count once
    for (char& letter : name)
        if (!std::isalnum(static_cast<unsigned char>(letter)) && letter != '_' && letter != '-') letter = '_';
    return name;
}

std::shared_ptr<AbTestClient> AbTestServiceSettings::CreateApiClient() const {
    auto eventLogger = EventLogger;
    if (!eventLogger) eventLogger = General::Services::AnalyticsManager();
    if (!eventLogger)
        General::CustomDebug::LogWarning(
            "A/B test service requires analytics service. Please set it up before build release.");
    if (!testManifestAssetPath.empty()) return std::make_shared<TestApiClient>(eventLogger, testManifestAssetPath);
    std::string endpoint = General::Deployment::GetSecureAddress("abtest.endpoint", "The service of remote values");
    if (endpoint.empty()) return {};
    std::string store = Halvex::PlatformInfo::Target == Halvex::AndroidTarget::Amazon ? "amazon" : "android";
    return std::make_shared<WebApiClient>(eventLogger, endpoint,
        (ShouldUseTests() ? "/test/" : "/") + store + "/" + FormatProjectName(ProjectName) + ".json");
}

std::shared_ptr<General::Abstraction::IAbTestService> AbTestService::Instance() {
    return General::Services::AbTestService();
}

void AbTestService::InitializeService(
    General::IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) {
    auto settings = Halvex::Ioc::GetService<AbTestServiceSettings>(container);
    if (!settings) return onError(General::InitializationStatus::Failed);
    Start(*this, settings).OnMain([onComplete](const Engine::Task<>& started) {
        if (started.Error()) Engine::Log::Exception(started.Error());
        if (onComplete) onComplete();
        OnAbTestServiceInitialized();
    });
}

Engine::Task<> AbTestService::Start(AbTestService& self, std::shared_ptr<AbTestServiceSettings> settings) {
    if (self.status != AbTestServiceStatus::None)
        throw Engine::InvalidOperationError("Service is already running or starting.");
    self.status = AbTestServiceStatus::Starting;
    Engine::Ref life = &self.life;
    self.testsData = settings->TestsData();
    auto data = AbTestServiceData::Load();
    AbTestManifest manifest = data->ReadManifest().value_or(AbTestManifest());
    if (auto client = settings->CreateApiClient()) {
        Engine::CancellationSource limit;
        limit.CancelAfter(std::chrono::seconds(settings->ManifestRequestingTimeout));
        manifest = co_await client->RequestAbTestManifestAsync(data, limit.Token());
        if (!life) co_return;
        self.remoteManifestModel = client->RemoteManifestModel();
    }
    self.currentGroupName = manifest.AbTestGroupName;
    manifest.PopulateTestsData(self.testsData);
    if (data->isModified) data->Store();
    self.status = AbTestServiceStatus::Ready;
}

bool AbTestService::ShouldUseTestUrl() const { return ShouldUseTests(); }
void AbTestService::SetShouldUseTestUrl(bool value) {
    General::DataStateService::Instance()->Set(TestUrlToggleState, value, true);
}

std::shared_ptr<IAbTestData> AbTestService::GetTestData(const Engine::Type& type) {
    if (!IsReady()) throw Engine::InvalidOperationError("The service is not ready.");
    for (const auto& record : testsData)
        if (Engine::Described(record.get()).type->IsAssignableTo(type)) return record;
    throw Engine::KeyNotFoundError("Test data of type '" + type.Name() + "' does not exist in the collection.");
}

void AbTestService::SetManifest(std::shared_ptr<General::Abstraction::IAbTestManifestModel> model,
    const std::string& groupName, JsonNode groupData, const std::string& eTag) {
    AbTestManifest manifest{eTag, "", {}, groupName, std::move(groupData)};
    if (model->RemoteConfig) {
        manifest.RemoteConfigVersion = model->RemoteConfig->Version;
        manifest.RemoteConfigData = model->RemoteConfig->Data;
    }
    auto data = AbTestServiceData::Load();
    data->WriteManifest(manifest);
    data->Store();
    manifest.PopulateTestsData(testsData);
}

void AbTestService::ResetAbTestData() {
    for (const char* path : {"ab_service_data_storage", "ab_test_manifest_storage"})
        General::DataStateService::Instance()->Remove(path);
    General::CustomPreferences::DeleteAll();
}

// Adds one JSON value to another. Joined lists hold each value once.
static void Join(JsonNode& target, const JsonNode& added) {
    if (target.IsObject() && added.IsObject()) {
        for (const auto& [name, value] : added.GetMembers()) Join(target[name], value);
    } else if (target.IsList() && added.IsList()) {
        for (const JsonNode& item : added.Items())
            if (std::find(target.Items().begin(), target.Items().end(), item) == target.Items().end()) target.Add(item);
    } else if (!added.IsNull()) {
        target = added;
    }
}

void AbTestService::DumpTestsData(const std::filesystem::path& path, const AbTest::TestsData& records) {
    JsonNode all = JsonNode::Members();
    for (const auto& record : records)
        Join(
            all, Engine::Json::ToNode(Engine::Described(record.get()), Halvex::Serialization::CreateDefaultSettings()));
    Engine::Files::Append(path, all.Write());
}

}
