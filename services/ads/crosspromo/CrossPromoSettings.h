#pragma once

#include "framework/general/settings/ScriptableSingleton.h"

namespace CrossPromo {

class ApiClient;

// Where the maker's other games are advertised from. The server, "crosspromo.server", and the program's name and secret
// there, "crosspromo.app" and "crosspromo.secret", belong to the deployment.
class CrossPromoSettings : public Modules::General::ScriptableSingleton<CrossPromoSettings> {
public:
    const std::string& Version() const { return version; }
    bool IsDebug() const { return isDebug; }
    // Empty, with a line in the log, while the deployment lacks something.
    std::shared_ptr<ApiClient> CreateApiClient() const;

private:
    std::string version = "1.8.0";
    bool isDebug = false;
    DESCRIBE(CrossPromoSettings, Modules::General::ScriptableSingleton<CrossPromoSettings>, version, isDebug)
};

}
