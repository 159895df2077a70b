#pragma once

#include <string>
#include <vector>

#include "engine/core/Type.h"

// Local notifications that the phone will show even when the game isn't running; kept on disk.
namespace Phone::Notifications {

struct Scheduled {
    std::string key;                              // empty for those of the system's own scheduler
    std::string id, title, description, fireDate; // "12/24/2026 10:30:00"
    int repeatDays = 0;
    DESCRIBE(Scheduled, (), key, id, title, description, fireDate, repeatDays)
};

std::vector<Scheduled> All();

// The system's own scheduler: each notification comes once, in the way of its channel. Answers its number.
void RegisterChannel(const std::string& id, const std::string& name, const std::string& description, int importance);
int Schedule(const std::string& channel, const std::string& title, const std::string& text,
    const std::string& smallIcon, const std::string& largeIcon, const std::string& fireDate);
void Cancel(int number);
void CancelAll();

}
