#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "framework/general/ScriptableSingleton.h"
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

    // Of the pictures, and of those with light and shadow, which follow the screen. Chosen at the first question.
    const tmPlatform& CurrentPlatform();
    const tmPlatform& LightmapPlatform();
    // Null when there is none.
    const tmPlatform* GetPlatformWithName(std::string_view name) const;

    std::vector<tmPlatform> texturePlatforms;
    bool rebuildMesh = false; // meshes made for single textures are fitted to the atlases
    bool batching = false;
    bool isImmediateTextureLoadEnabled = false, isAtlasesPreloadEnabled = false, isAtlasesUnloadEnabled = true;

private:
    void Choose(tmPlatform& platform, std::string_view name, std::string_view purpose);
    tmPlatform currentPlatform, lightmapPlatform;
    DESCRIBE(tmSettings, Engine::Asset, texturePlatforms, currentPlatform, lightmapPlatform, rebuildMesh, batching, isImmediateTextureLoadEnabled,
        isAtlasesPreloadEnabled, isAtlasesUnloadEnabled)
};

namespace tmUtility {

// Without the mark of any platform.
std::string PlatformlessPath(std::string path);
// With the platform's mark in front of the ending.
std::string PathForPlatform(const std::string& path, const tmPlatform& platform);
std::string NewGUID();

}

}
