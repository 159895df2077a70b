#pragma once

#include <set>

#include "engine/core/DateTime.h"
#include "services/ads/crosspromo/ApiClient.h"

namespace CrossPromo {

// A cached file. One that has been replaced is deleted when nobody uses it any more.
struct ContentFileDescriptor {
    ContentFileDescriptor(std::string path, std::optional<std::string> eTag)
        : path(std::move(path)), eTag(std::move(eTag)) {}
    ~ContentFileDescriptor();
    std::string path;
    std::optional<std::string> eTag;
    bool isReplaced = false;
    // For whoever finds that it is no film or picture: it isn't shown again, and the next run of the game asks for it
    // anew.
    void Delete() const;
};
using ContentFile = std::shared_ptr<ContentFileDescriptor>;

// Keeps pictures and videos of promotions on the disk, also over restarts. A file is fresh for two days; then
// the server is asked whether it has changed. For the main thread.
class ContentProvider : public std::enable_shared_from_this<ContentProvider> {
public:
    static constexpr int FileExpirationDays = 2, FileInUseThresholdDays = 5, AutoSaveMinutes = 5;

    ContentProvider(std::filesystem::path rootPath, std::shared_ptr<ApiClient> apiClient);
    // False when the disk is full or the folder can't be used.
    bool IsReady() const { return isReady; }

    // Empty when there never was such a file. An old one is served when the server doesn't answer.
    Task<ContentFile> RequestFileAsync(const std::string& url, const std::string& extension,
        const std::string& promotionType, CancellationToken token);
    // Writes the index of the files.
    void SaveContext();

private:
    struct Item {
        ContentFile file;
        Engine::DateTime expirationDate, lastUseTime;
        std::shared_ptr<Engine::TaskSource<ContentFile>> download; // while one runs
    };
    static Task<ContentFile> Download(std::shared_ptr<ContentProvider> self, std::string url, std::string extension,
        std::string folder, CancellationToken token);
    void Initialize();
    void LoadContext();
    void PurgeUnused(int days);
    void DeleteFile(const std::string& path) const;

    std::filesystem::path rootPath;
    std::shared_ptr<ApiClient> apiClient;
    std::map<std::string, std::shared_ptr<Item>> cachedItems; // by address
    std::set<std::string> junkFiles; // replaced; what is left of them is deleted at the next start
    Engine::DateTime lastSaveTime = Engine::DateTime::UtcNow();
    bool isReady = false;
};

}
