#include "framework/general/CustomDebug.h"

#include <fmt/args.h>
#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/device/Application.h"

namespace Modules::General::CustomDebug {

bool Enable() { return Engine::Application::IsDebugBuild(); }

void Log(std::string_view message) {
    if (Enable()) Engine::Log::Information(message);
}
void LogWarning(std::string_view message) {
    if (Enable()) Engine::Log::Warning(message);
}
void LogError(std::string_view message) {
    if (Enable()) Engine::Log::Error(message);
}

void Building::Write(Level level, std::string_view format, const std::vector<std::string>& arguments) {
    fmt::dynamic_format_arg_store<fmt::format_context> store;
    for (const std::string& argument : arguments) store.push_back(std::cref(argument));
    std::string message;
    try {
        message = fmt::vformat(format, store);
    } catch (const fmt::format_error&) {
        message = format; // a log line never fails towards its caller
    }
    if (level == Level::Information) Engine::Log::Information(message);
    else if (level == Level::Warning) Engine::Log::Warning(message);
    else Engine::Log::Error(message);
}

}
