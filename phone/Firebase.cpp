#include "phone/Firebase.h"

#include <atomic>

#include "phone/Calls.h"

namespace Phone::Firebase {

static std::atomic<bool> isCollecting = false;

std::string CheckAndFixDependencies() { return {}; }

void SetAnalyticsCollectionEnabled(bool value) {
    isCollecting = value;
    Calls::Note(std::string("Firebase collection ") + (value ? "on" : "off"));
}

void LogEvent(const std::string& name, const std::map<std::string, Value>& parameters) {
    if (!isCollecting) return;
    std::string line = "Firebase event " + name;
    for (const auto& [key, value] : parameters) {
        line += " " + key + "=";
        if (auto* text = std::get_if<std::string>(&value))
            line += *text;
        else if (auto* number = std::get_if<std::int64_t>(&value))
            line += std::to_string(*number);
        else
            line += std::to_string(std::get<double>(value));
    }
    Calls::Note(line);
}

void SetUserProperty(const std::string& name, const std::string& value) {
    Calls::Note("Firebase property " + name + "=" + value);
}
void SetCurrentScreen(const std::string& name, const std::string& screenClass) {
    Calls::Note("Firebase screen " + name + " " + screenClass);
}
void SetUserId(const std::string&) { Calls::Note("Firebase user"); }

}
