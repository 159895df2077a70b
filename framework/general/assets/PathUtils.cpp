#include "framework/general/assets/PathUtils.h"

#include <filesystem>
#include <fnmatch.h>

#include "engine/device/Application.h"
#include "framework/general/debug/CustomDebug.h"

namespace Modules::General::PathUtils {

using std::filesystem::path;

std::string GetDataRoot() { return Engine::Application::StreamingAssetsFolder().string(); }

std::string GetStreamingAssetsFile(std::string_view fileName, const char* extension) {
    std::string file = AppendPathComponent(GetDataRoot(), fileName);
    return extension ? AppendPathExtension(file, extension) : file;
}

std::string GetStreamingAssetsCsv(std::string_view fileName) { return GetStreamingAssetsFile(fileName, "csv"); }
std::string GetStreamingAssetsPng(std::string_view fileName) { return GetStreamingAssetsFile(fileName, "png"); }
std::string GetStreamingAssetsCaf(std::string_view fileName) { return GetStreamingAssetsFile(fileName, "caf"); }

std::string AppendPathComponent(std::string_view str, std::string_view pathComponent) {
    return (path(str) / pathComponent).string();
}
std::string AppendPathExtension(std::string_view str, std::string_view pathExtension) {
    return std::string(str) + "." + std::string(pathExtension);
}

static std::string WithPrefix(std::string_view str, std::string_view prefix) {
    return str.find(prefix) == std::string_view::npos ? std::string(prefix) + std::string(str) : std::string(str);
}
std::string AppendWwwFilePrefix(std::string_view str) { return WithPrefix(str, "file://"); }
std::string AppendWwwJarPrefix(std::string_view str) { return WithPrefix(str, "jar:"); }

static std::string CutBeforeLast(std::string_view str, char mark) {
    if (str.size() < 2) return {};
    std::size_t place = str.rfind(mark, str.size() - 2);
    return place == std::string_view::npos ? std::string() : std::string(str.substr(0, place));
}

std::string RemovePathExtension(std::string_view str) {
    std::string cut = CutBeforeLast(str, '.');
    return str.find('/', cut.size()) == std::string_view::npos ? cut : std::string();
}

std::string RemoveLastPathComponent(std::string_view str) { return CutBeforeLast(str, path::preferred_separator); }

std::string ShellString(std::string_view text) {
    std::string result = "\"";
    for (char letter : text) {
        if (std::string_view("\\\"$`").find(letter) != std::string_view::npos) result += '\\';
        result += letter;
    }
    return result + "\"";
}

std::string ValidatePathSeparators(std::string_view s) {
    std::string result;
    for (std::size_t start = 0; start < s.size();) {
        std::size_t end = std::min(s.find_first_of("/\\", start), s.size());
        if (end > start)
            result += (result.empty() ? "" : std::string(1, path::preferred_separator)) +
                std::string(s.substr(start, end - start));
        start = end + 1;
    }
    return result;
}

std::string FindPathByPattern(std::string_view pathPattern, PathPatternType pathPatternType) {
    if (pathPatternType != PathPatternType::File && pathPatternType != PathPatternType::Directory) {
        CustomDebug::LogWarning("Unknown path pattern type!");
        return {};
    }
    path pattern = ValidatePathSeparators(pathPattern);
    if (pattern.empty()) return {};

    std::string found;
    bool isDirectory = pathPatternType == PathPatternType::Directory;
    std::string folders = pattern.has_parent_path() ? "/" + pattern.parent_path().string() : "";
    std::error_code error;
    for (const auto& entry :
        std::filesystem::recursive_directory_iterator(Engine::Application::AssetsFolder(), error)) {
        if (entry.is_directory() != isDirectory ||
            fnmatch(pattern.filename().c_str(), entry.path().filename().c_str(), 0) != 0)
            continue;
        if (!entry.path().parent_path().string().ends_with(folders)) continue;
        if (!found.empty()) {
            CustomDebug::LogWarning(
                "Found multiple paths with pattern: " + pattern.string() + ". It may leads to inconsistent results!");
            break;
        }
        found = entry.path().string();
    }
    return found;
}

}
