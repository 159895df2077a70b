#include "framework/general/debug/CustomDebug.h"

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

}
