#pragma once

#include <string>

namespace Modules::Legacy::BundlePrefix {

// Names for leaderboards and achievements, made from the application's own. Its parts: of "a.b.c.d" the company is
// "a.b" and the app "c.d"; both are empty when there are fewer than three.
std::string BundleID();
std::string BundleCompanyID();
std::string BundleAppID();
std::string PrefixBundleID();
std::string PrefixLeaderboardID();
std::string PrefixAchievementID();
// The company and the app of any identifier.
std::pair<std::string, std::string> Parts(const std::string& identifier);

}
