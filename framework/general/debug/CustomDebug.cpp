#include "framework/general/debug/CustomDebug.h"

#include "engine/core/Log.h"
#include "engine/device/Application.h"

namespace Modules::General::CustomDebug {

bool Enable() { return Engine::Application::IsDebugBuild(); }

static std::string With(std::string_view message, const Engine::Object* context) {
    return std::string(message) + (context ? " (" + context->Name() + ")" : "");
}

void Log(std::string_view message, const Engine::Object* context) {
    if (Enable()) Engine::Log::Information(With(message, context));
}
void LogWarning(std::string_view message, const Engine::Object* context) {
    if (Enable()) Engine::Log::Warning(With(message, context));
}
void LogError(std::string_view message, const Engine::Object* context) {
    if (Enable()) Engine::Log::Error(With(message, context));
}

}
