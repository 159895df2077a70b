/*
 * Decides whether an advertisement may be shown at a named moment, and looks up what a rewarded
 * video pays at a level. Conditions are stored first; each placement then copies those it names,
 * and those of its parent, into one sorted list. So conditions must be added before the placements
 * that use them and parents before children, and a later replacement doesn't reach placements
 * already built. IsAvailable walks that list and builds a placement for an unknown name on demand.
 */
#include "services/ads/manager/AdPlacements.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Type.h"
#include "framework/general/debug/CustomDebug.h"

namespace Modules::Advertising {

using namespace General::Abstraction;
using Engine::NameOf;
using General::CustomDebug::LogWarningFormat;

void AdPlacements::Add(AdAvailabilityParameter parameter) {
    Key key{parameter.parameterModule, parameter.parameterName};
    if (parameters.contains(key))
        LogWarningFormat("Update {0} placement {1} availability", NameOf(key.first), key.second);
    parameters[key] = std::move(parameter);
}

void AdPlacements::Add(const AdPlacementModel& model) {
    Placement placement;
    for (const std::string& name : model.availabilityParametersKeys) {
        auto found = parameters.find({model.placementModule, name});
        if (found == parameters.end())
            throw Engine::KeyNotFoundError(
                "There is no condition " + name + " for " + NameOf(model.placementModule) + ".");
        placement.conditions.push_back(found->second);
    }
    placement.checker = model.placementAvailabilityChecker;
    if (!model.existedPlacementName.empty()) {
        const Placement* parent = Find(model.placementModule, model.existedPlacementName);
        if (!parent)
            throw Engine::ArgumentError(
                NameOf(model.placementModule) + " placement with name " + model.placementName + " doesn't exist");
        placement.conditions.insert(placement.conditions.end(), parent->conditions.begin(), parent->conditions.end());
        // With two checkers both must pass, and both are run, the inherited one first, even when
        // it has already said no.
        if (!placement.checker)
            placement.checker = parent->checker;
        else if (parent->checker)
            placement.checker = [own = placement.checker, inherited = parent->checker](const std::string& name) {
                bool isInherited = inherited(name);
                return own(name) && isInherited;
            };
    }
    // The sort is stable, so among equal priorities the placement's own conditions stay ahead of
    // the inherited ones.
    std::stable_sort(placement.conditions.begin(), placement.conditions.end(),
        [](const auto& a, const auto& b) { return a.priority < b.priority; });
    placements[{model.placementModule, model.placementName}] = std::move(placement);
}

const AdPlacements::Placement* AdPlacements::Find(AdModule module, const std::string& name) const {
    auto found = placements.find({module, name});
    return found == placements.end() ? nullptr : &found->second;
}

bool AdPlacements::IsAvailable(AdModule module, const std::string& name) {
    const Placement* placement = Find(module, name);
    if (!placement) {
        auto first = placements.lower_bound({module, ""});
        bool hasOthers = first != placements.end() && first->first.first == module;
        if (hasOthers && module == AdModule::Interstitial)
            LogWarningFormat("Can't find {0} placement for {1}. Default placements configuration will be used",
                NameOf(module), name);
        if (!Has(module, AdPlacementType::DefaultPlacement)) {
            Engine::Log::Error("Can't find " + NameOf(module) + " placement for " +
                (hasOthers ? AdPlacementType::DefaultPlacement : name));
            return false;
        }
        // The new entry takes everything from the default one, but its checks still get the name
        // that was asked for. It is stored, so the next call finds it without a warning.
        Add(AdPlacementModel{module, name, AdPlacementType::DefaultPlacement});
        placement = Find(module, name);
    }
    // Stops at the first condition that fails, so a high priority number keeps a check from
    // running needlessly. A check may itself call IsAvailable and insert a placement; std::map
    // doesn't move its entries, so the pointer stays valid.
    return std::all_of(placement->conditions.begin(), placement->conditions.end(),
               [&](const auto& condition) { return condition.IsAvailable(name); }) &&
        (!placement->checker || placement->checker(name));
}

void AdsRewardedVideoPlacements::Add(const RvPlacementAbTestData& data) {
    if (!remoteRewardsSettings.emplace(data.PlacementName, data.RvSettings).second)
        throw Engine::DuplicateKeyError("Rewarded videos have two settings for " + data.PlacementName + ".");
}

RewardedVideoPlacementSettings AdsRewardedVideoPlacements::GetPlacementSettings(
    const std::string& placement, int level) const {
    auto found = remoteRewardsSettings.find(placement);
    if (found == remoteRewardsSettings.end()) throw Engine::ArgumentError("Placement " + placement + " is not valid");
    if (level <= 0) throw Engine::ArgumentError("Not valid level for " + placement);
    const auto& [main, loop, reward] =
        std::tie(found->second.RewardedMain, found->second.RewardedLoop, found->second.RewardValue);
    // Levels count from 1, and the check above keeps the cast from wrapping. With three main and
    // two loop entries, levels 1 to 3 read main, level 4 gives (3 - 3) % 2 = 0 and level 5 gives
    // 1, and level 6 is back at loop entry 0. Past main with an empty loop the state stays None.
    std::size_t index = static_cast<std::size_t>(level) - 1;
    auto state = RewardedVideoShowingAdsState::None;
    if (index < main.size())
        state = main[index];
    else if (!loop.empty())
        state = loop[(index - main.size()) % loop.size()];
    return {state, reward};
}

}
