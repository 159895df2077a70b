#include "services/ads/crosspromo/ContentProvider.h"

#include "engine/core/Errors.h"
#include "engine/core/Guid.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "services/ads/crosspromo/CrossPromoDebug.h"

namespace CrossPromo {

using Engine::DateTime;
namespace Files = Engine::Files;
using std::string;

namespace {

constexpr const char *TempDirectoryName = "temp", *DataDirectoryName = "data", *ContextFileName = "context.json";

// The index as it stands on the disk.
struct StoredFile {
    std::optional<string> Path, ETag;
    DESCRIBE(StoredFile, (), Path, ETag)
};
DESCRIBED(StoredFile)
struct StoredItem {
    std::optional<StoredFile> FileDescriptor;
    DateTime ExpirationDate, LastUseTime;
    DESCRIBE(StoredItem, (), FileDescriptor, ExpirationDate, LastUseTime)
};
DESCRIBED(StoredItem)
struct StoredContext {
    int Version = 1;
    std::map<string, StoredItem> CachedItems;
    std::vector<string> JunkFiles;
    DESCRIBE(StoredContext, (), Version, CachedItems, JunkFiles)
};
DESCRIBED(StoredContext)

}

ContentFileDescriptor::~ContentFileDescriptor() {
    if (isReplaced) Delete();
}

void ContentFileDescriptor::Delete() const {
    std::error_code ignored; // the next start tries again
    std::filesystem::remove(path, ignored);
}

ContentProvider::ContentProvider(std::filesystem::path root, std::shared_ptr<ApiClient> client)
    : rootPath(std::move(root)), apiClient(std::move(client)) {
    for (bool isSecondTry : {false, true}) {
        try {
            Initialize();
            return;
        } catch (const Engine::InputOutputError& error) {
            Engine::Log::Error(
                error.IsDiskFull() ? "Not enough disk space!" : "The files of promotions can't be kept.");
            Engine::Log::Error(error.Message());
            if (!error.IsDiskFull()) return;
            if (!isSecondTry) PurgeUnused(0);
        }
    }
}

void ContentProvider::Initialize() {
    LoadContext();
    Files::DeleteFolder(rootPath / TempDirectoryName);
    for (const string& path : std::exchange(junkFiles, {})) DeleteFile(path);
    PurgeUnused(FileInUseThresholdDays);
    Files::CreateFolder(rootPath / DataDirectoryName);
    Files::CreateFolder(rootPath / TempDirectoryName);
    isReady = true;
}

void ContentProvider::LoadContext() {
    cachedItems.clear();
    junkFiles.clear();
    try {
        auto node = Engine::JsonNode::Parse(Files::ReadText(rootPath / ContextFileName));
        if (!node.IsObject()) throw Engine::FormatError("The index is no object.");
        auto stored = Engine::Json::FromNode<StoredContext>(node);
        for (const auto& [url, item] : stored.CachedItems) {
            auto& cached = *(cachedItems[url] = std::make_shared<Item>());
            if (item.FileDescriptor && item.FileDescriptor->Path)
                cached.file =
                    std::make_shared<ContentFileDescriptor>(*item.FileDescriptor->Path, item.FileDescriptor->ETag);
            cached.expirationDate = item.ExpirationDate;
            cached.lastUseTime = item.LastUseTime;
        }
        junkFiles.insert(stored.JunkFiles.begin(), stored.JunkFiles.end());
    } catch (const Engine::Error& error) {
        if (Files::Exists(rootPath / ContextFileName))
            CrossPromoDebug::Warn(CrossPromoDebug::Tags::ContentProvider, error.Message());
        // Without its index nobody knows what the files are.
        cachedItems.clear();
        Files::DeleteFolder(rootPath);
    }
}

// Whatever the index says, only files of the cache are deleted.
void ContentProvider::DeleteFile(const string& path) const {
    auto inside = std::filesystem::path(path).lexically_normal().lexically_relative(
        (rootPath / DataDirectoryName).lexically_normal());
    if (!inside.empty() && *inside.begin() != ".." && *inside.begin() != ".") Files::Delete(path);
}

void ContentProvider::PurgeUnused(int days) {
    DateTime now = DateTime::UtcNow();
    std::erase_if(cachedItems, [&](const auto& entry) {
        const Item& item = *entry.second;
        bool isMissing = item.file && !Files::Exists(item.file->path);
        if (!isMissing && (now - item.lastUseTime).TotalDays() <= days) return false;
        if (item.file) DeleteFile(item.file->path);
        return true;
    });
}

void ContentProvider::SaveContext() {
    StoredContext stored;
    for (const auto& [url, item] : cachedItems) {
        StoredItem& copy = stored.CachedItems[url];
        if (item->file) copy.FileDescriptor = StoredFile{item->file->path, item->file->eTag};
        copy.ExpirationDate = item->expirationDate;
        copy.LastUseTime = item->lastUseTime;
    }
    stored.JunkFiles.assign(junkFiles.begin(), junkFiles.end());
    Files::WriteSafely(rootPath / ContextFileName, Engine::Json::Write(stored));
    lastSaveTime = DateTime::UtcNow();
}

Task<ContentFile> ContentProvider::RequestFileAsync(
    const string& url, const string& extension, const string& promotionType, CancellationToken token) {
    DateTime now = DateTime::UtcNow();
    auto& item = cachedItems[url];
    if (!item) item = std::make_shared<Item>(Item{{}, now.AddDays(FileExpirationDays), now});
    bool isFresh = item->file && now <= item->expirationDate;
    CrossPromoDebug::Log(CrossPromoDebug::Tags::ContentProvider,
        url + " requested cache item with status: " +
            (item->download      ? "Downloading"
                    : isFresh    ? "Ready"
                    : item->file ? "Expired"
                                 : "Empty"));
    if (item->download) return item->download->GetTask();
    if (isFresh) {
        item->lastUseTime = now;
        if ((now - lastSaveTime).TotalMinutes() >= AutoSaveMinutes) SaveContext();
        return Task<ContentFile>::From(item->file);
    }
    item->download = std::make_shared<Engine::TaskSource<ContentFile>>();
    Task<ContentFile> task = item->download->GetTask();
    Download(shared_from_this(), url, extension, promotionType, token).Forget();
    return task;
}

Task<ContentFile> ContentProvider::Download(std::shared_ptr<ContentProvider> self, string url, string extension,
    string promotionType, CancellationToken token) {
    std::shared_ptr<Item> item = self->cachedItems[url];
    auto download = item->download;
    try {
        string name = Engine::Guid::New().ToText() + (extension.empty() ? "" : "." + extension);
        Files::Path temporary = self->rootPath / TempDirectoryName / name,
                    folder = self->rootPath / DataDirectoryName / promotionType / extension;
        auto eTag = item->file ? item->file->eTag : std::nullopt;
        DownloadFileResponse response = co_await self->apiClient->DownloadFileAsync(url, temporary, eTag, token);
        CrossPromoDebug::Log(CrossPromoDebug::Tags::ContentProvider,
            "URL: '" + url + "' downloading complete with code " + std::to_string(response.responseCode));

        DateTime now = DateTime::UtcNow();
        if (response.responseCode == 200) {
            Files::CreateFolder(folder);
            Files::Move(temporary, folder / name);
            if (item->file) {
                item->file->isReplaced = true;
                if (item->file.use_count() > 1) self->junkFiles.insert(item->file->path);
            }
            item->file = std::make_shared<ContentFileDescriptor>((folder / name).string(), response.eTag);
        }
        if (response.responseCode == 200 || response.responseCode == 304)
            item->expirationDate = now.AddDays(FileExpirationDays);
        else
            CrossPromoDebug::Warn(CrossPromoDebug::Tags::ContentProvider,
                "The server has answered " + std::to_string(response.responseCode) + " for " + url);
        item->lastUseTime = now;
        item->download.reset();
        self->SaveContext();
        download->TrySet(item->file);
    } catch (const Engine::CancelledError&) {
        CrossPromoDebug::Log(CrossPromoDebug::Tags::ContentProvider, "URL: '" + url + "' downloading canceled.");
        item->download.reset();
        download->TryCancel();
    } catch (...) {
        CrossPromoDebug::Log(CrossPromoDebug::Tags::ContentProvider, "URL: '" + url + "' downloading aborted.");
        item->download.reset();
        download->TrySetError(std::current_exception());
    }
    co_return item->file;
}

}
