#pragma once

#include <vector>

#include "engine/assets/Asset.h"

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

}
