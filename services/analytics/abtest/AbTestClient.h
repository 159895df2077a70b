#pragma once

#include "engine/core/Task.h"
#include "framework/container/http/HttpClient.h"
#include "framework/general/abstraction/Analytics.h"
#include "services/analytics/abtest/AbTestManifest.h"

namespace Modules::AbTest {

// What the device keeps of the tests between two runs.
struct AbTestServiceData : General::Abstraction::IAbTestServiceData {
    // The manifest's group and ETag.
    struct Info : General::Abstraction::IAbTestManifestInfo {};
    std::string version;
    JsonNode manifest;
    bool isModified = false;

    std::string ManifestVersion() const override { return version; }
    void SetManifestVersion(std::string value) override { version = std::move(value); }
    JsonNode ManifestData() const override { return manifest; }
    void SetManifestData(JsonNode value) override { manifest = std::move(value); }
    bool IsModified() const override { return isModified; }
    void SetModified() override { isModified = true; }
    std::shared_ptr<General::Abstraction::IAbTestManifestInfo> GetManifestInfo() override;
    // The whole manifest; nothing when there is none. One that can't be read counts as the default manifest.
    std::optional<AbTestManifest> ReadManifest() const;
    void WriteManifest(const AbTestManifest& value);

    static std::shared_ptr<AbTestServiceData> Load();
    void Store() const;
};

// Asks for the newest manifest and joins it with the player's own: a group once drawn stays as long as the server knows
// it.
class AbTestClient : public std::enable_shared_from_this<AbTestClient> {
public:
    explicit AbTestClient(std::shared_ptr<General::Abstraction::IEventLogger> eventLogger)
        : eventLogger(std::move(eventLogger)) {}
    virtual ~AbTestClient() = default;

    // Answers the manifest that holds from now on. Cancelling the token ends the wait for the server; it never fails.
    Engine::Task<AbTestManifest> RequestAbTestManifestAsync(
        std::shared_ptr<AbTestServiceData> data, Engine::CancellationToken token) {
        return Request(shared_from_this(), std::move(data), token);
    }
    // The manifest as the server sent it last.
    std::shared_ptr<AbTestManifestModel> RemoteManifestModel() const { return remoteManifestModel; }

protected:
    struct Download {
        int code = 0;
        std::string text; // empty unless the answer was good
        std::string eTag;
    };
    virtual Engine::Task<Download> DownloadManifestAsync(
        std::optional<std::string> eTag, Engine::CancellationToken token) = 0;

private:
    enum class ErrorStatus { None, NoInternet, TimedOut, Corrupted };
    static Engine::Task<AbTestManifest> Request(
        std::shared_ptr<AbTestClient> self, std::shared_ptr<AbTestServiceData> data, Engine::CancellationToken token);
    bool MergeManifests(std::optional<AbTestManifest>& local, const std::optional<AbTestManifest>& remote);
    void SendTestJoinedEvent(const AbTestManifest& manifest, ErrorStatus status);
    void Send(const std::string& name, const General::Abstraction::EventParameters& parameters);

    std::shared_ptr<General::Abstraction::IEventLogger> eventLogger;
    std::shared_ptr<AbTestManifestModel> remoteManifestModel;
};

class WebApiClient : public AbTestClient {
public:
    // `path` is relative to the endpoint.
    WebApiClient(
        std::shared_ptr<General::Abstraction::IEventLogger> eventLogger, const std::string& endpoint, std::string path)
        : AbTestClient(std::move(eventLogger)), httpClient(endpoint), path(std::move(path)) {}

protected:
    Engine::Task<Download> DownloadManifestAsync(
        std::optional<std::string> eTag, Engine::CancellationToken token) override;

private:
    Halvex::Http::EngineHttpClient httpClient;
    std::string path;
};

// Reads a manifest among the game's own resources, after a second.
class TestApiClient : public AbTestClient {
public:
    explicit TestApiClient(
        std::shared_ptr<General::Abstraction::IEventLogger> eventLogger, std::string assetPath = "ab_manifest_test")
        : AbTestClient(std::move(eventLogger)), assetPath(std::move(assetPath)) {}

protected:
    Engine::Task<Download> DownloadManifestAsync(
        std::optional<std::string> eTag, Engine::CancellationToken token) override;

private:
    std::string assetPath;
};

}
