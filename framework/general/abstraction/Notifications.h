#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/DateTime.h"

namespace Modules::General::Abstraction {

struct NotificationData {
    std::string notificationId, notificationText;
    Engine::DateTime fireDate;
    int notificationShowCount = 0;
    std::string notificationTitle;
};

class INotificationManager : public Engine::Interface {
public:
    virtual bool AreNotificationsEnabled() const = 0;
    virtual void SetNotificationsEnabled(bool value) = 0;
    virtual std::map<std::string, std::vector<std::string>> RegisteredNotificationsIdentifiers() const = 0;
    virtual void Initialize() = 0;
    virtual bool RegisterLocalNotification(const NotificationData& notificationData) = 0;
    virtual void UnregisterLocalNotification(const std::string& notificationId) = 0;
    virtual void ClearAllNotifications() = 0;
};

}
