#pragma once

#include <map>
#include <string>
#include <variant>

// The outside service that counts what players do, as its library offers it. What it is told stands in the list of
// calls.
namespace Phone::Firebase {

using Value = std::variant<std::int64_t, double, std::string>;

// What is missing on this phone; empty when everything is there.
std::string CheckAndFixDependencies();
// While collection is off, events are dropped.
void SetAnalyticsCollectionEnabled(bool value);
void LogEvent(const std::string& name, const std::map<std::string, Value>& parameters);
void SetUserProperty(const std::string& name, const std::string& value);
void SetCurrentScreen(const std::string& name, const std::string& screenClass);
void SetUserId(const std::string& id);

}
