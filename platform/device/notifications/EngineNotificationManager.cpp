#include "platform/device/notifications/EngineNotificationManager.h"

#include "engine/core/Text.h"
#include "phone/Notifications.h"

namespace Modules::Notification::EngineNotificationManager {

using Settings = EngineNotificationSettings;

static constexpr int DefaultImportance = 3;

void Initialize(const std::function<void()>& onComplete) {
    Phone::Notifications::RegisterChannel(
        Settings::ChannelId, Settings::ChannelName, Settings::ChannelDescription, DefaultImportance);
    if (onComplete) onComplete();
}

std::string ScheduleLocalNotification(const std::string& title, const std::string& text, Engine::DateTime fireTime) {
    auto settings = Settings::Instance();
    return std::to_string(Phone::Notifications::Schedule(Settings::ChannelId, title, text, settings->SmallIconName(),
        settings->LargeIconName(), fireTime.ToGeneralText()));
}

void ClearNotification(const std::string& identifier) {
    Phone::Notifications::Cancel(Engine::Text::ToInt(identifier).value_or(0));
}
void ClearAllNotifications() { Phone::Notifications::CancelAll(); }

}

namespace Modules::Notification {

DESCRIBED(EngineNotificationSettings)

}
