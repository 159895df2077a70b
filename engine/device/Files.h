#pragma once

#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Encoding.h"

// Files and folders. What can't be done throws InputOutputError that names the path.
namespace Engine::Files {

using Path = std::filesystem::path;

bool Exists(const Path& file);
bool FolderExists(const Path& folder);
void CreateFolder(const Path& folder);          // with everything above it
void DeleteFolder(const Path& folder);          // with everything in it; a missing one is fine
void Delete(const Path& file);                  // a missing one is fine
void Copy(const Path& from, const Path& to);    // fails when the target exists
void Move(const Path& from, const Path& to);    // also to another disk; fails when the target exists
void Replace(const Path& from, const Path& to); // moves over whatever is there, in one step
// Every file below a folder whose name fits a pattern like "*.json", sorted.
std::vector<Path> List(const Path& folder, std::string_view pattern = "*", bool deep = true);

Bytes Read(const Path& file);
std::string ReadText(const Path& file);

// A file's new content, written beside it under a name that nobody else uses meanwhile. What isn't finished leaves
// nothing behind. Devices and pipes take what comes at once.
class Draft {
public:
    explicit Draft(Path file);
    ~Draft();
    Draft(const Draft&) = delete;
    Draft& operator=(const Draft&) = delete;
    void Write(std::span<const std::uint8_t> content);
    // Puts it in the file's place when it has reached the disk. With a path for it, what was there before is found
    // under that afterwards.
    void Finish(const Path& previous = {});

private:
    void Close();
    Path file, beside; // beside is empty where it is written in place
    int descriptor;
};

// The file holds its old content or the new one at every moment, also when the process is killed or the disk is full:
// the new content goes to a file beside it, reaches the disk and takes its place. For every file that is rewritten.
// With a second path, what was there before is found under it afterwards.
void WriteSafely(const Path& file, std::span<const std::uint8_t> content, const Path& previous = {});
void WriteSafely(const Path& file, std::string_view content);
// Has reached the disk when it returns.
void Append(const Path& file, std::span<const std::uint8_t> content);
void Append(const Path& file, std::string_view content);

// Takes a file, made when missing, until this process ends, however it ends. Answers 0 when it is taken now, also where
// files can't be taken; else the process that has it, or -1 when that one can't be seen from here.
int Claim(const Path& file);

// The user's own folder, also where nobody has set $HOME.
Path HomeFolder();
// The one in it that desktops let their users choose: by $XDG_CONFIG_HOME, else ".config".
Path UserFolder(const char* variable, const Path& usual);

// The path of a name inside a folder. Throws ArgumentError when the name would lead out of it.
Path Inside(const Path& folder, std::string_view name);

}
