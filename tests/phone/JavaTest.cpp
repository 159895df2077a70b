#include "phone/Java.h"

#include <gtest/gtest.h>
#include <thread>

#include "engine/core/MainThread.h"
#include "engine/core/Workers.h"
#include "engine/device/Files.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"
#include "phone/Activity.h"
#include "phone/Advertising.h"
#include "phone/Calls.h"
#include "phone/Notifications.h"
#include "phone/Plugin.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Phone;

namespace {

Plugin::Callback Note(JavaValues& heard, std::thread::id* thread = nullptr) {
    return std::make_shared<JavaProxy>(
        "com.zklibset.ZkActivity.IZkLibSetCallback", [&heard, thread](const std::string&, const JavaValues& arguments) {
            heard = arguments;
            if (arguments.empty()) heard.push_back(std::string("called"));
            if (thread) *thread = std::this_thread::get_id();
            return JavaValue();
        });
}

TEST(JavaTest, OverloadsAreChosenByNumberAndTypes) {
    Java::Offer("test.Street", "light", [](std::string) { return 1; });
    Java::Offer("test.Street", "light", [](int) { return 2; });
    Java::Offer("test.Street", "light", [](int, std::vector<std::string> names) { return int(names.size()); });
    JavaClass street("test.Street");
    EXPECT_EQ(street.CallStatic<int>("light", {std::string("a")}), 1);
    EXPECT_EQ(street.CallStatic<int>("light", {5}), 2);
    EXPECT_EQ(street.CallStatic<int>("light", {5, std::vector<std::string>{"a", "b", "c"}}), 3);
    EXPECT_EQ(street.CallStatic<int>("light", {true}), 0);
    EXPECT_EQ(street.CallStatic<std::string>("dark"), "");
    EXPECT_FALSE(JavaClass("test.Nowhere").CallStatic<bool>("light"));
}

TEST(JavaTest, BeingHiddenIsHandledOnThePluginsThreadWhileTheGameWaits) {
    TemporaryFolder folder;
    std::thread::id thread;
    bool wasMain = false, isVisible = true;
    auto callback = std::make_shared<JavaProxy>("x", [&](const std::string&, const JavaValues& arguments) {
        isVisible = std::get<bool>(arguments[0]);
        thread = std::this_thread::get_id();
        if (!isVisible) Engine::MainThread::RunParked([&] { wasMain = Engine::MainThread::IsCurrent(); });
        return JavaValue();
    });
    JavaClass(Plugin::ClassName("ZkActivity")).CallStatic("ZkActivitySetCallbackChangeVisibleState", {callback});
    Engine::Lifecycle::GoToBackground();
    EXPECT_FALSE(isVisible);
    EXPECT_TRUE(wasMain);
    EXPECT_NE(thread, std::this_thread::get_id());
    Engine::Lifecycle::Return();
    Plugin::Flush();
    EXPECT_TRUE(isVisible);
}

TEST(JavaTest, PopupsWaitForTheirButtons) {
    JavaValues heard;
    JavaClass activity(Plugin::ClassName("ZkActivity"));
    activity.CallStatic("ZkActivityShowPopup",
        {std::string("Title"), std::string("Text"), false, std::vector<std::string>{"Yes", "No", ""}, Note(heard),
            std::monostate(), std::monostate(), true});
    activity.CallStatic("ZkActivityShowPopup",
        {std::string("Second"), std::string(""), true, std::vector<std::string>{}, std::monostate(), std::monostate(),
            std::monostate(), true});
    ASSERT_TRUE(Activity::CurrentPopup());
    EXPECT_FALSE(Activity::PressButton("Maybe"));
    EXPECT_TRUE(Activity::PressButton("Yes"));
    Plugin::Flush();
    EXPECT_EQ(heard.size(), 1u);
    EXPECT_EQ(Activity::CurrentPopup()->title, "Second");
    Activity::DismissPopup();
    EXPECT_FALSE(Activity::CurrentPopup());
}

TEST(JavaTest, NotificationsOutliveTheProcess) {
    TemporaryFolder folder;
    JavaClass manager(Plugin::ClassName("ZkNotificationManager"));
    auto schedule = [&](const char* date) {
        manager.CallStatic("ZkNotificationScheduleLocalNotification",
            {std::string("daily"), std::string("3"), std::monostate(), std::monostate(), std::monostate(),
                std::string("t"), 0, std::string("d"), 0, std::string(date), 1, std::monostate()});
    };
    schedule("12/24/2026 10:00:00");
    schedule("12/25/2026 10:00:00");
    schedule("12/25/2026 10:00:00");
    ASSERT_EQ(Notifications::All().size(), 2u);
    EXPECT_EQ(Notifications::All()[1].fireDate, "12/25/2026 10:00:00");
    // Whoever is killed while he makes a new list leaves the old one.
    auto kept = [&] { return Engine::Files::ReadText(folder.Path() / "phone-notifications.json"); };
    std::string before = kept();
    Engine::Workers::PassTime({});
    manager.CallStatic("ZkNotificationCancelAllLocalNotificationWithKey", {std::string("daily")});
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_EQ(kept(), before);
    Engine::Workers::PassTime(std::chrono::milliseconds(16));
    EXPECT_NE(kept(), before);
    EXPECT_TRUE(Notifications::All().empty());
}

TEST(JavaTest, EveryShownAdvertisementEndsAsHidden) {
    JavaValues hidden, answered;
    JavaClass ads(Plugin::ClassName("ZkMoPubManager"));
    ads.CallStatic("ZkMoPubSetCoreCallbacks", {std::monostate(), std::monostate(), Note(answered)});
    ads.CallStatic("ZkMoPubSetAdCallbacks", {std::monostate(), Note(hidden), std::monostate(), std::monostate()});
    ads.CallStatic("ZkMoPubManagerInit",
        {std::vector<int>{1, 2}, std::vector<std::string>{"a", "b"}, std::vector<std::string>{}, std::string(), 0, 1, 0,
            0, 1, 0, 0, std::monostate(), std::monostate()});
    EXPECT_TRUE(ads.CallStatic<bool>("ZkMoPubManagerIsVideoAvailable"));
    ads.CallStatic("ZkMoPubManagerShowVideo");
    EXPECT_FALSE(ads.CallStatic<bool>("ZkMoPubManagerIsVideoAvailable"));
    EXPECT_EQ(Advertising::Shown(), 1);
    Advertising::Close(false);
    Plugin::Flush();
    ASSERT_EQ(hidden.size(), 4u);
    EXPECT_EQ(std::get<int>(hidden[1]), 2);
    EXPECT_TRUE(ads.CallStatic<bool>("ZkMoPubManagerIsVideoAvailable"));
}

}
