#pragma once

#include <string>
#include <string_view>

// Texts that are paths or addresses.
namespace Modules::General::PathUtils {

enum class PathPatternType { File = 1, Directory = 2 };

std::string GetDataRoot();
// In the folder of files that the game reads as they are; without an extension the name is used alone.
std::string GetStreamingAssetsFile(std::string_view fileName, const char* extension);
std::string GetStreamingAssetsCsv(std::string_view fileName);
std::string GetStreamingAssetsPng(std::string_view fileName);
std::string GetStreamingAssetsCaf(std::string_view fileName);

std::string AppendPathComponent(std::string_view path, std::string_view pathComponent);
std::string AppendPathExtension(std::string_view path, std::string_view pathExtension);
std::string AppendWwwFilePrefix(std::string_view path);
std::string AppendWwwJarPrefix(std::string_view path);
// The path without its ending; empty when it has none. A full stop in a folder's name or at either end of the text
// starts no ending.
std::string RemovePathExtension(std::string_view path);
std::string RemoveLastPathComponent(std::string_view path);
// The text as one word of a shell's command, whatever stands in it.
std::string ShellString(std::string_view text);
std::string ValidatePathSeparators(std::string_view path);

// The first file or folder below the game's data whose path ends like the pattern; only its last part may hold "*" and
// "?".
std::string FindPathByPattern(std::string_view pathPattern, PathPatternType pathPatternType);

}
