#pragma once

#include <string>
#include <vector>

#include "engine/core/Log.h"
#include "engine/device/Application.h"

// Collects what is logged while it lives, as "e:message" for errors, "w:" for warnings and "i:" for the rest, in a
// debug build.
class LogLines {
public:
    LogLines() {
        Engine::Application::SetDebugBuild(true);
        Engine::Log::OnWritten += listener;
    }
    ~LogLines() { Engine::Log::OnWritten -= listener; }

    std::vector<std::string> Take() { return std::exchange(lines, {}); }

private:
    std::vector<std::string> lines;
    Engine::Callback<void(Engine::Log::Level, std::string_view)> listener = [this](Engine::Log::Level level,
                                                                                std::string_view message) {
        lines.push_back(std::string(1, "iwe"[static_cast<int>(level)]) + ":" + std::string(message));
    };
};
using Lines = std::vector<std::string>;
