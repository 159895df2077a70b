#include "game/app/NotificationsManager.h"

#include "engine/device/Application.h"
#include "framework/general/debug/CustomDebug.h"
#include "framework/general/helpers/ArrayExtension.h"
#include "game/app/ApplicationManager.h"
#include "game/common/CommonUtility.h"
#include "game/pictures/GalleryManager.h"
#include "platform/device/notifications/ZkNotificationManager.h"

namespace Game {

using Engine::DateTime;
using Engine::TimeSpan;
using Modules::Notification::Obsolete::ZkNotificationManager;

DESCRIBED(NotificationsManager::LocalNotificationInfo)
DESCRIBED(NotificationsManager)

static constexpr int MinNotificationHour = 10, MaxNotificationHour = 22;

void NotificationsManager::OnEnable() {
    Listen(ApplicationManager::OnApplicationFocused, &NotificationsManager::RenewNotifications);
}

void NotificationsManager::TryRegisterNotifications() {
    if (areNotificationsRegistered) return;
    ZkNotificationManager::Init();
    areNotificationsRegistered = true;
    RefreshAll();
}

void NotificationsManager::RenewNotifications(bool isFocused) {
    StopAllRoutines(); // he may be back before the frame ends
    if (isFocused)
        CancelAll();
    else
        StartRoutine(CommonUtility::CallInEndOfFrame([this] { RefreshAll(); }));
}

void NotificationsManager::CancelAll() {
    if (!areNotificationsRegistered) return;
    takenDates.clear();
    for (const auto& info : notificationInfos)
        if (!info.notificationKey.empty()) ZkNotificationManager::CancelAllLocalNotification(info.notificationKey);
}

void NotificationsManager::RefreshAll() {
    CancelAll();
    if (!AreNotificationsAvailable()) return Modules::General::CustomDebug::Log("Notifications are not available");
    for (const auto& info : notificationInfos)
        if (info.notificationType == LocalNotificationType::Daily) Refresh(info);
}

void NotificationsManager::Refresh(const LocalNotificationInfo& info) {
    DateTime date = VerifyDate(DateTime::Today().AddDays(1) + TimeSpan::FromHours(MinNotificationHour));
    while (takenDates.contains(date.Ticks())) date = date.AddDays(1);
    int count = std::min(dailyNotificationsCount, CountPicturesFrom(date));
    for (int i = 0; i < count; i++, date = date.AddDays(1)) {
        while (!takenDates.insert(date.Ticks()).second) date = date.AddDays(1);
        std::string text = Modules::General::ArrayExtension::RandomObject(info.notificationTexts);
        if (info.notificationKey.empty() || text.empty()) continue;
        ZkNotificationManager::ScheduleLocalNotification(
            {info.notificationKey, text, Engine::Application::ProductName, text, date, 1, {}});
    }
}

int NotificationsManager::CountPicturesFrom(DateTime day) {
    int count = 0;
    GalleryManager::Instance()->ForEachDay(
        [&](const Artwork&, const CalendarData& each) { count += each.CompareDates(day) >= 0; });
    return count;
}

DateTime NotificationsManager::VerifyDate(DateTime date) {
    if (date.Hour() < MinNotificationHour) return date.Date() + TimeSpan::FromHours(MinNotificationHour);
    if (date.Hour() > MaxNotificationHour) return date.Date().AddDays(1) + TimeSpan::FromHours(MinNotificationHour);
    return date;
}

}
