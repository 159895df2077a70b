#include "engine/core/Errors.h"
#include "engine/core/MainThread.h"
#include "platform/device/ZkAndroidJavaCallback.h"
#include "platform/device/ZkAndroidJavaSingletone.h"
#include "tests/platform/device/Phone.h"

using namespace Modules::General;

namespace {

struct ZkLamp {};
struct Renamed {};
using BridgeTest = PhoneTest;

TEST_F(BridgeTest, ReachesTheClassOfTheSameNameUnlessAnotherIsRegisteredInTime) {
    Phone::Plugin::Offer(
        "ZkLamp", "ZkLampGlow", [](std::int64_t a, int b, bool c) { return static_cast<int>(a) + b + c; });
    Phone::Plugin::Offer(
        "ZkLamp", "ZkLampName", [] { return std::string("attached: ") + (Phone::Java::IsAttached() ? "yes" : "no"); });
    EXPECT_EQ(ZkAndroidJavaSingletone<ZkLamp>::CallStatic<int>("ZkLampGlow", std::int64_t(40), 1, true), 42);
    EXPECT_EQ(ZkAndroidJavaSingletone<ZkLamp>::CallStatic<bool>("ZkLampMissing"), false);
    std::string elsewhere;
    std::thread([&] { elsewhere = ZkAndroidJavaSingletone<ZkLamp>::CallStatic<std::string>("ZkLampName"); }).join();
    EXPECT_EQ(elsewhere, "attached: yes");

    ZkAndroidJavaSingletone<Renamed>::RegisterClassName("ZkLamp");
    EXPECT_EQ(ZkAndroidJavaSingletone<Renamed>::Instance().Name(), "com.zklibset.ZkLamp.ZkLamp");
    ZkAndroidJavaSingletone<Renamed>::RegisterClassName("Other");
    EXPECT_EQ(ZkAndroidJavaSingletone<Renamed>::Instance().Name(), "com.zklibset.ZkLamp.ZkLamp");
}

TEST_F(BridgeTest, TheDelayChoosesTheThread) {
    std::string heard;
    std::thread::id thread;
    auto atOnce = ZkAndroidJavaCallback::ProxyCallback(
        [&](int number, const std::string& text) {
            heard += std::to_string(number) + text;
            thread = std::this_thread::get_id();
        },
        -1);
    Phone::Plugin::Post([&] {
        atOnce->Call("OnCallback", {1, std::string("a")});
        heard += "!";
    });
    Phone::Plugin::Flush();
    EXPECT_EQ(heard, "1a!");
    EXPECT_NE(thread, std::this_thread::get_id());

    heard.clear();
    auto later = ZkAndroidJavaCallback::ProxyCallback(
        [&](const std::string& text) {
            heard += text;
            thread = std::this_thread::get_id();
        },
        0);
    Phone::Plugin::Answer(later, {std::string("a")});
    Phone::Plugin::Answer(later, {std::string("b")});
    Phone::Plugin::Flush();
    EXPECT_EQ(heard, "");
    Engine::Scene::Step(0);
    EXPECT_EQ(heard, "ab");
    EXPECT_EQ(thread, std::this_thread::get_id());

    // What a callback at once hands over itself keeps its place among the others.
    heard.clear();
    auto handing =
        ZkAndroidJavaCallback::ProxyCallback([&] { Engine::MainThread::Run([&] { heard += "request, "; }); }, -1);
    Phone::Plugin::Answer(handing, {});
    Phone::Plugin::Answer(later, {std::string("answer")});
    Phone::Plugin::Flush();
    Engine::Scene::Step(0);
    EXPECT_EQ(heard, "request, answer");

    // A worker's callback is heard too, though the main thread has made nothing for it yet.
    Engine::Scene::Clear();
    heard.clear();
    std::thread([&] { ZkAndroidJavaCallback::ProxyCallback([&] { heard += "c"; }, 0)->Call("OnCallback", {}); }).join();
    Engine::Scene::Step(0);
    Engine::Scene::Step(0);
    EXPECT_EQ(heard, "c");

    EXPECT_NO_THROW(ZkAndroidJavaCallback::ProxyCallback(Engine::Action(), -1)->Call("OnCallback", {}));
    EXPECT_THROW(atOnce->Call("OnCallback", {true}), Engine::ArgumentError);
}

}
