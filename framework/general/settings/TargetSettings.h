#pragma once

#include <string>

#include "framework/container/PlatformInfo.h"
#include "framework/general/settings/ScriptableSingleton.h"

namespace Modules::General {

// How the program is called in each store.
class TargetSettings : public ScriptableSingleton<TargetSettings> {
public:
    struct PlatformSettings {
        std::string applicationIdentifier, applicationName, applicationCompany, engineProjectId, versionName;
        DESCRIBE(PlatformSettings, (), applicationIdentifier, applicationName, applicationCompany, engineProjectId,
            versionName)
    };
    // The settings for the store that this build is made for; throws when it has none.
    const PlatformSettings& For(Halvex::AndroidTarget target) const;

    static std::string ApplicationIdentifier() { return Current().applicationIdentifier; }
    static std::string ApplicationName() { return Current().applicationName; }
    static std::string ApplicationCompany() { return Current().applicationCompany; }
    static std::string EngineProjectId() { return Current().engineProjectId; }
    static std::string VersionName() { return Current().versionName; }

private:
    static const PlatformSettings& Current() { return Instance()->For(Halvex::PlatformInfo::Target); }

    PlatformSettings iosSettings, androidSettings, amazonSettings;
    DESCRIBE(TargetSettings, ScriptableSingleton<TargetSettings>, iosSettings, androidSettings, amazonSettings)
};

}
