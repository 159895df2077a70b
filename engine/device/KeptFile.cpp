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

    std::mutex lock;                              // guards what follows, and never waits for the disk
    Bytes wanted;                                 // the file as it shall be, with its checksums
    std::size_t contentSize = 0, writtenSize = 0; // of that: without additions; and what is on the disk already
    int contentNumber = 0;
    bool isSaved = true, isRetrying = false;

    Found Read(const std::function<void(Bytes)>& take);
    void Replace(const Bytes& bytes);
    void Forget();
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

void Append(Bytes& file, const Bytes& part) {
    std::string sum = SumOf(part);
    file.insert(file.end(), part.begin(), part.end());
    file.insert(file.end(), sum.begin(), sum.end());
}

struct Parts {
    std::optional<Bytes> content; // unless it is damaged
    std::vector<Bytes> additions; // those that are whole
};

// Each part ends with its checksum, and damage costs only the part in which it is.
Parts PartsOf(const Bytes& bytes) {
    std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    Parts parts;
    std::size_t start = 0, afterSum = 0; // what looks like a checksum may also belong to the content
    for (std::size_t at = 0; (at = text.find(SumStart, at)) != text.npos && at + SumSize <= text.size(); at++) {
        std::string_view sum = text.substr(at, SumSize);
        for (std::size_t begin : {start, afterSum}) {
            if (sum != SumOf(std::span(bytes).subspan(begin, at - begin))) continue;
            Bytes part(bytes.begin() + begin, bytes.begin() + at);
            if (begin == 0)
                parts.content = std::move(part);
            else
                parts.additions.push_back(std::move(part));
            start = at + SumSize;
            break;
        }
        afterSum = at + SumSize;
    }
    // Files of earlier versions have no checksum; whether they are whole is for their readers to say.
    bool hasSum = text.size() >= SumSize && text.substr(text.size() - SumSize).starts_with(SumStart);
    if (!parts.content && !hasSum) parts.content = bytes;
    return parts;
}

Bytes ContentIn(Parts parts, const Path& path) {
    if (!parts.content) throw FormatError("'" + path.string() + "' doesn't fit its checksum.");
    return std::move(*parts.content);
}

enum class Outcome { Missing, Taken, Damaged, Unreadable };

Outcome ReadOne(const Path& path, const std::function<void(Bytes)>& take, std::vector<Bytes>& additions) {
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
        Parts parts = PartsOf(bytes);
        std::ranges::move(parts.additions, std::back_inserter(additions));
        take(ContentIn(std::move(parts), path));
        return Outcome::Taken;
    } catch (...) {
        Log::Exception(std::current_exception(), "Failed to deserialize object from file '" + path.string() + "'");
        return Outcome::Damaged;
    }
}

}

KeptFile::Found KeptFile::State::Read(const std::function<void(Bytes)>& take) {
    std::vector<Bytes> additions, latestAdditions;
    Outcome latest = ReadOne(path, take, latestAdditions);
    isKnown = true;
    isWhole = latest == Outcome::Taken;
    isUnreadable = latest == Outcome::Unreadable;
    if (latest == Outcome::Damaged) {
        std::error_code error;
        std::filesystem::rename(path, path.string() + ".damaged", error);
    }
    Outcome before = isWhole || previous.empty() ? Outcome::Missing : ReadOne(previous, take, additions);
    std::ranges::move(latestAdditions, std::back_inserter(additions));
    for (Bytes& addition : additions)
        Log::Guard([&] { take(std::move(addition)); }, "Failed to read an addition to '" + path.string() + "'");
    // Without the latest file its copy is all there is.
    isUnreadable |= latest != Outcome::Taken && before == Outcome::Unreadable;
    trouble = isUnreadable ? Trouble::CantRead : Trouble::None;
    return isUnreadable            ? Found::Unreadable
        : isWhole                  ? Found::Latest
        : before == Outcome::Taken ? Found::Previous
                                   : Found::Nothing;
}

void KeptFile::State::Replace(const Bytes& bytes) {
    if (!isKnown) Read([](Bytes) {});
    if (isUnreadable)
        throw InputOutputError("'" + path.string() + "' couldn't be read, so nothing is written over it.");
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

// Writes what is new, unless another thread has done so already.
bool KeptFile::State::Finish() {
    std::lock_guard diskGuard(disk);
    std::error_code error;
    auto sizeNow = std::filesystem::file_size(path, error);
    std::unique_lock guard(lock);
    if (writtenSize == wanted.size()) return isSaved;
    // Somebody may have taken the file away, or put another one in its place.
    if (error || sizeNow != writtenSize) writtenSize = 0;
    std::size_t start = writtenSize;
    int number = contentNumber;
    Bytes bytes(wanted.begin() + start, wanted.end());
    guard.unlock();
    Trouble met = Trouble::None;
    try {
        if (start > 0)
            Files::Append(path, bytes);
        else
            Replace(bytes);
    } catch (const InputOutputError& error) {
        met = isUnreadable ? Trouble::CantRead : error.IsDiskFull() ? Trouble::DiskFull : Trouble::CantWrite;
        // Once is enough, however often it is tried.
        if (isSaved) Log::Exception(std::current_exception(), "Failed to save file '" + path.string() + "'");
    }
    trouble = met;
    guard.lock();
    isSaved = met == Trouble::None;
    // Behind half an addition nothing could be read: after a failure all is written anew.
    writtenSize = isSaved && number == contentNumber ? start + bytes.size() : 0;
    if (isSaved) return true;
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

void KeptFile::State::Forget() {
    std::lock_guard guard(lock);
    wanted.clear();
    writtenSize = 0;
    isSaved = true;
}

KeptFile::Found KeptFile::Read(const std::function<void(Bytes)>& take) {
    state->Finish();
    std::lock_guard disk(state->disk);
    state->Forget();
    return state->Read(take);
}

Bytes KeptFile::ContentOf(const Path& path) { return ContentIn(PartsOf(Files::Read(path)), path); }

void KeptFile::Write(const Bytes& content) {
    std::lock_guard guard(state->lock);
    state->wanted.clear();
    Append(state->wanted, content);
    state->contentSize = state->wanted.size();
    state->writtenSize = 0;
    state->contentNumber++;
}

bool KeptFile::Add(const Bytes& addition) {
    std::lock_guard guard(state->lock);
    if (state->wanted.empty() || state->wanted.size() + addition.size() > 4 * state->contentSize) return false;
    if (!addition.empty()) Append(state->wanted, addition);
    return true;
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
    state->Forget();
    Files::Delete(state->path);
    if (!state->previous.empty()) Files::Delete(state->previous);
    state->isWhole = state->isUnreadable = false;
    state->trouble = Trouble::None;
}

KeptFile::Trouble KeptFile::CurrentTrouble() const { return state->trouble; }

}
