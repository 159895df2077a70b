#include "framework/container/http/HttpClient.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"

namespace Modules::Halvex::Http {

bool HttpTable::IsSame(std::string_view a, std::string_view b) const {
    return ignoresCase ? Engine::Text::EqualIgnoringCase(a, b) : a == b;
}

const std::string* HttpTable::Find(std::string_view name) const {
    for (const auto& [known, value] : entries)
        if (IsSame(known, name)) return &value;
    return nullptr;
}

void HttpTable::Set(std::string name, std::string value) {
    for (auto& [known, old] : entries)
        if (IsSame(known, name)) return void(old = std::move(value));
    entries.emplace_back(std::move(name), std::move(value));
}

void HttpTable::Remove(std::string_view name) {
    std::erase_if(entries, [&](const auto& entry) { return IsSame(entry.first, name); });
}

namespace {

std::optional<std::string> ValueOf(const std::string* found) { return found ? std::optional(*found) : std::nullopt; }

// The part of an address that names the server: "https://host:port".
std::string OriginOf(const std::string& address) {
    auto start = address.find("://");
    if (start == std::string::npos) return {};
    return Engine::Text::ToLower(address.substr(0, address.find_first_of("/?#", start + 3)));
}

void CheckKey(const std::string& key) {
    if (key.empty()) throw Engine::ArgumentNullError("key");
}

}

std::optional<std::string> HttpResponse::GetHeader(std::string_view key) const { return ValueOf(headers.Find(key)); }

std::optional<std::string> HttpRequest::GetHeader(std::string_view key) const {
    const std::string* own = ownHeaders.Find(key);
    return ValueOf(own ? own : headers->Find(key));
}

bool HttpRequest::IsForeignLogin(std::string_view header) const {
    return Engine::Text::EqualIgnoringCase(header, "Authorization") && OriginOf(url) != OriginOf(endpoint);
}

HttpRequest& HttpRequest::SetHeader(const std::string& key, const std::optional<std::string>& value) {
    CheckKey(key);
    bool isOwn = Engine::Text::EqualIgnoringCase(key, "If-None-Match") || IsForeignLogin(key) || ownHeaders.Find(key);
    if (value) (isOwn ? ownHeaders : *headers).Set(key, *value);
    return *this;
}

HttpRequest& HttpRequest::UseAuthorizationHeader() {
    const std::string* login = headers->Find("Authorization");
    if (login && !login->empty()) ownHeaders.Set("Authorization", *login);
    return *this;
}

std::optional<std::string> HttpRequest::GetParameter(std::string_view key) const {
    return ValueOf(parameters.Find(key));
}

HttpRequest& HttpRequest::SetParameter(const std::string& key, const std::optional<std::string>& value) {
    CheckKey(key);
    if (value) parameters.Set(key, *value);
    return *this;
}

HttpRequest& HttpRequest::IfNonMatch(const std::optional<std::string>& eTag) {
    if (kind == Kind::DownloadFile && !eTag) return *this;
    return SetHeader("If-None-Match", "\"" + eTag.value_or("") + "\"");
}

std::string HttpRequest::UrlWithParameters() const {
    std::string result = url;
    char joint = url.find('?') == std::string::npos ? '?' : '&';
    using Engine::Encoding::ToAddressPart;
    for (const auto& [key, value] : parameters) {
        result += joint + ToAddressPart(key) + "=" + ToAddressPart(value);
        joint = '&';
    }
    return result;
}

Engine::WebRequest HttpRequest::Build() const {
    std::string address = UrlWithParameters();
    Engine::WebRequest request;
    if (kind == Kind::Get) request = Engine::WebRequest::Get(address);
    if (kind == Kind::DownloadFile) request = Engine::WebRequest::Download(address, outputPath);
    if (kind == Kind::Post)
        request = Engine::WebRequest::Post(
            address, {postData.begin(), postData.end()}, GetHeader("Content-Type").value_or("application/json"));
    for (const auto& [name, value] : *headers) {
        if (IsForeignLogin(name)) continue;
        if (kind == Kind::Post && Engine::Text::EqualIgnoringCase(name, "Content-Type")) continue;
        request.SetHeader(name, value);
    }
    for (const auto& [name, value] : ownHeaders) request.SetHeader(name, value);
    return request;
}

Task<HttpResponse> HttpRequest::SendAsync(CancellationToken token) { return Transfer(shared_from_this(), token); }

Task<HttpResponse> HttpRequest::Transfer(std::shared_ptr<HttpRequest> self, CancellationToken token) {
    Engine::WebRequest request = self->Build();
    struct AbortUnlessTaken {
        Engine::WebRequest& request;
        bool isTaken = false;
        ~AbortUnlessTaken() {
            if (!isTaken) request.Abort();
        }
    } answer{request};
    request.Start();
    while (!request.IsDone()) {
        co_await Engine::Delay(std::chrono::milliseconds(100), token);
    }
    answer.isTaken = true;
    if (request.IsNetworkError()) Engine::Log::Error("Network exception");
    HttpResponse response;
    response.responseCode = request.Status();
    for (const auto& [name, value] : request.Headers()) response.headers.Set(name, value);
    if (auto eTag = response.ETag()) {
        if (eTag->starts_with("W/")) eTag->erase(0, 2); // servers don't tell a weak one from a strong one here
        auto first = eTag->find_first_not_of('"'), last = eTag->find_last_not_of('"');
        response.headers.Set("ETag", first == std::string::npos ? "" : eTag->substr(first, last - first + 1));
    }
    if (self->kind == Kind::DownloadFile)
        response.outputPath = self->outputPath;
    else
        response.body = request.Text();
    co_return response;
}

EngineHttpClient::EngineHttpClient(std::string value) : endpoint(std::move(value)) {
    endpoint.erase(endpoint.find_last_not_of('/') + 1);
}

std::optional<std::string> EngineHttpClient::GetHeader(std::string_view key) const {
    return ValueOf(headers->Find(key));
}

std::shared_ptr<HttpRequest> EngineHttpClient::Make(HttpRequest::Kind kind, const std::string& url) const {
    if (url.empty()) throw Engine::ArgumentError("An address can't be empty.", "url");
    return std::make_shared<HttpRequest>(headers, endpoint, kind, url[0] == '/' ? endpoint + url : url);
}

std::shared_ptr<HttpRequest> EngineHttpClient::Post(const std::string& url, std::string postData) {
    auto request = Make(HttpRequest::Kind::Post, url);
    request->postData = std::move(postData);
    return request;
}

std::shared_ptr<HttpRequest> EngineHttpClient::DownloadFile(const std::string& url, std::filesystem::path outputPath) {
    auto request = Make(HttpRequest::Kind::DownloadFile, url);
    request->outputPath = std::move(outputPath);
    return request;
}

}
