#include "framework/foundation/Validation.h"

#include <algorithm>

#include "engine/core/Log.h"

namespace Halvex {

void ValidationContext::AddMessage(ValidationMessage message) {
    result = std::max(result, message.result);
    messages.push_back(std::move(message));
}

void ValidationContext::PrintToEngineLog() const {
    for (const auto& [severity, text] : messages) {
        switch (severity) {
        case ValidationResult::Passed: Engine::Log::Information("<b>Validation Message!</b> " + text); break;
        case ValidationResult::Warning:
            Engine::Log::Warning("<b><color=#FFDC00>Validation Warning!</color></b> " + text);
            break;
        case ValidationResult::Error:
            Engine::Log::Error("<b><color=#A21818>Validation Error!</color></b> " + text);
            break;
        default: Engine::Log::Error("<b><color=#A21818>Validation Fatal Error!</color></b> " + text);
        }
    }
}

}
