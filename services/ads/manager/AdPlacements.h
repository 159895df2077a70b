#pragma once

#include <map>

#include "framework/general/abstraction/Advertising.h"

namespace Modules::Advertising {

// The named moments at which advertisements may be shown, and the named conditions they must meet. A placement passes
// when all its conditions do, the lowest priority number first, and then its own checker.
class AdPlacements {
public:
    using AdModule = General::Abstraction::AdModule;

    // A condition of the same module and name is replaced.
    void Add(General::Abstraction::AdAvailabilityParameter parameter);
    // Takes the conditions and the checker of the existing placement it names and adds its own; a placement of the same
    // name is replaced. An unknown condition throws KeyNotFoundError, an unknown placement ArgumentError.
    void Add(const General::Abstraction::AdPlacementModel& model);

    // Whether a placement meets one condition, which must be known.
    bool Meets(AdModule module, const std::string& condition, const std::string& placement) const {
        return parameters.at({module, condition}).IsAvailable(placement);
    }
    bool Has(AdModule module, const std::string& placement) const { return Find(module, placement); }
    // An unknown placement is judged like "Default" from then on.
    bool IsAvailable(AdModule module, const std::string& placement);

private:
    struct Placement {
        std::vector<General::Abstraction::AdAvailabilityParameter> conditions;
        General::Abstraction::PlacementCheck checker;
    };
    using Key = std::pair<AdModule, std::string>;
    const Placement* Find(AdModule module, const std::string& placement) const;

    std::map<Key, General::Abstraction::AdAvailabilityParameter> parameters;
    std::map<Key, Placement> placements;
};

// How rewarded videos pay, by the player's level.
class AdsRewardedVideoPlacements {
public:
    using Settings = General::Abstraction::AbTestRvSettings;
    // Throws DuplicateKeyError for a placement given twice.
    void Add(const General::Abstraction::RvPlacementAbTestData& data);
    // Throws ArgumentError for an unknown placement and a level below 1.
    General::Abstraction::RewardedVideoPlacementSettings GetPlacementSettings(
        const std::string& placement, int level) const;

private:
    std::map<std::string, Settings> remoteRewardsSettings;
};

}
