#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <vector>

#include "engine/core/DateTime.h"
#include "engine/core/Task.h"
#include "framework/general/abstraction/Notifications.h"
#include "framework/general/settings/ScriptableSingleton.h"
#include "framework/general/start/InitializationQueue.h"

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

using Engine::DateTime;
using General::Abstraction::NotificationData;

// Reminds the player once a day while the game is in the background. What is registered goes to the phone when the
// program is left, and is taken back when it returns. Nothing comes at night, and an hour lies between two
// notifications. Every thread may use it; the phone tells it on one of its own that the program is left.
class NotificationManager : public General::Abstraction::INotificationManager, public General::IInitializableService {
public:
    // For callers that the start-up queue doesn't serve.
    static NotificationManager& Instance();

    bool AreNotificationsEnabled() const override { return areNotificationsEnabled; }
    // The player's choice counts from the next time the program is left.
    void SetNotificationsEnabled(bool value) override;
    // The phone's numbers for each of the callers' names.
    std::map<std::string, std::vector<std::string>> RegisteredNotificationsIdentifiers() const override {
        std::lock_guard guard(lock);
        return registeredNotificationsIdentifiers;
    }
    void Initialize() override;
    void InitializeService(
        General::IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;
    // False when none of its days is free.
    bool RegisterLocalNotification(const NotificationData& notificationData) override;
    void UnregisterLocalNotification(const std::string& notificationId) override;
    void ClearAllNotifications() override;

private:
    void OnApplicationEnteredBackground(bool isEntered);
    void ScheduleLocalNotification(const NotificationData& notificationData);
    // The days on which it comes: those that are still to come and that nobody has taken.
    std::vector<DateTime> TakeDates(const NotificationData& notificationData);
    bool CanRegisterNotificationForDate(DateTime date, const std::string& identifier) const;
    DateTime VerifyDate(DateTime date) const;

    std::atomic<bool> areNotificationsEnabled = true;
    mutable std::mutex lock;
    Engine::Listening listening;
    std::vector<NotificationData> registeredNotifications;
    std::map<std::string, std::vector<std::string>> registeredNotificationsIdentifiers;
    std::vector<DateTime> notificationDates; // taken by those that are registered

    DESCRIBE(NotificationManager, (General::Abstraction::INotificationManager, General::IInitializableService))
    static void DescribeAttributes(Engine::Type& type) {
        General::TakePlace<General::Abstraction::INotificationManager>(type, 6);
    }
};

}
