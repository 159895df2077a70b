#include "phone/Notifications.h"

#include <mutex>

#include "engine/core/Json.h"
#include "engine/core/Workers.h"
#include "engine/device/Application.h"
#include "engine/device/KeptFile.h"
#include "phone/Calls.h"
#include "phone/Plugin.h"

namespace Phone::Notifications {

DESCRIBED(Scheduled)

static Engine::KeptFile File() {
    return Engine::KeptFile(Engine::Application::DataFolder() / "phone-notifications.json");
}

std::vector<Scheduled> All() {
    std::vector<Scheduled> all;
    File().Read([&](const Engine::Bytes& content) {
        all = Engine::Json::Read<std::vector<Scheduled>>(std::string(content.begin(), content.end()));
    });
    return all;
}

static std::mutex lock; // every thread may schedule

// What is scheduled, read once for each data folder. Under the lock.
static std::vector<Scheduled>& Known() {
    static std::filesystem::path folder;
    static std::vector<Scheduled> known;
    if (std::filesystem::path now = Engine::Application::DataFolder(); now != folder) {
        folder = now;
        known = All();
    }
    return known;
}

// A new list is made step by step, and only the whole one goes to the disk: a game that is killed meanwhile still
// reminds its player of what it told before.
static void Save() {
    std::string text = Engine::Json::Write(Known());
    File().Write({text.begin(), text.end()});
    Engine::Workers::After(std::chrono::milliseconds(10), [file = File()]() mutable { file.Finish(); });
}

template <class Condition> static void Forget(Condition condition) {
    std::lock_guard guard(lock);
    if (std::erase_if(Known(), condition)) Save();
}

void RegisterChannel(const std::string& id, const std::string& name, const std::string&, int) {
    Calls::Note("notification channel " + id + " \"" + name + "\"");
}

int Schedule(const std::string& channel, const std::string& title, const std::string& text,
    const std::string& smallIcon, const std::string&, const std::string& fireDate) {
    Calls::Note("notification on " + channel + " with " + smallIcon);
    std::lock_guard guard(lock);
    static int last = 0; // never comes again: whoever had it may still cancel it
    for (const Scheduled& each : Known())
        if (each.key.empty()) last = std::max(last, std::atoi(each.id.c_str()));
    Known().push_back({"", std::to_string(++last), title, text, fireDate, 0});
    Save();
    return last;
}
void Cancel(int number) {
    Forget([id = std::to_string(number)](const Scheduled& each) { return each.key.empty() && each.id == id; });
}
void CancelAll() {
    Forget([](const Scheduled& each) { return each.key.empty(); });
}

static const Java::Registration notificationsMethods([] {
    using std::string;
    Plugin::Offer("ZkNotificationManager", "ZkNotificationInit", [] {});
    Plugin::Offer("ZkNotificationManager", "ZkNotificationCancelAllLocalNotificationWithKey",
        [](string key) { Forget([&](const Scheduled& each) { return each.key == key; }); });
    Plugin::Offer("ZkNotificationManager", "ZkNotificationScheduleLocalNotification",
        [](string key, string id, string, string, string, string title, int, string description, int, string fireDate,
            int repeatDays, string) {
            std::lock_guard guard(lock);
            // Equal ids on two dates are two notifications.
            std::erase_if(Known(),
                [&](const Scheduled& each) { return each.key == key && each.id == id && each.fireDate == fireDate; });
            Known().push_back({key, id, title, description, fireDate, repeatDays});
            Save();
        });
});

}
