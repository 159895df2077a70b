#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "framework/general/settings/ScriptableSingleton.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

// A density of screens with atlases of its own.
struct tmPlatform {
    std::string name, postfix;
    float scale = 1;
    std::string guid;
    bool operator==(const tmPlatform& other) const { return guid == other.guid; }
    DESCRIBE(tmPlatform, (), name, postfix, scale, guid)
};

class tmSettings : public General::ScriptableSingleton<tmSettings> {
public:
    static constexpr std::string_view ResourceFolder = "tmResources/", ResourceLinkPrefix = "tm";
    tmSettings();

    // Which atlases pictures are drawn from, and which ones light and shadow; the second follows the screen's height.
    // Both are chosen at the first question.
    const tmPlatform& CurrentPlatform();
    const tmPlatform& LightmapPlatform();
    // These two are for tools.
    const tmPlatform& TargetPlatform() const { return targetPlatform; }
    const tmPlatform& DefaultPlatform() const { return defaultPlatform; }
    bool ForceStaticGeometry() const { return true; }
    static const std::vector<tmPlatform>& allPlatfrorms() { return Instance()->texturePlatforms; }
    // Null when there is none.
    static const tmPlatform* GetPlatformWithName(std::string_view name);

    std::vector<tmPlatform> texturePlatforms;
    bool autoRebuild = false; // for tools
    bool rebuildMesh = false; // meshes made for single textures are fitted to the atlases
    bool batching = false;
    bool isImmediateTextureLoadEnabled = false, isAtlasesPreloadEnabled = false, isAtlasesUnloadEnabled = true;

private:
    void Choose(tmPlatform& platform, std::string_view name, std::string_view purpose);
    tmPlatform currentPlatform, lightmapPlatform, targetPlatform, defaultPlatform;
    DESCRIBE(tmSettings, Engine::Asset, texturePlatforms, currentPlatform, lightmapPlatform, targetPlatform,
        defaultPlatform, autoRebuild, rebuildMesh, batching, isImmediateTextureLoadEnabled, isAtlasesPreloadEnabled,
        isAtlasesUnloadEnabled)
};

namespace tmUtility {

// The path without the mark of any platform.
std::string PlatformlessPath(std::string path);
// The path with the platform's mark in front of the ending.
std::string PathForPlatform(const std::string& path, const tmPlatform& platform);
std::string NewGUID();

}

}

template <> struct std::hash<Modules::Legacy::tmPlatform> {
    std::size_t operator()(const Modules::Legacy::tmPlatform& platform) const {
        return std::hash<std::string>()(platform.guid);
    }
};
