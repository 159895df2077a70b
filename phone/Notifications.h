#pragma once

#include <string>
#include <vector>

#include "engine/core/Type.h"

// Local notifications that the phone will show even when the game isn't running; kept on disk.
namespace Phone::Notifications {

struct Scheduled {
    std::string key;
    int id = 0;
    std::string title, description, fireDate; // "12/24/2026 10:30:00"
    int repeatDays = 0;
    DESCRIBE(Scheduled, (), key, id, title, description, fireDate, repeatDays)
};

std::vector<Scheduled> All();

}
