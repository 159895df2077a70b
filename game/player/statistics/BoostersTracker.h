#pragma once

#include <string>

// Tells what becomes of the hints: where they come from and what they are used for.
namespace Game::BoostersTracker {

void TrackClick(const std::string& source);
void TrackGet(const std::string& source, int count);
void TrackUse(const std::string& source);
void TrackOffer(const std::string& source);
void TrackProlong(float seconds);

}
