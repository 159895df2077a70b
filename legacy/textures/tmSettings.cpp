/*
 * Picks the platforms whose atlases are used and turns paths of one platform into those of another
 * by swapping the postfix. A choice is made at the first question and then stays.
 */
#include "legacy/textures/tmSettings.h"

#include "engine/core/Guid.h"
#include "engine/core/Text.h"
#include "engine/device/Application.h"
#include "framework/general/debug/CustomDebug.h"

namespace Modules::Legacy {

DESCRIBED(tmPlatform)
DESCRIBED(tmSettings)

tmSettings::tmSettings()
    : texturePlatforms{{"Android HD", "@hd", 1.5f, tmUtility::NewGUID()},
          {"Android FullHD", "@fhd", 2.25f, tmUtility::NewGUID()},
          {"Android QuadHD", "@qhd", 3, tmUtility::NewGUID()}} {}

const tmPlatform* tmSettings::GetPlatformWithName(std::string_view name) {
    for (const tmPlatform& platform : allPlatfrorms())
        if (platform.name == name) return &platform;
    return nullptr;
}

// A platform that has a name is left alone. Otherwise the named one is copied, or the first in the
// list if the name is unknown. With an empty list it stays unnamed, and the next question tries
// again.
void tmSettings::Choose(tmPlatform& platform, std::string_view name, std::string_view purpose) {
    if (!platform.name.empty()) return;
    const tmPlatform* found = GetPlatformWithName(name);
    if (!found && !texturePlatforms.empty()) found = &texturePlatforms.front();
    if (!found) return;
    platform = *found;
    CustomDebug::Log(std::string(purpose) + " platform : " + platform.name);
}

const tmPlatform& tmSettings::CurrentPlatform() {
    Choose(currentPlatform, "Android FullHD", "texture");
    return currentPlatform;
}

const tmPlatform& tmSettings::LightmapPlatform() {
    // A height of 1080 gives "Android FullHD", and 1400 already gives "Android QuadHD". Later
    // changes of height have no effect once a platform is chosen.
    float height = Application::ScreenSize().y;
    Choose(lightmapPlatform,
        height < 1000       ? "Android HD"
            : height < 1400 ? "Android FullHD"
                            : "Android QuadHD",
        "lightmap");
    return lightmapPlatform;
}

std::string tmUtility::PlatformlessPath(std::string path) {
    // An empty postfix marks nothing and is skipped.
    for (const tmPlatform& platform : tmSettings::allPlatfrorms())
        if (!platform.postfix.empty()) path = Text::Replace(std::move(path), platform.postfix, "");
    return path;
}

std::string tmUtility::PathForPlatform(const std::string& path, const tmPlatform& platform) {
    if (path.empty()) return path;
    std::size_t folder = path.rfind('/') + 1, ending = path.rfind('.');
    if (ending == std::string::npos || ending < folder) ending = path.size();
    return path.substr(0, folder) + PlatformlessPath(path.substr(folder, ending - folder)) + platform.postfix +
        path.substr(ending);
}

std::string tmUtility::NewGUID() { return Guid::New().ToPlainText(); }

}
