#pragma once

#include <map>
#include <string>

// What else can be asked and told about the player.
namespace Game::PlayerExtras {

double HoursSinceFirstLaunch();
double DaysSinceFirstLaunch();
// One step for the achievement with this id.
void ApplyProgress(std::string achievementId);
// Goes to the attribution service alone.
void SendAppsflyerEvent(const std::string& eventName, const std::map<std::string, std::string>& parameters);

}
