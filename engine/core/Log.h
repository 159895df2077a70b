#pragma once

#include <exception>
#include <string_view>

#include "engine/core/Event.h"

// Lines for whoever runs the program; safe from any thread, in every build.
namespace Engine::Log {

enum class Level { Information, Warning, Error };

// What is written also goes to the listeners, on the thread that wrote it.
inline Event<Level, std::string_view> OnWritten;

void Information(std::string_view message);
void Warning(std::string_view message);
void Error(std::string_view message);
// An error that was caught and doesn't stop what comes after it.
void Exception(const std::exception_ptr& error, std::string_view where = {});

}
