#include "engine/device/KeptFile.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Workers.h"
#include "engine/device/Application.h"

namespace Engine {

using Files::Path;

struct KeptFile::State : std::enable_shared_from_this<State> {
    Path path, previous;
    bool hadFolder = false;
    std::atomic<Trouble> trouble = Trouble::None;

    std::mutex disk; // held while the disk works
    bool isKnown = false, isWhole = false, isUnreadable = false;

    std::mutex lock; // guards what follows, and never waits for the disk
    std::optional<Bytes> waiting;
    bool isSaved = true, isRetrying = false;

    Found Read(const std::function<void(Bytes)>& take);
    void Replace(const Bytes& content);
    bool Finish();
};

namespace {

// Never destroyed: the last save may come after every static.
struct KeptFiles {
    std::mutex lock;
    std::map<Path, std::shared_ptr<void>> states;
};
KeptFiles& AllKept() {
    static auto& files = *new KeptFiles;
    return files;
}

// The last line: a comment for readers of JSON, and behind the end for those of BSON.
constexpr std::string_view SumStart = "\n// sha1 ";
constexpr std::size_t SumSize = SumStart.size() + 40 + 1;

std::string SumOf(std::span<const std::uint8_t> content) {
    return std::string(SumStart) + Digest::ToHexadecimal(Digest::Sha1Bytes(content)) + "\n";
}

// Files of earlier versions have no checksum; whether they are whole is for their readers to say.
Bytes WithoutSum(Bytes bytes, const Path& path) {
    if (bytes.size() < SumSize) return bytes;
    std::string_view sum(reinterpret_cast<const char*>(bytes.data() + bytes.size() - SumSize), SumSize);
    if (!sum.starts_with(SumStart)) return bytes;
    if (sum != SumOf(std::span(bytes).first(bytes.size() - SumSize)))
        throw FormatError("'" + path.string() + "' doesn't fit its checksum.");
    bytes.resize(bytes.size() - SumSize);
    return bytes;
}

enum class Outcome { Missing, Taken, Damaged, Unreadable };

Outcome ReadOne(const Path& path, const std::function<void(Bytes)>& take) {
    Bytes bytes;
    for (int attempt = 1;; attempt++) {
        try {
            bytes = Files::Read(path);
            break;
        } catch (const FileNotFoundError&) {
            return Outcome::Missing;
        } catch (...) {
            if (attempt == 5) {
                Log::Exception(std::current_exception(), "Failed to load file '" + path.string() + "'");
                return Outcome::Unreadable;
            }
        }
        // A moment later there may be a free handle again.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    try {
        take(WithoutSum(std::move(bytes), path));
        return Outcome::Taken;
    } catch (...) {
        Log::Exception(std::current_exception(), "Failed to deserialize object from file '" + path.string() + "'");
        return Outcome::Damaged;
    }
}

}

KeptFile::Found KeptFile::State::Read(const std::function<void(Bytes)>& take) {
    Outcome latest = ReadOne(path, take);
    isKnown = true;
    isWhole = latest == Outcome::Taken;
    isUnreadable = latest == Outcome::Unreadable;
    if (latest == Outcome::Damaged) {
        std::error_code error;
        std::filesystem::rename(path, path.string() + ".damaged", error);
    }
    Outcome before = isWhole || previous.empty() ? Outcome::Missing : ReadOne(previous, take);
    // Without the latest file its copy is all there is.
    isUnreadable |= latest != Outcome::Taken && before == Outcome::Unreadable;
    trouble = isUnreadable ? Trouble::CantRead : Trouble::None;
    return isUnreadable            ? Found::Unreadable
        : isWhole                  ? Found::Latest
        : before == Outcome::Taken ? Found::Previous
                                   : Found::Nothing;
}

void KeptFile::State::Replace(const Bytes& content) {
    if (!isKnown) Read([](Bytes) {});
    if (isUnreadable)
        throw InputOutputError("'" + path.string() + "' couldn't be read, so nothing is written over it.");
    std::string sum = SumOf(content);
    Bytes bytes = content;
    bytes.insert(bytes.end(), sum.begin(), sum.end());
    // A folder that vanished on the way comes back; one that never was is the caller's mistake.
    if (hadFolder && !Files::FolderExists(path.parent_path())) Files::CreateFolder(path.parent_path());
    Files::WriteSafely(path, bytes, isWhole && Files::Exists(path) ? previous : Path());
    isWhole = hadFolder = true;
}

KeptFile::KeptFile(Path path, Path previous) {
    std::lock_guard guard(AllKept().lock);
    auto& known = AllKept().states[path];
    if (!known) {
        state = std::make_shared<State>();
        state->hadFolder = Files::FolderExists(path.parent_path());
        state->path = path;
        state->previous = std::move(previous);
        known = state;
    }
    state = std::static_pointer_cast<State>(known);
}

// Writes the newest content, unless another thread has done so already.
bool KeptFile::State::Finish() {
    std::lock_guard diskGuard(disk);
    std::unique_lock guard(lock);
    auto content = std::exchange(waiting, std::nullopt);
    if (!content) return isSaved;
    guard.unlock();
    Trouble met = Trouble::None;
    try {
        Replace(*content);
    } catch (const InputOutputError& error) {
        met = isUnreadable ? Trouble::CantRead : error.IsDiskFull() ? Trouble::DiskFull : Trouble::CantWrite;
        // Once is enough, however often it is tried.
        if (isSaved) Log::Exception(std::current_exception(), "Failed to save file '" + path.string() + "'");
    }
    trouble = met;
    guard.lock();
    isSaved = met == Trouble::None;
    if (isSaved) return true;
    if (!waiting) waiting = std::move(content);
    if (met == Trouble::CantRead || Application::IsQuitting() || std::exchange(isRetrying, true)) return false;
    Workers::After(std::chrono::seconds(2), [self = shared_from_this()] {
        {
            std::lock_guard guard(self->lock);
            self->isRetrying = false;
        }
        self->Finish();
    });
    return false;
}

KeptFile::Found KeptFile::Read(const std::function<void(Bytes)>& take) {
    state->Finish();
    std::lock_guard disk(state->disk);
    {
        std::lock_guard guard(state->lock);
        state->waiting.reset();
        state->isSaved = true;
    }
    return state->Read(take);
}

Bytes KeptFile::ContentOf(const Path& path) { return WithoutSum(Files::Read(path), path); }

void KeptFile::Write(Bytes content) {
    std::lock_guard guard(state->lock);
    state->waiting = std::move(content);
}

bool KeptFile::Finish() { return state->Finish(); }
void KeptFile::FinishInBackground() {
    Workers::Post([state = state] { state->Finish(); });
}

void KeptFile::FinishAll() {
    std::vector<std::shared_ptr<State>> known;
    {
        std::lock_guard guard(AllKept().lock);
        for (const auto& [path, state] : AllKept().states) known.push_back(std::static_pointer_cast<State>(state));
    }
    for (const auto& state : known) state->Finish();
}

void KeptFile::Delete() {
    std::lock_guard disk(state->disk);
    {
        std::lock_guard guard(state->lock);
        state->waiting.reset();
        state->isSaved = true;
    }
    Files::Delete(state->path);
    if (!state->previous.empty()) Files::Delete(state->previous);
    state->isWhole = state->isUnreadable = false;
    state->trouble = Trouble::None;
}

KeptFile::Trouble KeptFile::CurrentTrouble() const { return state->trouble; }

}
