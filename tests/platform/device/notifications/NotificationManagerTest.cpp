#include "platform/device/notifications/NotificationManager.h"

#include <gtest/gtest.h>
#include <thread>

#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"
#include "framework/general/storage/CustomPreferences.h"
#include "phone/Notifications.h"
#include "phone/Plugin.h"
#include "platform/device/notifications/ZkNotificationManager.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/framework/general/LogLines.h"

using namespace Modules::Notification;
using Engine::DateTimeKind;

namespace {

struct NotificationManagerTest : testing::Test {
    NotificationManagerTest() {
        setenv("TZ", "UTC", 1);
        Engine::DateTime::SetClock([this] { return now; });
        manager.Initialize();
    }
    ~NotificationManagerTest() override {
        Engine::Scene::Clear();
        Engine::DateTime::SetClock({});
    }
    bool Register(const std::string& id, DateTime date, int days = 1) {
        return manager.RegisterLocalNotification({id, "text of " + id, date, days, ""});
    }
    // To the background, as the phone tells it.
    static std::vector<std::string> LeaveAndLook() {
        Engine::Lifecycle::GoToBackground();
        Phone::Plugin::Flush();
        std::vector<std::string> dates;
        for (const auto& each : Phone::Notifications::All()) dates.push_back(each.fireDate);
        return dates;
    }

    TemporaryFolder folder;
    DateTime now{2026, 3, 1, 9, 0, 0, 0, DateTimeKind::Utc};
    NotificationManager manager;
    using Dates = std::vector<std::string>;
};

TEST_F(NotificationManagerTest, NothingComesAtNightOrWithinAnHour) {
    EXPECT_TRUE(Register("morning", DateTime(2026, 3, 2, 8, 15)));
    EXPECT_TRUE(Register("next", DateTime(2026, 3, 2, 11, 15)));
    EXPECT_TRUE(Register("moved", DateTime(2026, 3, 2, 8, 15)));
    EXPECT_TRUE(Register("late", DateTime(2026, 3, 2, 23, 40)));
    EXPECT_FALSE(Register("close", DateTime(2026, 3, 2, 12, 0))); // by day it isn't moved
    EXPECT_FALSE(Register("late", DateTime(2026, 3, 9, 12, 0)));
    EXPECT_FALSE(Register("past", DateTime(2026, 2, 9, 12, 0)));
    EXPECT_FALSE(Register("far", DateTime(2027, 3, 1, 10, 0)));
    EXPECT_FALSE(Register("never", DateTime(2026, 3, 9, 12, 0), 0));
    EXPECT_EQ(LeaveAndLook(),
        (Dates{"03/02/2026 10:15:00", "03/02/2026 11:15:00", "03/02/2026 12:15:00", "03/03/2026 10:40:00"}));
}

// Whoever wants a reminder on every day for good names more days than there are; the next year's are taken.
TEST_F(NotificationManagerTest, ADailyReminderNeedsNoEnd) {
    EXPECT_TRUE(Register("daily", DateTime(2026, 3, 2, 12, 0), std::numeric_limits<int>::max()));
}

TEST_F(NotificationManagerTest, ThePhoneKnowsThemOnlyWhileTheGameIsAway) {
    EXPECT_TRUE(Register("daily", DateTime(2026, 3, 1, 15, 0), 3));
    EXPECT_TRUE(Phone::Notifications::All().empty());
    EXPECT_EQ(LeaveAndLook().size(), 3u);
    EXPECT_EQ(Phone::Notifications::All()[0].title, Engine::Application::ProductName);
    Engine::Lifecycle::Return();
    Phone::Plugin::Flush();
    Engine::Scene::Step(0);
    Engine::Scene::Step(0);
    EXPECT_TRUE(Phone::Notifications::All().empty());
    now = now.AddDays(2);
    EXPECT_EQ(LeaveAndLook(), (Dates{"03/03/2026 15:00:00"}));
    manager.UnregisterLocalNotification("daily");
    EXPECT_TRUE(Phone::Notifications::All().empty());
    EXPECT_TRUE(manager.RegisteredNotificationsIdentifiers().empty());
}

TEST_F(NotificationManagerTest, WhatWasAcceptedComesAlsoAfterAPause) {
    EXPECT_TRUE(Register("daily", DateTime(2026, 3, 2, 12, 0), 2));
    LeaveAndLook();
    Engine::Lifecycle::Return();
    Phone::Plugin::Flush();
    Engine::Scene::Step(0);
    Engine::Scene::Step(0);
    EXPECT_FALSE(Register("same hour", DateTime(2026, 3, 2, 12, 30)));
    // Taking one away frees its own days only.
    EXPECT_TRUE(Register("week", DateTime(2026, 3, 2, 12, 0), 7));
    manager.UnregisterLocalNotification("week");
    EXPECT_FALSE(Register("same hour", DateTime(2026, 3, 3, 12, 0)));
    EXPECT_TRUE(Register("free", DateTime(2026, 3, 4, 12, 0)));
    EXPECT_EQ(LeaveAndLook(), (Dates{"03/02/2026 12:00:00", "03/03/2026 12:00:00", "03/04/2026 12:00:00"}));
}

TEST(PhoneNotificationsTest, EveryThreadMayScheduleAndANumberNeverComesAgain) {
    TemporaryFolder folder;
    using namespace Phone::Notifications;
    auto schedule = [](const char* title) { return Schedule("", title, "", "", "", "03/02/2026 12:00:00"); };
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; i++)
        threads.emplace_back([&] {
            for (int j = 0; j < 50; j++) schedule("many");
        });
    for (auto& thread : threads) thread.join();
    EXPECT_EQ(All().size(), 200u);
    int first = schedule("first");
    Cancel(first);
    schedule("somebody else's");
    Cancel(first);
    EXPECT_EQ(All().size(), 201u);
}

TEST(ZkNotificationManagerTest, SendsThePlugInWhatItNeeds) {
    TemporaryFolder folder;
    Obsolete::ZkNotificationManager::Init();
    Obsolete::NotificationDataBuilder builder;
    EXPECT_THROW(builder.Build(), Engine::ArgumentNullError);
    builder.SetKey("daily")
        .SetId("a")
        .SetTitle("")
        .SetDescription("Come back")
        .SetFireDate(DateTime(2026, 12, 24, 10, 30));
    Obsolete::ZkNotificationManager::ScheduleLocalNotification(builder.Build());
    Obsolete::ZkNotificationManager::ScheduleLocalNotification(builder.SetKey("other").Build());
    auto all = Phone::Notifications::All();
    ASSERT_EQ(all.size(), 2u);
    EXPECT_EQ(all[0].id + all[0].description + all[0].fireDate, "aCome back12/24/2026 10:30:00");
    Obsolete::ZkNotificationManager::CancelAllLocalNotification("daily");
    EXPECT_EQ(Phone::Notifications::All().size(), 1u);
}

TEST_F(NotificationManagerTest, WhatIsKeptIsWhatCounts) {
    auto waver = [&] {
        for (int i = 0; i < 200; i++) manager.SetNotificationsEnabled(i % 2);
    };
    for (int time = 0; time < 300; time++) {
        std::thread other(waver);
        waver();
        other.join();
        ASSERT_EQ(Modules::General::CustomPreferences::GetBool("are_notifications_enabled", true),
            manager.AreNotificationsEnabled())
            << time;
    }
}

}
