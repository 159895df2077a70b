#include "services/analytics/FirebaseModules.h"

#include "engine/core/Log.h"
#include "framework/general/debug/CustomDebug.h"

namespace Modules::Analytics {

namespace CustomDebug = General::CustomDebug;

Engine::Task<> FirebaseInitializationImplementation::Initialize() {
    return Engine::Workers::Run([] {
        std::string missing = Phone::Firebase::CheckAndFixDependencies();
        if (!missing.empty()) Engine::Log::Error("Could not resolve all Firebase dependencies: " + missing);
    });
}

void FirebaseAnalyticsImplementation::SetUserConsent(bool isGiven) {
    CustomDebug::LogFormat("[Firebase] Requested set user consent to {0}", isGiven);
    Phone::Firebase::SetAnalyticsCollectionEnabled(isGiven);
    CustomDebug::LogFormat("[Firebase] Set user consent to {0}", isGiven);
}

}
