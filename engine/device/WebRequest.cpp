/*
 * Carries out web requests on threads of their own, with libcurl loaded at run time. A request is
 * described first, then Start hands its shared State to a detached thread, which runs Transfer and
 * at last sets isDone. Until then the accessors give neutral values, because the thread fills the
 * State without a lock. Transfer reads local addresses straight from disk and passes web addresses
 * to libcurl, whose callbacks fill the body, the file and the reply headers. Abort may come at any
 * moment, so it talks to the thread through atomics alone.
 */
#include "engine/device/WebRequest.h"

#include <atomic>
#include <curl/curl.h>
#include <dlfcn.h>
#include <optional>
#include <thread>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/device/Files.h"
#include "engine/device/Reachability.h"

namespace Engine {

// Shared by the WebRequest and its running thread, so it lives on when the request is dropped in
// the middle of a transfer.
struct WebRequest::State {
    std::string address, contentType;
    bool isPost = false;
    Bytes content;
    std::filesystem::path file;
    std::vector<std::pair<std::string, std::string>> headers;

    // hasFile is set after a download's file is complete, so DropAborted deletes nothing that this
    // request hasn't written.
    std::atomic<bool> isStarted = false, isDone = false, isAborted = false, hasFile = false;
    int status = 0;
    bool isNetworkError = false;
    std::string error;
    Bytes body;
    std::vector<std::pair<std::string, std::string>> replyHeaders;

    // Leaves the reply headers as they are, so those of a broken transfer can still be read. A
    // status such as 404 doesn't come through here, as it counts as an answer.
    void Fail(std::string what) {
        status = 0;
        isNetworkError = true;
        error = std::move(what);
        body.clear();
    }
    // An aborted download leaves no file. The transfer and Abort both ask, since either may come last.
    void DropAborted() {
        std::error_code ignored;
        // The exchange lets just one of two simultaneous callers remove the file.
        if (isAborted && hasFile.exchange(false)) std::filesystem::remove(file, ignored);
    }
};

namespace {

// libcurl brings some thirty other libraries, so it is opened when the first request goes out.
class WebLibrary {
    // Must stay the first member: the function pointers below are initialized in order of
    // declaration and look themselves up in it.
    void* opened = dlopen("libcurl.so.4", RTLD_NOW);

    template <class Function> Function* Find(const char* name) const {
        // With no library opened the lookup is skipped, so dlerror still tells why dlopen failed.
        if (void* found = opened ? dlsym(opened, name) : nullptr) return reinterpret_cast<Function*>(found);
        throw Error(dlerror());
    }
    // Runs after all pointers below are found, and once, since Get keeps a single instance.
    WebLibrary() { Find<decltype(curl_global_init)>("curl_global_init")(CURL_GLOBAL_DEFAULT); }

public:
#define FUNCTION(name) decltype(curl_##name)* const name = Find<decltype(curl_##name)>("curl_" #name)
    FUNCTION(easy_init);
    FUNCTION(easy_cleanup);
    FUNCTION(easy_setopt);
    FUNCTION(easy_getinfo);
    FUNCTION(easy_perform);
    FUNCTION(easy_strerror);
    FUNCTION(slist_append);
    FUNCTION(slist_free_all);
#undef FUNCTION

    // Throws when there is none.
    static const WebLibrary& Get() {
        // Initialization of a local static is safe among threads. If the constructor throws, the
        // next request tries again.
        static const WebLibrary library;
        return library;
    }
};

// Takes what a server sends: a good answer to a download into its file, all else into memory.
struct Receiver {
    CURL* curl;
    Bytes& body;
    std::filesystem::path wanted;
    std::optional<Files::Draft> file;
    std::size_t written = 0;
    std::string problem;

    // Called for each piece of the answer. False makes TakeBody report 0 bytes taken, upon which
    // libcurl breaks off the transfer.
    bool Take(const char* data, std::size_t size) {
        long status = 0;
        // The status is known by now, as headers come before the body. Without a wanted file it
        // stays 0, and 0 / 100 isn't 2, so the piece goes to memory.
        if (!wanted.empty()) WebLibrary::Get().easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
        bool goesToFile = status / 100 == 2;
        written += size;
        // Counts the whole answer and not the piece. A 404 page in reply to a download falls under
        // the smaller limit for memory.
        if (written > (goesToFile ? WebRequest::limits.bytesInFile : WebRequest::limits.bytesInMemory)) {
            problem = "The answer is too large";
            return false;
        }
        if (!goesToFile) {
            body.insert(body.end(), data, data + size);
            return true;
        }
        // An exception must not travel through libcurl's C code, so it is kept as text for
        // Transfer to report.
        try {
            Open().Write({reinterpret_cast<const std::uint8_t*>(data), size});
        } catch (const Error& error) {
            problem = error.what();
        }
        return problem.empty();
    }
    // An empty answer makes an empty file, too.
    Files::Draft& Open() { return file ? *file : file.emplace(wanted); }
};

std::size_t TakeBody(char* data, std::size_t, std::size_t size, void* receiver) {
    return static_cast<Receiver*>(receiver)->Take(data, size) ? size : 0;
}

std::size_t TakeHeader(char* data, std::size_t, std::size_t size, void* headers) {
    auto& list = *static_cast<std::vector<std::pair<std::string, std::string>>*>(headers);
    // The line isn't terminated by a zero, so its length has to come along.
    std::string_view line(data, size);
    if (line.starts_with("HTTP/")) list.clear(); // a redirection's own headers don't count
    if (auto colon = line.find(':'); colon != std::string_view::npos)
        list.emplace_back(Text::Trim(line.substr(0, colon)), Text::Trim(line.substr(colon + 1)));
    return size;
}

// Anything but 0 tells libcurl to stop, so a true isAborted ends the transfer from within.
int LookAborted(void* isAborted, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    return *static_cast<std::atomic<bool>*>(isAborted);
}

}

WebRequest WebRequest::Get(std::string address) {
    WebRequest request;
    request.state = std::make_shared<State>();
    request.state->address = std::move(address);
    return request;
}

WebRequest WebRequest::Post(std::string address, Bytes content, std::string contentType) {
    WebRequest request = Get(std::move(address));
    request.state->isPost = true;
    request.state->content = std::move(content);
    request.state->contentType = std::move(contentType);
    return request;
}

WebRequest WebRequest::Download(std::string address, std::filesystem::path file) {
    WebRequest request = Get(std::move(address));
    request.state->file = std::move(file);
    return request;
}

// Call it before Start, because the transfer's thread reads the list without a lock. A name that
// is already there, in whatever case, gets the new value and keeps its old spelling.
void WebRequest::SetHeader(std::string name, std::string value) {
    // A line break would let a value add headers of its own.
    if ((name + value).find_first_of("\r\n") != std::string::npos)
        throw ArgumentError("A header can't hold line breaks.", "value");
    for (auto& [known, old] : state->headers)
        if (Text::EqualIgnoringCase(known, name)) return void(old = std::move(value));
    state->headers.emplace_back(std::move(name), std::move(value));
}

static std::atomic<int> running = 0;

int WebRequest::Running() { return running; }

void WebRequest::Start() {
    // A second Start does nothing, so a request is sent once at most.
    if (state->isStarted.exchange(true)) return;
    // Counted before the thread exists, so Running includes the request as soon as Start returns.
    running++;
    // The copied pointer keeps the State alive for the detached thread.
    std::thread([state = state] {
        try {
            Transfer(*state);
        } catch (...) {
            // An exception that left the thread would end the whole program.
            state->Fail(DescribeError(std::current_exception()));
        }
        // Has to follow every other write to the State, since readers take it as leave to look at
        // the rest.
        state->isDone = true;
        running--;
    }).detach();
}

void WebRequest::Transfer(State& state) {
    bool isWeb = state.address.starts_with("http://") || state.address.starts_with("https://");
    // libcurl gets the address as a C string, which would end at the zero.
    if (state.address.find('\0') != std::string::npos) return state.Fail("Malformed address");
    if (!isWeb) {
        std::string_view path = state.address;
        if (path.starts_with("jar:")) path.remove_prefix(4); // inside the installed package
        if (path.starts_with("file://")) path.remove_prefix(7);
        if (path.find("://") != std::string_view::npos) return state.Fail("Unknown kind of address");
        state.body = Files::Read(path);
        state.status = 200;
        if (!state.file.empty()) {
            // The exchange empties the body, as a download's content belongs in its file alone.
            Files::WriteSafely(state.file, std::exchange(state.body, {}));
            state.hasFile = true;
        }
    } else if (Reachability::Current() == NetworkKind::None && state.address.find("//127.0.0.1") == std::string::npos &&
        state.address.find("//localhost") == std::string::npos) {
        // Fails at once instead of waiting for the connection to time out. The device's own
        // addresses need no network and are let through.
        return state.Fail("Cannot connect to destination host");
    } else {
        const WebLibrary& library = WebLibrary::Get();
        std::unique_ptr<CURL, void (*)(CURL*)> curl(library.easy_init(), library.easy_cleanup);
        if (!curl) return state.Fail("Out of memory");
        // The option's value goes through a variadic C function, which converts nothing. Each one
        // must have the exact type libcurl expects, hence 1L and the casts.
        auto set = [&](CURLoption option, auto value) { library.easy_setopt(curl.get(), option, value); };
        curl_slist* lines = nullptr;
        auto addLine = [&](const std::string& name, const std::string& value) {
            // libcurl takes "Name:" as an order to leave the header out; "Name;" sends it with an
            // empty value. The text is copied into the list, so a temporary will do.
            lines = library.slist_append(lines, value.empty() ? (name + ";").c_str() : (name + ": " + value).c_str());
        };
        for (const auto& [name, value] : state.headers) addLine(name, value);
        if (state.isPost) {
            if (!state.contentType.empty()) addLine("Content-Type", state.contentType);
            lines = library.slist_append(lines, "Expect:"); // leaves it out, since some servers wait for it in vain
            set(CURLOPT_POST, 1L);
            set(CURLOPT_POSTFIELDS, state.content.data());
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(state.content.size()));
        }
        // Takes over the finished list, which libcurl only borrows and which must outlast the
        // transfer.
        std::unique_ptr<curl_slist, void (*)(curl_slist*)> ownedLines(lines, library.slist_free_all);
        char problem[CURL_ERROR_SIZE] = "";
        Receiver receiver{curl.get(), state.body, state.file, {}, 0, {}};
        set(CURLOPT_URL, state.address.c_str());
        set(CURLOPT_HTTPHEADER, lines);
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, 10L);
        // What began in secret doesn't go on in the open.
        set(CURLOPT_REDIR_PROTOCOLS_STR, state.address.starts_with("https:") ? "https" : "http,https");
        set(CURLOPT_CONNECTTIMEOUT, static_cast<long>(limits.secondsToConnect));
        set(CURLOPT_LOW_SPEED_LIMIT, 100L);
        set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(limits.secondsStill));
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_ACCEPT_ENCODING, "");
        set(CURLOPT_ERRORBUFFER, problem);
        set(CURLOPT_WRITEFUNCTION, &TakeBody);
        set(CURLOPT_WRITEDATA, &receiver);
        set(CURLOPT_HEADERFUNCTION, &TakeHeader);
        set(CURLOPT_HEADERDATA, &state.replyHeaders);
        set(CURLOPT_XFERINFOFUNCTION, &LookAborted);
        set(CURLOPT_XFERINFODATA, &state.isAborted);
        set(CURLOPT_NOPROGRESS, 0L);
        // Blocks this thread until the end and runs the callbacks on it, so the Receiver needs no
        // lock.
        CURLcode result = library.easy_perform(curl.get());
        long status = 0;
        library.easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
        state.status = static_cast<int>(status);
        // Comes before the result, which would only say that writing failed.
        if (!receiver.problem.empty()) return state.Fail(receiver.problem);
        if (result != CURLE_OK) return state.Fail(*problem ? problem : library.easy_strerror(result));
        if (state.isAborted) return state.Fail("Request aborted");
        if (!state.file.empty() && state.status / 100 == 2) {
            // Only a complete and good answer gets here. Open makes the draft if no piece has
            // arrived.
            receiver.Open().Finish();
            state.hasFile = true;
        }
        // The body stays readable, and IsNetworkError stays false.
        if (state.status >= 400) state.error = "HTTP/1.1 " + std::to_string(state.status);
    }
    // Catches an Abort that came after the last look at the flag but before hasFile was set.
    state.DropAborted();
    if (state.isAborted) return state.Fail("Request aborted");
}

void WebRequest::Abort() {
    if (!state) return;
    // Must precede DropAborted. Transfer sets hasFile before it looks at isAborted, so whichever
    // side comes last sees both and removes the file.
    state->isAborted = true;
    state->DropAborted();
}

bool WebRequest::IsDone() const { return state && state->isDone; }
int WebRequest::Status() const { return IsDone() ? state->status : 0; }
bool WebRequest::IsNetworkError() const { return IsDone() && state->isNetworkError; }
std::string WebRequest::Error() const { return IsDone() ? state->error : ""; }
// The reference points into the State, so it holds only as long as a request still shares it.
const Bytes& WebRequest::Body() const {
    static const Bytes none;
    return IsDone() ? state->body : none;
}
std::string WebRequest::Text() const { return {Body().begin(), Body().end()}; }

const std::vector<std::pair<std::string, std::string>>& WebRequest::Headers() const {
    static const std::vector<std::pair<std::string, std::string>> none;
    return IsDone() ? state->replyHeaders : none;
}

}
