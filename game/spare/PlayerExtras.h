#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"

// What else can be asked and told about the player.
namespace Game {

// How players are grouped.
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

namespace PlayerExtras {

double HoursSinceFirstLaunch();
double DaysSinceFirstLaunch();
// One step for the achievement with this id.
void ApplyProgress(std::string achievementId);
// Goes to the attribution service alone.
void SendAppsflyerEvent(const std::string& eventName, const std::map<std::string, std::string>& parameters);

}

}
