#pragma once

#include <map>
#include <string>

// What the program knows about the build it comes from.
namespace Modules::General::BuildInfo {

inline constexpr bool IsDebugBuild = false;
inline constexpr bool IsUaBuild = false;
inline constexpr bool IsChinaBuild = false;

// What the build server writes: the names of its values, and of its file.
inline constexpr const char* BuildNumberKey = "BuildNumber";
inline constexpr const char* BranchKey = "GitBranch";
inline constexpr const char* GitCommitHashKey = "GitCommitHash";
inline constexpr const char* BuildInfoFileResourcePath = "jenkins_build_info";

// All that the build server wrote, read once; empty when there is no such file.
const std::map<std::string, std::string>& BuildInfoDictionary();
// One of its values; empty for an unknown key.
std::string GetInfoByKey(const std::string& key);

}
