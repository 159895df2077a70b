#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Task.h"
#include "engine/device/WebRequest.h"

namespace Modules::Halvex::Http {

// Names with values, in the order in which they were first set. Headers are found whatever their case, parameters
// aren't.
class HttpTable {
public:
    explicit HttpTable(bool ignoresCase = true) : ignoresCase(ignoresCase) {}
    const std::string* Find(std::string_view name) const;
    void Set(std::string name, std::string value);
    void Remove(std::string_view name);
    bool IsEmpty() const { return entries.empty(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

private:
    bool IsSame(std::string_view a, std::string_view b) const;
    std::vector<std::pair<std::string, std::string>> entries;
    bool ignoresCase;
};

using Engine::CancellationToken;
using Engine::Task;

namespace HttpResponseCode {
inline constexpr int Ok = 200, NotModified = 304, BadRequest = 400;
}

// What a server has answered. A code of 0 or below means that nobody answered.
struct HttpResponse {
    int responseCode = 0;
    HttpTable headers;
    std::string body;
    std::filesystem::path outputPath; // of a download

    std::optional<std::string> GetHeader(std::string_view key) const;
    // The answer's ETag, without the quotes around it and the mark of a weak one.
    std::optional<std::string> ETag() const { return GetHeader("ETag"); }
};

// Something that can be sent: a request, or a policy around another operation. Error codes of a server are answers; the
// task fails only when it is cancelled or can't be sent at all.
class IHttpOperation : public Engine::Interface {
public:
    virtual Task<HttpResponse> SendAsync(CancellationToken token = {}) = 0;
};
using HttpOperation = std::shared_ptr<IHttpOperation>;

class EngineHttpClient;

class HttpRequest : public IHttpOperation, public std::enable_shared_from_this<HttpRequest> {
public:
    enum class Kind { Get, Post, DownloadFile };
    HttpRequest(std::shared_ptr<HttpTable> headers, std::string endpoint, Kind kind, std::string url)
        : headers(std::move(headers)), endpoint(std::move(endpoint)), kind(kind), url(std::move(url)) {}

    const std::string& Url() const { return url; }
    std::optional<std::string> GetHeader(std::string_view key) const;
    // A missing value leaves the one before, here and in SetParameter.
    // A header stays with the client and goes out with its later requests too, except for the condition of this one and
    // the login for another server.
    HttpRequest& SetHeader(const std::string& key, const std::optional<std::string>& value);
    // Sends the client's login with this request wherever it goes, also to another server.
    HttpRequest& UseAuthorizationHeader();
    std::optional<std::string> GetParameter(std::string_view key) const;
    HttpRequest& SetParameter(const std::string& key, const std::optional<std::string>& value);
    HttpRequest& SetParameter(const std::string& key, std::int64_t value) {
        return SetParameter(key, std::to_string(value));
    }
    // Asks only for what has changed since this ETag. A download without an ETag is asked for in any case.
    HttpRequest& IfNonMatch(const std::optional<std::string>& eTag);

    std::string postData;
    std::filesystem::path outputPath;

    // Every call is a new transfer, so a request can be sent again.
    Task<HttpResponse> SendAsync(CancellationToken token = {}) override;

private:
    static Task<HttpResponse> Transfer(std::shared_ptr<HttpRequest> self, CancellationToken token);
    Engine::WebRequest Build() const;
    std::string UrlWithParameters() const;
    // A login for another server than the client's.
    bool IsForeignLogin(std::string_view header) const;

    std::shared_ptr<HttpTable> headers;
    HttpTable ownHeaders, parameters{false};
    std::string endpoint;
    Kind kind;
    std::string url;
};

// Asks one server. Addresses that start with "/" are below its endpoint, others are taken as they are; the client's
// login goes to the endpoint's own server only.
class EngineHttpClient {
public:
    explicit EngineHttpClient(std::string endpoint);
    const std::string& Endpoint() const { return endpoint; }

    std::optional<std::string> GetHeader(std::string_view key) const;
    void SetHeader(const std::string& key, const std::string& value) { headers->Set(key, value); }
    // The token is "name:password" in Base64.
    void SetBasicAuthorizationToken(const std::string& token) { SetHeader("Authorization", "Basic " + token); }

    std::shared_ptr<HttpRequest> Get(const std::string& url) { return Make(HttpRequest::Kind::Get, url); }
    std::shared_ptr<HttpRequest> Post(const std::string& url, std::string postData);
    std::shared_ptr<HttpRequest> DownloadFile(const std::string& url, std::filesystem::path outputPath);

private:
    std::shared_ptr<HttpRequest> Make(HttpRequest::Kind kind, const std::string& url) const;
    std::string endpoint;
    std::shared_ptr<HttpTable> headers = std::make_shared<HttpTable>();
};

}
