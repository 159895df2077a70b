#pragma once

#include <exception>
#include <filesystem>
#include <string_view>

#include "engine/core/Event.h"

// Lines for the program's makers, and a few for whoever runs it; safe from any thread, in every build.
namespace Engine::Log {

enum class Level { Information, Warning, Error };

// What is written also goes to the listeners, on the thread that wrote it.
inline EventOf<struct Raiser, Level, std::string_view> OnWritten;

// From now on lines go to a file instead of the terminal, and so does what libraries write there. The file of the run
// before is kept beside it, and a run that writes more than a megabyte loses the rest.
void KeepIn(const std::filesystem::path& file);
// For the frame loop: ends the file there also when only libraries write into it.
void KeepShort();
// Something that the player can do something about: the terminal shows it in any case.
void Tell(std::string_view message);

void Information(std::string_view message);
void Warning(std::string_view message);
void Error(std::string_view message);
// An error that was caught and doesn't stop what comes after it.
void Exception(const std::exception_ptr& error, std::string_view where = {});
// Makes a call whose error costs only itself; false when there was one.
template <class Call, class Name> bool Guard(const Call& call, const Name& where) {
    try {
        call();
        return true;
    } catch (...) {
        Exception(std::current_exception(), where);
        return false;
    }
}

}
