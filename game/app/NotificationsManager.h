#pragma once

#include <set>

#include "engine/core/DateTime.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "game/common/Preference.h"

namespace Game {

// Reminds the player of the pictures of the days to come. Notifications are registered when he leaves the game and
// taken back when he returns; each has a day of its own.
class NotificationsManager : public Modules::General::SingletonBehaviour<NotificationsManager> {
public:
    enum class LocalNotificationType { None = 0, Daily = 1 };
    struct LocalNotificationInfo {
        LocalNotificationType notificationType = LocalNotificationType::None;
        std::string notificationKey;
        std::vector<std::string> notificationTexts; // one is drawn for each
        DESCRIBE(LocalNotificationInfo, (), notificationType, notificationKey, notificationTexts)
    };

    const Preference<bool> AreNotificationsEnabled{"are_notifications_enabled", true};
    bool AreNotificationsRegistered() const { return areNotificationsRegistered; }
    bool AreNotificationsAvailable() const { return AreNotificationsEnabled && areNotificationsRegistered; }
    // Asks the phone for leave to notify; only the first call does something.
    void TryRegisterNotifications();
    // The nearest later time between 10 in the morning and 10 at night.
    static Engine::DateTime VerifyDate(Engine::DateTime date);

protected:
    void OnEnable() override;
    void OnStart() override { TryRegisterNotifications(); }

private:
    void RenewNotifications(bool isFocused);
    void CancelAll();
    void RefreshAll();
    void Refresh(const LocalNotificationInfo& info);
    static int CountPicturesFrom(Engine::DateTime day);

    std::vector<LocalNotificationInfo> notificationInfos;
    int dailyNotificationsCount = 0;
    std::set<std::int64_t> takenDates;
    bool areNotificationsRegistered = false;

    DESCRIBE(NotificationsManager, SingletonBehaviour<NotificationsManager>, notificationInfos, dailyNotificationsCount)
};
DESCRIBE_ENUM(NotificationsManager::LocalNotificationType, None, Daily)

}
