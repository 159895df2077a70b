#include "services/analytics/abtest/AbTestClient.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Reachability.h"
#include "framework/container/http/HttpPolicies.h"
#include "framework/general/storage/DataStateService.h"

namespace Modules::AbTest {

using Halvex::Http::HttpResponseCode::NotModified;
using Halvex::Http::HttpResponseCode::Ok;

static constexpr const char *AbServiceDataStorage = "ab_service_data_storage",
                            *AbTestManifestStorage = "ab_test_manifest_storage";

// The service's data and the last manifest are both kept as JSON texts.
static JsonNode ReadState(const char* path) {
    std::string text = General::DataStateService::Instance()->Get<std::string>(path, "");
    if (text.empty()) return {};
    try {
        return JsonNode::Parse(text);
    } catch (const Engine::FormatError& error) {
        Engine::Log::Error(std::string(path) + ": " + error.what());
        return {};
    }
}
static void WriteState(const char* path, const JsonNode& node) {
    General::DataStateService::Instance()->Set(path, node.Write(), true);
}

std::shared_ptr<AbTestServiceData> AbTestServiceData::Load() {
    auto data = std::make_shared<AbTestServiceData>();
    JsonNode stored = ReadState(AbServiceDataStorage);
    if (const JsonNode* version = stored.Find("ManifestVersion"); version && version->IsText())
        data->version = version->Text();
    if (const JsonNode* manifest = stored.Find("ManifestData")) data->manifest = *manifest;
    return data;
}
void AbTestServiceData::Store() const {
    WriteState(AbServiceDataStorage, JsonNode::Members{{"ManifestVersion", version}, {"ManifestData", manifest}});
}

std::optional<AbTestManifest> AbTestServiceData::ReadManifest() const {
    if (manifest.IsNull() || (manifest.IsObject() && manifest.GetMembers().empty())) return {};
    try {
        return AbTestManifest::FromNode(manifest);
    } catch (const Engine::FormatError& error) {
        Engine::Log::Error(std::string("Failed to parse AB Test manifest. Return default manifest. ") + error.what());
        return AbTestManifest();
    }
}
void AbTestServiceData::WriteManifest(const AbTestManifest& value) {
    version = AbTestManifest::FormatVersion;
    manifest = value.ToNode();
    isModified = true;
}

std::shared_ptr<General::Abstraction::IAbTestManifestInfo> AbTestServiceData::GetManifestInfo() {
    auto own = ReadManifest();
    if (!own) return {};
    auto info = std::make_shared<Info>();
    info->AbTestGroupName = own->AbTestGroupName;
    info->ETag = own->ETag;
    return info;
}

void AbTestClient::Send(const std::string& name, const General::Abstraction::EventParameters& parameters) {
    if (eventLogger) eventLogger->SendEvent(name, parameters);
}

void AbTestClient::SendTestJoinedEvent(const AbTestManifest& manifest, ErrorStatus status) {
    static const char* const descriptions[] = {"",
        "Failed to receive remote manifest due to lack of internet connection.",
        "Failed to receive remote manifest due to timeout.", "Failed to parse AB Test manifest."};
    bool isGood = status == ErrorStatus::None;
    Send("ab_test_join",
        {{"af_param_test", ""},
            {"af_param_group",
                isGood && manifest.AbTestData.IsNull() ? manifest.RemoteConfigAlias() : manifest.AbTestGroupName},
            {"af_param_hc", isGood ? "0" : "1"}, {"af_error_description", descriptions[static_cast<int>(status)]}});
}

bool AbTestClient::MergeManifests(std::optional<AbTestManifest>& local, const std::optional<AbTestManifest>& remote) {
    if (!remote) return false;
    if (!local) {
        local = remote;
        SendTestJoinedEvent(*local, ErrorStatus::None);
        return true;
    }
    bool isGroupKnown = remoteManifestModel->AbTest && remoteManifestModel->AbTest->Data.Find(local->AbTestGroupName);
    if (local->AbTestGroupName != AbTestManifest::DefaultGroupName && !isGroupKnown) {
        local = AbTestManifest();
        Send("ab_test_exit", {});
    }
    std::string before = std::exchange(local->RemoteConfigVersion, remote->RemoteConfigVersion);
    local->RemoteConfigData = remote->RemoteConfigData;
    local->ETag = remote->ETag;
    if (local->RemoteConfigVersion != before) Send("config_change", {{"version", local->RemoteConfigAlias()}});
    return true;
}

Engine::Task<AbTestManifest> AbTestClient::Request(
    std::shared_ptr<AbTestClient> self, std::shared_ptr<AbTestServiceData> data, Engine::CancellationToken token) {
    if (!Engine::Text::EqualIgnoringCase(data->version, AbTestManifest::FormatVersion)) {
        data->version.clear();
        data->manifest = {};
        data->isModified = true;
    }
    std::optional<AbTestManifest> local = data->ReadManifest(), remote;
    ErrorStatus status = ErrorStatus::None;
    Download download;
    try {
        std::optional<std::string> eTag;
        if (local) eTag = local->ETag;
        download = co_await self->DownloadManifestAsync(eTag, token);
        if (download.code == Ok) {
            auto model = AbTestManifestModel::FromNode(JsonNode::Parse(download.text));
            remote = AbTestManifest::From(*model);
            remote->ETag = download.eTag;
            self->remoteManifestModel = model;
        }
    } catch (const Engine::CancelledError&) {
        Engine::Log::Warning("Failed to request AB Test manifest due to timeout. Return default manifest.");
    } catch (...) {
        Engine::Log::Error("[ABTest] An error has occured while parsing ABTest manifest: " +
            Engine::DescribeError(std::current_exception()));
        download.code = Ok;
        status = ErrorStatus::Corrupted;
    }
    if (download.code != Ok)
        status = Engine::Reachability::Current() == Engine::NetworkKind::None ? ErrorStatus::NoInternet
                                                                              : ErrorStatus::TimedOut;

    bool isChanged = self->MergeManifests(local, remote);
    if (!local) {
        local = AbTestManifest();
        self->SendTestJoinedEvent(*local, status);
        isChanged = true;
    }
    if (isChanged) data->WriteManifest(*local);
    // The last good answer stays until there is a better one.
    if (remote) {
        WriteState(AbTestManifestStorage, self->remoteManifestModel->ToNode());
    } else if (download.code == NotModified || status == ErrorStatus::Corrupted) {
        if (JsonNode stored = ReadState(AbTestManifestStorage); stored.IsObject())
            self->remoteManifestModel = AbTestManifestModel::FromNode(stored);
    }
    co_return *local;
}

Engine::Task<AbTestClient::Download> WebApiClient::DownloadManifestAsync(
    std::optional<std::string> eTag, Engine::CancellationToken token) {
    auto request = httpClient.Get(path);
    request->IfNonMatch(eTag);
    auto repeated = std::make_shared<Halvex::Http::UniformRepeater>(request);
    Halvex::Http::HttpResponse response = co_await repeated->SendAsync(token);
    Download download{response.responseCode, response.body, response.ETag().value_or("")};
    co_return download;
}

Engine::Task<AbTestClient::Download> TestApiClient::DownloadManifestAsync(
    std::optional<std::string>, Engine::CancellationToken token) {
    co_await Engine::Delay(std::chrono::seconds(1), token);
    auto asset = Engine::Resources::Load<Engine::TextAsset>(assetPath);
    Download download{400, {}, {}};
    if (asset) {
        download.code = Ok;
        download.text = asset->GetText();
    }
    co_return download;
}

}
