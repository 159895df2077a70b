/*
 * Wraps the system's file calls so that failures throw with the path in the message. Rewriting
 * goes through Draft: its constructor picks a free name beside the file, Write fills that, and
 * Finish syncs it and renames it over the file; without Finish the destructor removes it.
 * WriteSafely runs these three steps, and Move uses it where a second name can't be linked. The
 * set of names in use is shared by all threads under its own mutex.
 */
#include "engine/device/Files.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <fnmatch.h>
#include <mutex>
#include <pwd.h>
#include <set>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

namespace Engine::Files {

namespace {

// The default reads errno where Fail is called, so no other system call may come between the
// failure and it. A missing file gets its own exception, and a full disk or quota is marked in the
// general one.
[[noreturn]] void Fail(const char* what, const Path& path, int code = errno) {
    std::string message = std::string(what) + " '" + path.string() + "': " + std::strerror(code);
    if (code == ENOENT) throw FileNotFoundError(message);
    throw InputOutputError(message, code == ENOSPC || code == EDQUOT);
}

void Check(const std::error_code& error, const char* what, const Path& path) {
    if (error) Fail(what, path, error.value());
}

// Closes what it opened on every way out.
class Descriptor {
public:
    Descriptor(const Path& path, int flags) : number(open(path.c_str(), flags | O_CLOEXEC, 0666)) {
        if (number < 0) Fail("Can't open", path);
    }
    ~Descriptor() { Close(); }
    operator int() const { return number; }
    // The number is given up before closing, so the destructor doesn't close it again after an
    // early Close, whose result tells Append of late write errors.
    int Close() { return number < 0 ? 0 : close(std::exchange(number, -1)); }

private:
    int number;
};

void WriteAll(int file, std::span<const std::uint8_t> content, const Path& path) {
    while (!content.empty()) {
        ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) Fail("Can't write", path);
        // A write may take only a part: of 10 bytes with 4 written, the last 6 go round again.
        content = content.subspan(static_cast<std::size_t>(written));
    }
}

// Gives the file a second name, so that it is there at every moment. Where the disk knows no second names it moves.
void KeepAs(const Path& path, const Path& previous) {
    Path fresh = previous;
    fresh += ".new";
    unlink(fresh.c_str());
    Replace(link(path.c_str(), fresh.c_str()) == 0 ? fresh : path, previous);
}

}

bool Exists(const Path& file) {
    std::error_code error;
    return std::filesystem::is_regular_file(file, error);
}

bool FolderExists(const Path& folder) {
    std::error_code error;
    return std::filesystem::is_directory(folder.empty() ? "." : folder, error);
}

void CreateFolder(const Path& folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    // Judged by the result: an error doesn't matter when the folder is there, perhaps made by
    // another process meanwhile.
    if (!FolderExists(folder))
        Check(error ? error : std::make_error_code(std::errc::not_a_directory), "Can't make the folder", folder);
}

void DeleteFolder(const Path& folder) {
    std::error_code error;
    std::filesystem::remove_all(folder, error);
    Check(error, "Can't delete the folder", folder);
}

void Delete(const Path& file) {
    if (unlink(file.c_str()) != 0 && errno != ENOENT) Fail("Can't delete", file);
}

void Copy(const Path& from, const Path& to) {
    std::error_code error;
    std::filesystem::copy_file(from, to, error);
    Check(error, "Can't copy to", to);
}

void Move(const Path& from, const Path& to) {
    // link refuses to overwrite, in one step with the test whether something is there. It doesn't reach other disks,
    // and some know no second names.
    if (link(from.c_str(), to.c_str()) != 0) {
        if (errno != EXDEV && errno != EPERM) Fail("Can't move to", to);
        WriteSafely(to, Read(from));
    }
    // Comes last, so that a failure before it leaves the source in place.
    Delete(from);
}

void Replace(const Path& from, const Path& to) {
    if (rename(from.c_str(), to.c_str()) != 0) Fail("Can't move to", to);
}

std::vector<Path> List(const Path& folder, std::string_view pattern, bool deep) {
    std::vector<Path> found;
    std::string wanted(pattern);
    auto look = [&](const std::filesystem::directory_entry& entry) {
        std::error_code error;
        if (entry.is_regular_file(error) && fnmatch(wanted.c_str(), entry.path().filename().c_str(), 0) == 0)
            found.push_back(entry.path());
    };
    // Errors end the walk without throwing, so a missing folder gives an empty list.
    std::error_code error;
    if (deep)
        for (auto entry = std::filesystem::recursive_directory_iterator(folder, error); !error && entry != end(entry);
             entry.increment(error))
            look(*entry);
    else
        for (auto entry = std::filesystem::directory_iterator(folder, error); !error && entry != end(entry);
             entry.increment(error))
            look(*entry);
    std::sort(found.begin(), found.end());
    return found;
}

Bytes Read(const Path& path) {
    Descriptor file(path, O_RDONLY);
    struct stat facts;
    if (fstat(file, &facts) != 0) Fail("Can't read", path);
    if (S_ISDIR(facts.st_mode)) Fail("Can't read", path, EISDIR);
    // One byte more than the size leaves room for the read that finds the end: 100 bytes fill 100
    // of 101, and the next read returns 0. Files that report size 0 start with one byte and
    // double.
    Bytes content(static_cast<std::size_t>(facts.st_size) + 1);
    std::size_t length = 0;
    for (;;) {
        ssize_t got = read(file, content.data() + length, content.size() - length);
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) Fail("Can't read", path);
        if (got == 0) break;
        length += static_cast<std::size_t>(got);
        if (length == content.size()) content.resize(length * 2);
    }
    content.resize(length);
    return content;
}

std::string ReadText(const Path& file) { return Text::FromFile(Read(file)); }

// The names beside files that are being written. Never destroyed: other threads may write until the very end.
static std::mutex draftsLock;
static auto& drafts = *new std::set<Path>;

Draft::Draft(Path path) : file(std::move(path)) {
    std::error_code missing;
    int flags = O_WRONLY | O_TRUNC | O_CLOEXEC;
    if (!std::filesystem::exists(file, missing) || std::filesystem::is_regular_file(file, missing)) {
        std::lock_guard guard(draftsLock);
        // Insertion claims the name: for a.json it is a.json.new, and a.json.new+ while another
        // draft has that. A leftover on disk is simply emptied by O_TRUNC.
        for (beside = file, beside += ".new"; !drafts.insert(beside).second;) beside += "+";
        flags |= O_CREAT;
    }
    descriptor = open((beside.empty() ? file : beside).c_str(), flags, 0666);
    if (descriptor >= 0) return;
    // Kept before Close can change errno. Close is called by hand, since a constructor that throws
    // runs no destructor.
    int code = errno;
    Close();
    Fail("Can't write", file, code);
}

Draft::~Draft() {
    // Removed before Close gives the name back, or another thread's new draft under it could be
    // deleted.
    if (!beside.empty()) unlink(beside.c_str());
    Close();
}

void Draft::Close() {
    if (descriptor >= 0) close(std::exchange(descriptor, -1));
    std::lock_guard guard(draftsLock);
    drafts.erase(std::exchange(beside, {}));
}

void Draft::Write(std::span<const std::uint8_t> content) { WriteAll(descriptor, content, file); }

void Draft::Finish(const Path& previous) {
    if (beside.empty()) return Close();
    // The content must be on disk before the rename, or a crash could leave the name with an
    // incomplete file.
    if (fsync(descriptor) != 0 || close(std::exchange(descriptor, -1)) != 0) Fail("Can't write", file);
    // Must come before Replace, which takes the old content's name away.
    if (!previous.empty()) KeepAs(file, previous);
    Replace(beside, file);
    // Empties beside, so the destructor doesn't unlink that name, and frees it for others.
    Close();
    // The folder remembers the new name only once it has reached the disk too. Some can't be opened, or have no disk.
    Path parent = file.has_parent_path() ? file.parent_path() : ".";
    int folder = open(parent.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    int code = folder >= 0 && fsync(folder) == 0 ? 0 : errno;
    if (folder >= 0) close(folder);
    if (code && code != EACCES && code != EINVAL) Fail("Can't write", file, code);
}

void WriteSafely(const Path& file, std::span<const std::uint8_t> content, const Path& previous) {
    Draft draft(file);
    draft.Write(content);
    draft.Finish(previous);
}

int Claim(const Path& file) {
    // Never closed, since that would give the file away.
    int descriptor = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    flock lock{.l_type = F_WRLCK, .l_whence = SEEK_SET};
    if (descriptor < 0 || fcntl(descriptor, F_SETLK, &lock) == 0 || (errno != EACCES && errno != EAGAIN)) return 0;
    // F_GETLK overwrites the lock with the holder's. That one may have let go since, which gives
    // F_UNLCK and so -1.
    bool isSeen = fcntl(descriptor, F_GETLK, &lock) == 0 && lock.l_type != F_UNLCK && lock.l_pid > 0;
    close(descriptor);
    return isSeen ? lock.l_pid : -1;
}

void WriteSafely(const Path& file, std::string_view content) { WriteSafely(file, AsBytes(content)); }

void Append(const Path& path, std::span<const std::uint8_t> content) {
    Descriptor file(path, O_WRONLY | O_CREAT | O_APPEND);
    WriteAll(file, content, path);
    // Pipes and devices have no disk to wait for.
    if ((fdatasync(file) != 0 && errno != EINVAL) || file.Close() != 0) Fail("Can't write", path);
}
void Append(const Path& file, std::string_view content) { Append(file, AsBytes(content)); }

Path HomeFolder() {
    if (const char* home = std::getenv("HOME"); home && *home) return home;
    // Looked up once, while HOME is read at each call; an empty HOME counts as not set.
    static const Path folder = [] {
        const passwd* account = getpwuid(getuid());
        return account ? account->pw_dir : "/";
    }();
    return folder;
}

Path UserFolder(const char* variable, const Path& usual) {
    const char* chosen = std::getenv(variable);
    return chosen && *chosen == '/' ? Path(chosen) : HomeFolder() / usual; // others count as not set
}

Path Inside(const Path& folder, std::string_view name) {
    // Normalizing resolves inner dots first: a/../b becomes b and passes, a/../../b becomes ../b
    // and is refused.
    Path relative = Path(name).lexically_normal();
    // The system ends a path at a zero byte, so a name with one inside would mean another file.
    if (name.empty() || relative.is_absolute() || *relative.begin() == ".." ||
        name.find('\0') != std::string_view::npos)
        throw ArgumentError("'" + std::string(name) + "' is no name of a file inside the folder.", "name");
    return folder / relative;
}

}
