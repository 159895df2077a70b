#pragma once

#include <functional>

#include "engine/core/DateTime.h"
#include "engine/core/Task.h"
#include "framework/general/settings/ScriptableSingleton.h"

namespace Modules::Notification {

// How the system shows the game's notifications.
class EngineNotificationSettings : public General::ScriptableSingleton<EngineNotificationSettings> {
public:
    static constexpr const char *ChannelId = "default_channel", *ChannelName = "Application Notifications",
                                *ChannelDescription = "All application android notifications";
    const std::string& SmallIconName() const { return smallIconName; }
    const std::string& LargeIconName() const { return largeIconName; }
    bool ShowInForeground() const { return showInForeground; } // for other platforms

private:
    std::string smallIconName = "app_icon_small", largeIconName = "app_icon_large";
    bool showInForeground = true;
    DESCRIBE(EngineNotificationSettings, General::ScriptableSingleton<EngineNotificationSettings>, smallIconName,
        largeIconName, showInForeground)
};

// The way to the system's own scheduler of notifications.
namespace EngineNotificationManager {

void Initialize(const std::function<void()>& onComplete);
// Answers the system's name for the notification.
std::string ScheduleLocalNotification(const std::string& title, const std::string& text, Engine::DateTime fireTime);
void ClearNotification(const std::string& identifier);
void ClearAllNotifications();
// Nothing to do here; other platforms ask the player first.
inline Engine::Task<> SendAuthorizationRequest() { return Engine::Task<>::Done(); }

}

}
