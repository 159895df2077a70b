/*
 * Imitates a disk that can fail or lose its power, by standing before the system's file functions
 * in this process. Each replacement asks the current FrailDisk whether the path or descriptor is
 * one of its own, then lets it fail the call or take note of it. The disk keeps two states: names
 * and now are what the program sees, safeNames and safe what a sync has secured. ReturnPower draws
 * a mixture of both and writes it to the real folder.
 */
#include "tests/engine/device/FrailDisk.h"

#include <cerrno>
#include <cstdarg>
#include <ctime>
#include <dlfcn.h>
#include <fcntl.h>
#include <unistd.h>

// Null means that calls go straight to the system. There is room for one disk at a time.
static FrailDisk* disk = nullptr;

FrailDisk::FrailDisk(Engine::Files::Path path, std::mt19937_64& random) : folder(std::move(path)), random(random) {
    for (const auto& file : Engine::Files::List(folder)) {
        // Files found at the start count as already on the disk, so both contents are equal.
        Engine::Bytes content = Engine::Files::Read(file);
        names[file.string()] = std::make_shared<File>(File{content, content});
    }
    // Copies the names but shares the File objects: a file synced later is up to date under both
    // maps.
    safeNames = names;
    disk = this;
}
FrailDisk::~FrailDisk() { disk = nullptr; }

bool FrailDisk::Fails() {
    // After FailAfter(2), two calls pass with 2 and 1 left; the third finds 0, fails and leaves
    // -1, which HasFailed looks for.
    if (callsLeft-- > 0 || failuresLeft <= 0) return false;
    failuresLeft--;
    int reasons[] = {EIO, ENOSPC, EMFILE};
    errno = reasons[random() % 3];
    return true;
}

void FrailDisk::Step::ApplyTo(Names& names) const {
    // The source can be missing when power returns, because the step that made it was lost. Then
    // this step has no effect either.
    auto file = made ? made : names.contains(from) ? names.at(from) : nullptr;
    if (!file) return;
    if (!to.empty()) names[to] = file;
    if (!keepsOld) names.erase(from);
}
void FrailDisk::Change(Step step) {
    // The program sees the change at once, but it stays in the queue until the folder is synced.
    step.ApplyTo(names);
    steps.push_back(std::move(step));
}

void FrailDisk::HearOpen(const std::string& path, int descriptor, int flags) {
    // The system reuses numbers, so an older entry for this one has to go first.
    open.erase(descriptor);
    if (path == folder) open[descriptor] = nullptr;
    if (path == folder || !(flags & (O_WRONLY | O_RDWR))) return;
    // A new file is a change to the folder: without a sync of the folder its name may be lost,
    // even if its content was synced.
    if (!names.contains(path)) Change({"", path, true, std::make_shared<File>()});
    open[descriptor] = names.at(path);
    // Only now is emptied; safe keeps the old content until the next sync.
    if (flags & O_TRUNC) names.at(path)->now.clear();
}
void FrailDisk::HearWrite(int descriptor, const void* data, std::size_t size) {
    auto* bytes = static_cast<const std::uint8_t*>(data);
    // No position is kept, so each write is taken to go to the end of the file.
    Engine::Bytes& content = open.at(descriptor)->now;
    content.insert(content.end(), bytes, bytes + size);
}
void FrailDisk::HearSync(int descriptor) {
    // Syncing a file secures its content but not its name; syncing the folder secures the names
    // but no content.
    if (auto file = open.at(descriptor)) {
        file->safe = file->now;
    } else {
        safeNames = names;
        steps.clear();
    }
}
void FrailDisk::HearRename(const std::string& from, const std::string& to, bool keepsOld) {
    Change({from, to, keepsOld});
}

void FrailDisk::ReturnPower() {
    // From here on the calls below reach the system without being counted, failed or recorded.
    disk = nullptr;
    Engine::Files::DeleteFolder(folder);
    Engine::Files::CreateFolder(folder);
    Names left = safeNames;
    // Most disks keep the order, some don't.
    bool isOrdered = random() % 2;
    // From none to all of the steps, both included.
    std::size_t count = random() % (steps.size() + 1);
    // In order, the first count steps survive; otherwise each one is drawn by itself.
    for (std::size_t i = 0; i < steps.size(); i++)
        if (isOrdered ? i < count : random() % 2) steps[i].ApplyTo(left);
    for (const auto& [path, file] : left) {
        auto& [now, safe] = *file;
        Engine::Bytes content = random() % 3 ? now : safe;
        if (now != safe && random() % 2) {
            // Half of what is new, and perhaps room for the rest.
            std::size_t same = static_cast<std::size_t>(std::ranges::mismatch(now, safe).in1 - now.begin());
            content.assign(
                now.begin(), now.begin() + static_cast<std::ptrdiff_t>(same + random() % (now.size() - same + 1)));
            // Fills up with zeros, as when the new length reached the disk before the data.
            if (random() % 2) content.resize(now.size());
        }
        Engine::Files::WriteSafely(path, content);
    }
}

// The system's own function of this name, which the ones below stand before.
#define SYSTEM(name) static auto* const system = reinterpret_cast<decltype(&name)>(dlsym(RTLD_NEXT, #name))

extern "C" {

int open(const char* path, int flags, ...) {
    va_list arguments;
    va_start(arguments, flags);
    mode_t mode = flags & (O_CREAT | O_TMPFILE) ? va_arg(arguments, mode_t) : 0;
    va_end(arguments);
    // The lookup runs once, on the first call, and takes the next definition after this one;
    // calling open by name would come back here.
    SYSTEM(open);
    bool isSeen = disk && disk->Has(path);
    // Fails before the system is asked, so nothing has changed on either side.
    if (isSeen && disk->Fails()) return -1;
    int descriptor = system(path, flags, mode);
    if (isSeen && descriptor >= 0) disk->HearOpen(path, descriptor, flags);
    return descriptor;
}

ssize_t write(int descriptor, const void* data, size_t size) {
    SYSTEM(write);
    if (!disk || !disk->Has(descriptor)) return system(descriptor, data, size);
    if (disk->Fails()) {
        int reason = errno;
        // A failed write still leaves its first half, in the record and in the real file: 50 bytes
        // of 100. The real write may change errno, so the chosen reason is put back.
        disk->HearWrite(descriptor, data, size / 2);
        if (system(descriptor, data, size / 2) < 0) return -1;
        errno = reason;
        return -1;
    }
    disk->HearWrite(descriptor, data, size);
    return system(descriptor, data, size);
}

static int Sync(int descriptor, int (*system)(int)) {
    if (!disk || !disk->Has(descriptor)) return system(descriptor);
    if (disk->Fails()) return -1;
    // The real sync is skipped, since ReturnPower goes by the record alone.
    disk->HearSync(descriptor);
    return 0;
}
int fsync(int descriptor) {
    SYSTEM(fsync);
    return Sync(descriptor, system);
}
int fdatasync(int descriptor) {
    SYSTEM(fdatasync);
    return Sync(descriptor, system);
}

int close(int descriptor) {
    SYSTEM(close);
    // Forgotten before the system frees the number, which another open could be given right away.
    if (disk) disk->HearClose(descriptor);
    return system(descriptor);
}

// Whoever waits for a better moment gets it at once.
int nanosleep(const timespec* time, timespec* left) {
    SYSTEM(nanosleep);
    return disk ? 0 : system(time, left);
}

static int Rename(const char* from, const char* to, int (*system)(const char*, const char*), bool keepsOld) {
    // Only the new name decides whether the call belongs to the disk.
    bool isSeen = disk && disk->Has(to);
    if (isSeen && disk->Fails()) return -1;
    int result = system(from, to);
    if (isSeen && result == 0) disk->HearRename(from, to, keepsOld);
    return result;
}
int rename(const char* from, const char* to) noexcept {
    SYSTEM(rename);
    return Rename(from, to, system, false);
}
int link(const char* from, const char* to) noexcept {
    SYSTEM(link);
    // Both names then share one File, as hard links share their content.
    return Rename(from, to, system, true);
}
int unlink(const char* path) noexcept {
    SYSTEM(unlink);
    bool isSeen = disk && disk->Has(path);
    if (isSeen && disk->Fails()) return -1;
    int result = system(path);
    if (isSeen && result == 0) disk->HearUnlink(path);
    return result;
}
}
