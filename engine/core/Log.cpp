/*
 * Writes log lines to the terminal until KeepIn opens a file, then to that file, with Tell's lines
 * going to both. Lines of every level pass through Write, which holds one lock while it prints and
 * then raises OnWritten. Standard error shares the open file, so HasRoom measures and ends both
 * together.
 */
#include "engine/core/Log.h"

#include <cstdio>
#include <fcntl.h>
#include <mutex>
#include <string>
#include <unistd.h>

#include "engine/core/Errors.h"

namespace Engine::Log {

struct Raiser : EventRaiser<Raiser> {};

static constexpr long LongestFile = 1 << 20;
static std::mutex lock;
// Never closed, since the last line may come after every static.
static std::FILE *file = nullptr, *terminal = stderr;
static bool isFull = false;

static void WriteLine(std::FILE* target, Level level, std::string_view message) {
    constexpr const char* marks[] = {"", "warning: ", "error: "};
    std::fprintf(target, "%s%.*s\n", marks[static_cast<int>(level)], static_cast<int>(message.size()), message.data());
}

// Libraries write into the same file, which therefore knows best how long it is.
static bool HasRoom() {
    // A line that starts below the limit is written whole, so the file may pass it until the next
    // call cuts the excess.
    if (isFull || lseek(fileno(file), 0, SEEK_CUR) < LongestFile) return !isFull;
    isFull = true;
    if (int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC); nowhere >= 0) {
        dup2(nowhere, STDERR_FILENO);
        close(nowhere);
    }
    ftruncate(fileno(file), LongestFile);
    return false;
}

void KeepShort() {
    std::lock_guard guard(lock);
    if (file) HasRoom();
}

static void Write(Level level, std::string_view message, bool isForPlayer = false) {
    {
        std::lock_guard guard(lock);
        if (!file || isForPlayer) {
            WriteLine(terminal, level, message);
            std::fflush(terminal);
        }
        if (file && HasRoom()) {
            WriteLine(file, level, message);
            std::fflush(file);
        }
    }
    // Raised after the lock is released: a listener that logs would otherwise lock the same mutex
    // twice.
    Raiser::Raise(OnWritten, level, message);
}

void KeepIn(const std::filesystem::path& path) {
    std::error_code ignored;
    std::filesystem::path before = path;
    before.replace_extension(".previous" + path.extension().string());
    // Opening with "w" empties the file, so the old one moves first: run.log becomes
    // run.previous.log. A failed rename, as on a first run, is ignored.
    std::filesystem::rename(path, before, ignored);
    std::lock_guard guard(lock);
    file = std::fopen(path.c_str(), "w");
    isFull = false;
    if (!file) return;
    // What libraries have to say is nothing for the player either.
    if (int copy = dup(STDERR_FILENO); copy >= 0 && terminal == stderr) terminal = fdopen(copy, "w");
    // Must follow the copy above, since this ends stderr's own way to the terminal.
    dup2(fileno(file), STDERR_FILENO);
}

void Tell(std::string_view message) { Write(Level::Information, message, true); }
void Information(std::string_view message) { Write(Level::Information, message); }
void Warning(std::string_view message) { Write(Level::Warning, message); }
void Error(std::string_view message) { Write(Level::Error, message); }

void Exception(const std::exception_ptr& error, std::string_view where) {
    std::string text(where);
    if (!text.empty()) text += ": ";
    Error(text + DescribeError(error));
}

}
