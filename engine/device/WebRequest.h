#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Encoding.h"

namespace Engine {

// Beyond them a request ends as a network error.
struct WebLimits {
    int secondsToConnect = 10;
    int secondsStill = 30;               // in which next to nothing arrives
    std::size_t bytesInMemory = 2 << 20; // of an answer; servers send short texts
    std::size_t bytesInFile = 100 << 20; // of a download
};

// One question to a web server. The transfer goes on by itself once started, also while the main thread sleeps; look at
// IsDone from time to time. Paths of local files work as addresses and answer 200. Answers of any status are results,
// not errors. An error page or a broken transfer never ends up in a download's file, and a download isn't in the body.
class WebRequest {
public:
    static inline WebLimits limits;
    // How many transfers are under way.
    static int Running();

    static WebRequest Get(std::string address);
    static WebRequest Post(std::string address, Bytes content, std::string contentType);
    static WebRequest Download(std::string address, std::filesystem::path file);

    WebRequest() = default;
    void SetHeader(std::string name, std::string value);
    void Start();
    // The request ends as a network error.
    void Abort();
    explicit operator bool() const { return state != nullptr; }

    bool IsDone() const;
    int Status() const; // 0 or below when there was no answer
    bool IsNetworkError() const;
    std::string Error() const;
    const Bytes& Body() const;
    std::string Text() const;
    const std::vector<std::pair<std::string, std::string>>& Headers() const;

private:
    struct State;
    static void Transfer(State& state);
    std::shared_ptr<State> state;
};

}
