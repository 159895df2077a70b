#include "engine/device/KeptFile.h"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <fmt/format.h>
#include <fstream>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

#include "engine/core/Errors.h"
#include "engine/core/Guid.h"
#include "engine/core/Log.h"
#include "engine/core/Workers.h"
#include "engine/device/Application.h"

namespace Engine {

using Files::Path;

struct KeptFile::State : std::enable_shared_from_this<State> {
    Path path;
    bool hadFolder = false;
    std::atomic<Trouble> trouble = Trouble::None;

    std::mutex disk; // held while the disk works
    bool isKnown = false, isDamaged = false, isUnreadable = false;
    // Who writes, and who wrote what was read; nobody when there was nothing.
    const std::string name = Guid::New().ToPlainText().substr(0, 8);
    std::string known;

    std::mutex lock; // guards what follows, and never waits for the disk
    Path previous;
    Bytes wanted;                                 // the file as it shall be
    std::size_t contentSize = 0, writtenSize = 0; // of that: without additions; and what is on the disk already
    int contentNumber = 0;
    bool isSaved = true, isRetrying = false;

    Path Previous() {
        std::lock_guard guard(lock);
        return previous;
    }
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

// A file is a content and its additions. Behind each of these parts stands a line, a comment for readers of JSON and
// behind the end for those of BSON: "// more 0000000056 1a2b3c4d sha1 …" says what the part is, how many bytes it has,
// who has written it, and the checksum of all that.
constexpr std::string_view Content = "\n// kept ", Addition = "\n// more ", Sum = " sha1 ";
constexpr std::size_t WriterSize = 8, HeadSize = Content.size() + 10 + 1 + WriterSize, SumSize = Sum.size() + 40 + 1,
                      LineSize = HeadSize + SumSize;

void Append(Bytes& file, const Bytes& part, const std::string& writer) {
    std::size_t start = file.size();
    std::string head = fmt::format("{}{:010} {}", start == 0 ? Content : Addition, part.size(), writer);
    file.insert(file.end(), part.begin(), part.end());
    file.insert(file.end(), head.begin(), head.end());
    std::string sum = Digest::ToHexadecimal(Digest::Sha1Bytes(std::span(file).subspan(start)));
    for (std::string_view text : {Sum, std::string_view(sum), std::string_view("\n")})
        file.insert(file.end(), text.begin(), text.end());
}

// A file's size and last line.
std::pair<std::size_t, std::string> EndOf(const Path& path) {
    std::string line(LineSize, '\0');
    std::ifstream file(path, std::ios::binary);
    file.seekg(-static_cast<std::streamoff>(LineSize), std::ios::end).read(line.data(), LineSize);
    return file ? std::pair(static_cast<std::size_t>(file.tellg()), line) : std::pair(std::size_t(0), std::string());
}

struct Part {
    std::size_t begin = 0, end = 0; // without its line
    bool isContent = false;
    std::string writer = "earlier";
};

// The part whose line has its checksum at this place; nothing when it is damaged.
std::optional<Part> PartBefore(std::string_view text, std::size_t sum) {
    auto fits = [&](std::size_t begin, std::size_t end) {
        return Digest::ToHexadecimal(Digest::Sha1Bytes(AsBytes(text.substr(begin, end - begin)))) ==
            text.substr(sum + Sum.size(), 40);
    };
    std::string_view head = text.substr(0, sum).substr(sum - std::min(sum, HeadSize));
    if (head.size() == HeadSize && (head.starts_with(Content) || head.starts_with(Addition))) {
        Part part{.end = sum - head.size(), .isContent = head.starts_with(Content)};
        std::size_t size = part.end + 1;
        std::from_chars(head.data() + Content.size(), head.data() + Content.size() + 10, size);
        part.begin = part.end - std::min(size, part.end);
        part.writer = head.substr(head.size() - WriterSize);
        return size <= part.end && fits(part.begin, sum) ? std::optional(part) : std::nullopt;
    }
    // Earlier versions didn't say how long a part is: it begins behind some line before it, or with the file.
    if (!head.ends_with("\n//")) return {};
    for (Part part{.begin = sum, .end = sum - 3}; part.begin > 0;) {
        std::size_t line = part.begin <= SumSize ? text.npos : text.rfind(Sum, part.begin - SumSize - 1);
        part.begin = line == text.npos ? 0 : line + SumSize;
        part.isContent = part.begin == 0;
        if (part.begin <= part.end && fits(part.begin, part.end)) return part;
    }
    return {};
}

struct Parts {
    std::optional<Bytes> content; // unless it is damaged
    std::vector<Bytes> additions; // those that are whole
    std::string writer;
};

// Goes from the end to the beginning, since each part says where it begins. Damage costs only the parts in which it is:
// the next line ahead of it counts.
Parts PartsOf(const Bytes& bytes) {
    std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    std::vector<Part> found;
    for (std::size_t end = text.size(); end >= SumSize;) {
        std::size_t sum = text.rfind(Sum, end - SumSize);
        if (sum == text.npos) break;
        auto part = PartBefore(text, sum);
        end = part ? part->begin : sum + SumSize - 1;
        if (part && (!part->isContent || part->begin == 0)) found.push_back(std::move(*part));
    }
    // The first version wrote no lines; whether such a file is whole is for its readers to say.
    bool hasLine = text.size() >= SumSize && text.substr(text.size() - SumSize).starts_with(Sum);
    if (found.empty() && !hasLine && !text.empty()) found.push_back({.end = text.size(), .isContent = true});
    Parts parts;
    if (found.empty()) return parts;
    // A damaged part may hold a copy of another kept file.
    parts.writer = (found.back().isContent ? found.back() : found.front()).writer;
    for (auto part = found.rbegin(); part != found.rend(); ++part) {
        if (part->writer != parts.writer) continue;
        Bytes content(bytes.begin() + part->begin, bytes.begin() + part->end);
        if (part->isContent)
            parts.content = std::move(content);
        else
            parts.additions.push_back(std::move(content));
    }
    return parts;
}

Bytes ContentIn(Parts parts, const Path& path) {
    if (!parts.content) throw FormatError("'" + path.string() + "' doesn't fit its checksum.");
    return std::move(*parts.content);
}

// Nothing for a missing file.
std::optional<Parts> Look(const Path& path) {
    for (int attempt = 1;; attempt++) {
        try {
            return PartsOf(Files::Read(path));
        } catch (const FileNotFoundError&) {
            return {};
        } catch (const InputOutputError&) {
            if (attempt == 5) throw;
        }
        // A moment later there may be a free handle again.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
}

enum class Outcome { Missing, Taken, Damaged, Unreadable };

Outcome ReadOne(
    const Path& path, const std::function<void(Bytes)>& take, std::vector<Bytes>& additions, std::string& writer) {
    std::optional<Parts> parts;
    if (!Log::Guard([&] { parts = Look(path); }, "Failed to load file '" + path.string() + "'"))
        return Outcome::Unreadable;
    if (!parts) return Outcome::Missing;
    writer = parts->writer;
    additions = std::move(parts->additions);
    return Log::Guard([&] { take(ContentIn(std::move(*parts), path)); },
               "Failed to deserialize object from file '" + path.string() + "'")
        ? Outcome::Taken
        : Outcome::Damaged;
}

}

KeptFile::Found KeptFile::State::Read(const std::function<void(Bytes)>& take) {
    std::vector<Bytes> additions, latestAdditions;
    std::string previousWriter;
    Path previous = Previous();
    known.clear();
    Outcome latest = ReadOne(path, take, latestAdditions, known), before = Outcome::Missing;
    if (latest != Outcome::Taken && !previous.empty()) before = ReadOne(previous, take, additions, previousWriter);
    std::ranges::move(latestAdditions, std::back_inserter(additions));
    for (Bytes& addition : additions)
        Log::Guard([&] { take(std::move(addition)); }, "Failed to read an addition to '" + path.string() + "'");
    isKnown = true;
    isDamaged = latest == Outcome::Damaged;
    // Without the latest file its copy is all there is.
    isUnreadable = latest == Outcome::Unreadable || before == Outcome::Unreadable;
    trouble = isUnreadable ? Trouble::CantRead : Trouble::None;
    return isUnreadable            ? Found::Unreadable
        : latest == Outcome::Taken ? Found::Latest
        : before == Outcome::Taken ? Found::Previous
                                   : Found::Nothing;
}

void KeptFile::State::Replace(const Bytes& bytes) {
    std::optional<Parts> there = isUnreadable ? std::nullopt : Look(path);
    // A disk that comes after the start brings the player's own file.
    isUnreadable |= isKnown && there && there->content && there->writer != known && there->writer != name;
    if (isUnreadable)
        throw InputOutputError("'" + path.string() + "' hasn't been read, so nothing is written over it.");
    // A folder that vanished on the way comes back; one that never was is the caller's mistake.
    if (hadFolder && !Files::FolderExists(path.parent_path())) Files::CreateFolder(path.parent_path());
    bool isWhole = there && there->content && !isDamaged;
    Files::WriteSafely(path, bytes, isWhole ? Previous() : there ? Path(path.string() + ".damaged") : Path());
    hadFolder = isKnown = true;
    isDamaged = false;
}

KeptFile::KeptFile(Path path, Path previous) {
    std::lock_guard guard(AllKept().lock);
    auto& known = AllKept().states[path];
    if (!known) {
        state = std::make_shared<State>();
        state->hadFolder = Files::FolderExists(path.parent_path());
        state->path = path;
        known = state;
    }
    state = std::static_pointer_cast<State>(known);
    std::lock_guard own(state->lock);
    if (!previous.empty()) state->previous = std::move(previous); // others may do without
}

// Writes what is new, unless another thread has done so already.
bool KeptFile::State::Finish() {
    std::lock_guard diskGuard(disk);
    auto [sizeNow, lastLine] = EndOf(path);
    std::unique_lock guard(lock);
    if (writtenSize == wanted.size()) return isSaved;
    // Somebody may have taken the file away, or put another one in its place.
    if (sizeNow != writtenSize || !std::equal(lastLine.rbegin(), lastLine.rend(), wanted.rend() - writtenSize))
        writtenSize = 0;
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
    wanted = {};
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
    Append(state->wanted, content, state->name);
    state->contentSize = state->wanted.size();
    state->writtenSize = 0;
    state->contentNumber++;
}

bool KeptFile::Add(const Bytes& addition) {
    std::lock_guard guard(state->lock);
    if (state->wanted.empty() || state->wanted.size() + addition.size() > 4 * state->contentSize) return false;
    if (!addition.empty()) Append(state->wanted, addition, state->name);
    return true;
}

bool KeptFile::Finish() { return state->Finish(); }
void KeptFile::Forget() { state->Forget(); }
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
    if (Path previous = state->Previous(); !previous.empty()) Files::Delete(previous);
    state->isDamaged = state->isUnreadable = false;
    state->known.clear();
    state->trouble = Trouble::None;
}

KeptFile::Trouble KeptFile::CurrentTrouble() const { return state->trouble; }

}
