#pragma once

#include "framework/general/abstraction/Advertising.h"

namespace Modules::General {
class IStatisticsManager;
}
namespace Modules::General::Abstraction {
class IPrivacyManager;
}

namespace Modules::Advertising {

// The facts as the framework's own managers know them, for games that have nothing to add. A change is told
// only after somebody has asked for the fact itself.
class AdsNecessaryInfoServiceImplementation : public General::Abstraction::IAdvertisingNecessaryInfo,
                                              public Engine::Object {
public:
    bool IsPersonalDataDeleted() const override;
    int CurrentPlayerLevel() const override; // -1 when nobody counts levels

private:
    mutable std::shared_ptr<General::Abstraction::IPrivacyManager> privacyManager;
    mutable std::shared_ptr<General::IStatisticsManager> statisticsManager;
};

}
