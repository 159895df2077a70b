#include "legacy/BundlePrefix.h"

#include "engine/device/Application.h"

namespace Modules::Legacy {

std::pair<std::string, std::string> BundlePrefix::Parts(const std::string& identifier) {
    std::size_t first = identifier.find('.'),
                second = first == std::string::npos ? first : identifier.find('.', first + 1);
    if (first == 0 || second == std::string::npos) return {};
    return {identifier.substr(0, second), identifier.substr(second + 1)};
}

std::string BundlePrefix::BundleID() { return Engine::Application::Identifier; }
std::string BundlePrefix::BundleCompanyID() { return Parts(BundleID()).first; }
std::string BundlePrefix::BundleAppID() { return Parts(BundleID()).second; }
std::string BundlePrefix::PrefixBundleID() { return BundleID().append("."); }
std::string BundlePrefix::PrefixLeaderboardID() { return PrefixBundleID() + "gc.lb."; }
std::string BundlePrefix::PrefixAchievementID() { return PrefixBundleID() + "gc.ach."; }

}
