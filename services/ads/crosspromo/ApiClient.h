#pragma once

#include <chrono>

#include "framework/container/http/DownloadingQueue.h"
#include "services/ads/crosspromo/AdData.h"

namespace CrossPromo {

using Engine::CancellationToken;
using Engine::Task;
using Modules::Halvex::Http::DownloadFileResponse;

ENUMERATION(ConnectionStatus, Disconnected, Connecting, Connected, Disconnecting)

// The way to the server that knows which games are promoted. Connected means that it has answered with a list; until
// then it is asked again and again, with pauses that grow. For the main thread.
class ApiClient : public std::enable_shared_from_this<ApiClient> {
public:
    // Without a name or a secret it asks as a stranger.
    ApiClient(const std::string& endpoint, const std::string& applicationId, const std::string& secretKey);

    Engine::EventOf<ApiClient, std::shared_ptr<const AdSourcesConfiguration>> AdSourcesConfigurationReceived;
    Engine::EventOf<ApiClient, ConnectionStatus> StatusChanged;
    ConnectionStatus Status() const { return status; }
    bool IsReady() const { return status == ConnectionStatus::Connected; }

    // Throws InvalidOperationError while it disconnects.
    void Connect();
    // Stops every download too.
    void Disconnect();
    // Throws InvalidOperationError unless it is connected.
    Task<DownloadFileResponse> DownloadFileAsync(const std::string& url, const std::filesystem::path& path,
        const std::optional<std::string>& eTag, CancellationToken token);
    // Empty when the server refuses, and when somebody else answers in its place.
    Task<std::shared_ptr<const AdSourcesConfiguration>> GetAdSourcesConfigurationAsync(CancellationToken token);

private:
    using Configuration = std::shared_ptr<const AdSourcesConfiguration>;
    static Task<> RunMainCycle(std::shared_ptr<ApiClient> self, CancellationToken token);
    static Task<Configuration> RequestUntilAnswered(std::shared_ptr<ApiClient> self, CancellationToken token);
    static Task<Configuration> Request(std::shared_ptr<ApiClient> self, CancellationToken token);
    static Task<Modules::Halvex::Http::HttpResponse> Ask(std::shared_ptr<ApiClient> self, CancellationToken token);
    static Task<DownloadFileResponse> Download(std::shared_ptr<ApiClient> self, std::string url,
        std::filesystem::path path, std::optional<std::string> eTag, CancellationToken token);
    void SetStatus(ConnectionStatus value);
    void Warn(const std::string& problem); // once, however often the same happens again

    std::shared_ptr<Modules::Halvex::Http::EngineHttpClient> client;
    Modules::Halvex::Http::DownloadingQueue downloadingQueue;
    Engine::CancellationSource mainCycleCancellation;
    ConnectionStatus status = ConnectionStatus::Disconnected;
    std::string lastProblem;
    bool isCycleRunning = false;
};

}
