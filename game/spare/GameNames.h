#pragma once

#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Type.h"

// More fixed names, and records of how players are grouped.
namespace Game {

// Addresses that whoever publishes the game sets; until then they are empty.
namespace ApplicationURLs {
std::string IosAppURL();
std::string TermOfUse();
std::string PrivacyPolicy();
}

// Names for places of interstitials in reports.
namespace AdsInterstitialPlaceKeys {
inline constexpr const char *None = "none", *GameplayEnter = "gameplay_enter", *ResultScreenHide = "result_screen_hide",
                            *GameplayHide = "gameplay_screen_hide", *AfterAppSuspend = "after_app_suspend",
                            *FragmentCompletion = "fragment_completion";
}

struct UserGroupInfo {
    int groupId = 0, boosterType = 0;
    DESCRIBE(UserGroupInfo, (), groupId, boosterType)
};
class UserGroupsSettings : public Engine::Asset {
public:
    const std::vector<UserGroupInfo>& UserGroupInfos() const { return userGroupInfos; }

private:
    std::vector<UserGroupInfo> userGroupInfos;
    DESCRIBE(UserGroupsSettings, Engine::Asset, userGroupInfos)
};

}
