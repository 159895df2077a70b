#include "platform/device/notifications/NotificationManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Application.h"
#include "framework/general/storage/CustomPreferences.h"
#include "phone/Notifications.h"
#include "platform/device/ZkApplicationStateRegister.h"

namespace Modules::Notification {

using Settings = EngineNotificationSettings;
using Engine::TimeSpan;

DESCRIBED(EngineNotificationSettings)
DESCRIBED(NotificationManager)

static constexpr const char* AreNotificationsEnabledKey = "are_notifications_enabled";
static constexpr int MinNotificationHour = 10, MaxNotificationHour = 22, HoursInDay = 24;
static const TimeSpan Gap = TimeSpan::FromHours(1);

static bool AreTooClose(DateTime a, DateTime b) { return (a > b ? a - b : b - a) < Gap; }

// Moves the date on by whole hours until it is free; false when that would lead into the next day.
static bool FindEmptyHour(const std::vector<DateTime>& taken, DateTime& date) {
    for (;;) {
        auto near = std::find_if(taken.begin(), taken.end(), [&](DateTime each) { return AreTooClose(each, date); });
        if (near == taken.end()) return true;
        date = date + Gap;
        if (date.Day() != near->Day()) return false;
    }
}

NotificationManager& NotificationManager::Instance() {
    static auto& instance = *new NotificationManager;
    return instance;
}

void NotificationManager::SetNotificationsEnabled(bool value) {
    std::lock_guard guard(lock);
    if (areNotificationsEnabled.exchange(value) == value) return;
    General::CustomPreferences::SetBool(AreNotificationsEnabledKey, value);
}

void NotificationManager::Initialize() {
    listening.End(); // of an earlier start
    listening.To(General::ZkApplicationStateRegister::OnApplicationEnteredBackground,
        Engine::Bind(this, &NotificationManager::OnApplicationEnteredBackground));
    areNotificationsEnabled = General::CustomPreferences::GetBool(AreNotificationsEnabledKey, true);
    if (!areNotificationsEnabled) return;
    EngineNotificationManager::Initialize({});
    ClearAllNotifications();
}

void NotificationManager::InitializeService(
    General::IServiceContainer&, std::function<void()> onComplete, ErrorCallback) {
    Initialize();
    if (onComplete) onComplete();
}

DateTime NotificationManager::VerifyDate(DateTime date) const {
    int hour = date.Hour();
    if (hour >= MinNotificationHour && hour < MaxNotificationHour) return date;
    date = date + TimeSpan::FromHours(MinNotificationHour - hour + (hour < MinNotificationHour ? 0 : HoursInDay));
    std::vector<DateTime> taken;
    std::copy_if(notificationDates.begin(), notificationDates.end(), std::back_inserter(taken),
        [&](DateTime each) { return each.Date() == date.Date(); });
    DateTime free = date;
    return FindEmptyHour(taken, free) && free.Hour() < MaxNotificationHour ? free : date;
}

bool NotificationManager::CanRegisterNotificationForDate(DateTime date, const std::string& identifier) const {
    DateTime now = DateTime::Now();
    std::string ending = identifier + " won't be set!";
    if (date <= now) {
        Engine::Log::Warning("Notification date " + date.ToGeneralText() + " is less than " + now.ToGeneralText() +
            ", notification " + ending);
        return false;
    }
    bool isLeapDay = now.Month() == 2 && now.Day() == 29;
    DateTime sameDayNextYear(now.Year() + 1, now.Month(), isLeapDay ? 28 : now.Day());
    if (date >= sameDayNextYear + (now - now.Date())) {
        Engine::Log::Error("Notification date is to big, notification " + ending);
        return false;
    }
    if (std::any_of(notificationDates.begin(), notificationDates.end(),
            [&](DateTime taken) { return AreTooClose(taken, date); })) {
        Engine::Log::Error("Time between notifications less, then minimal, notification " + ending);
        return false;
    }
    return true;
}

bool NotificationManager::RegisterLocalNotification(const NotificationData& notificationData) {
    std::lock_guard guard(lock);
    const std::string& identifier = notificationData.notificationId;
    NotificationData verified = notificationData;
    verified.fireDate = VerifyDate(notificationData.fireDate);
    if (registeredNotificationsIdentifiers.contains(identifier)) {
        Engine::Log::Error("Notification id already exists, notification " + identifier + " won't be set!");
        return false;
    }
    if (TakeDates(verified).empty()) return false;
    registeredNotificationsIdentifiers[identifier];
    registeredNotifications.push_back(std::move(verified));
    return true;
}

void NotificationManager::UnregisterLocalNotification(const std::string& notificationId) {
    std::lock_guard guard(lock);
    if (auto known = registeredNotificationsIdentifiers.extract(notificationId))
        for (const std::string& number : known.mapped()) EngineNotificationManager::ClearNotification(number);
    std::erase_if(
        registeredNotifications, [&](const NotificationData& data) { return data.notificationId == notificationId; });
    // All its days are free again, for those too that were registered later.
    notificationDates.clear();
    for (const NotificationData& data : registeredNotifications) TakeDates(data);
}

void NotificationManager::ClearAllNotifications() {
    std::lock_guard guard(lock);
    notificationDates.clear();
    registeredNotifications.clear();
    registeredNotificationsIdentifiers.clear();
    EngineNotificationManager::ClearAllNotifications();
}

void NotificationManager::OnApplicationEnteredBackground(bool isEntered) {
    std::lock_guard guard(lock);
    EngineNotificationManager::ClearAllNotifications();
    if (!isEntered || !areNotificationsEnabled) return;
    notificationDates.clear();
    for (const NotificationData& data : registeredNotifications) ScheduleLocalNotification(data);
}

std::vector<DateTime> NotificationManager::TakeDates(const NotificationData& data) {
    std::vector<DateTime> taken;
    for (int day = 0; day < data.notificationShowCount; day++) {
        DateTime date = data.fireDate.AddDays(day);
        if (CanRegisterNotificationForDate(date, data.notificationId)) {
            notificationDates.push_back(date);
            taken.push_back(date);
        } else if (date > DateTime::Now().AddDays(366)) {
            break; // every later one is refused, too
        }
    }
    return taken;
}

void NotificationManager::ScheduleLocalNotification(const NotificationData& data) {
    std::string title = data.notificationTitle.empty() ? Engine::Application::ProductName : data.notificationTitle;
    for (DateTime date : TakeDates(data))
        registeredNotificationsIdentifiers[data.notificationId].push_back(
            EngineNotificationManager::ScheduleLocalNotification(title, data.notificationText, date));
}

namespace EngineNotificationManager {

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

}
