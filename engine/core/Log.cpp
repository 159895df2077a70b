#include "engine/core/Log.h"

#include <cstdio>
#include <mutex>
#include <string>

#include "engine/core/Errors.h"

namespace Engine::Log {

static void Write(Level level, std::string_view message) {
    static std::mutex lock;
    constexpr const char* marks[] = {"", "warning: ", "error: "};
    {
        std::lock_guard guard(lock);
        std::fprintf(
            stderr, "%s%.*s\n", marks[static_cast<int>(level)], static_cast<int>(message.size()), message.data());
    }
    OnWritten(level, message);
}

void Information(std::string_view message) { Write(Level::Information, message); }
void Warning(std::string_view message) { Write(Level::Warning, message); }
void Error(std::string_view message) { Write(Level::Error, message); }

void Exception(const std::exception_ptr& error, std::string_view where) {
    std::string text(where);
    if (!text.empty()) text += ": ";
    Error(text + DescribeError(error));
}

}
