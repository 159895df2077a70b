#pragma once

#include <atomic>
#include <mutex>
#include <vector>

#include "framework/general/abstraction/Notifications.h"
#include "framework/general/start/InitializationQueue.h"

namespace Modules::Notification {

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
    static void DescribeAttributes(Engine::Type& type);
};

}
