#include "engine/core/Json.h"
#include "engine/device/Application.h"
#include "phone/Advertising.h"
#include "phone/Screen.h"
#include "platform/device/ZkAndroidJavaSingletone.h"
#include "services/ads/mediation/MoPubAdvertisingServiceImplementor.h"
#include "services/ads/mediation/TestMoPub.h"
#include "tests/engine/ui/Interface.h"
#include "tests/services/ads/Advertising.h"

namespace Modules::MoPub {

using namespace Advertising;
using MediationTest = AdvertisingTest;

// Plays a plug-in that only notes the arguments of one call.
static Phone::JavaValues& NoteCall(const char* method) {
    static Phone::JavaValues noted;
    General::ZkAndroidJavaSingletone<ZkMoPubManager>::RegisterClassName("PaperMediation");
    Phone::Java::AddMethod(
        Phone::Plugin::ClassName("PaperMediation"), method, [](const Phone::JavaValues& arguments, Phone::JavaValue&) {
            noted = arguments;
            return true;
        });
    return noted;
}

TEST_F(MediationTest, DoesNotStartWithoutTheConsentQuestion) {
    ZkMoPubManager::Initialize();
    EXPECT_TRUE(Engine::Application::IsQuitting());
    EXPECT_EQ(Phone::Calls::Count("ZkMoPub"), 0);
}

TEST_F(MediationTest, RemoteKeysWinWhereTheySayAnything) {
    const Phone::JavaValues& start = NoteCall("ZkMoPubManagerInit");
    ZkMoPubManager::SetUserConsent(false);
    auto settings = ZkMoPubSettings::Instance();
    ASSERT_EQ(settings->ModuleInfos().size(), 3u);
    Engine::Json::Fill(*settings,
        Engine::JsonNode::Parse(
            R"({"moPubAdapterTypes":2699,"moduleInfos":[{"module":"Interstitial","moduleId":"own"},{"module":"Banner","moduleId":"own"}],
        "bannerSettings":{"sizeType":"BaneerType_Custom","position":"Top","customBannerSize":{"x":320.9,"y":-10.7}},
        "keys":{"adMobMoPubAdapterApplicationId":"own","adMobMoPubAdapterNpa":true,"mintegralMoPubAdapterAppId":"own","mintegralMoPubAdapterAppKey":"own","adColonyMoPubAdapterAllZoneIds":["z"]}})"));
    auto remote = std::make_shared<MoPubAbTestKeysData>();
    remote->moPubBannerModuleId = remote->adMobMoPubAdapterApplicationId = remote->mintegralMoPubAdapterAppKey =
        "remote";
    settings->SetAbTestKeysData(remote);

    ZkMoPubManager::Initialize();
    ASSERT_EQ(start.size(), 13u);
    EXPECT_EQ(std::get<std::vector<int>>(start[0]), (std::vector<int>{2, 4}));
    EXPECT_EQ(std::get<Lines>(start[1]), (Lines{"own", "remote"}));
    EXPECT_EQ(std::get<Lines>(start[2]),
        (Lines{"MPGDTAdapterConfiguration", "com.mopub.mobileads.MintegralAdapterConfiguration"}));
    EXPECT_EQ(std::get<std::string>(start[3]),
        R"({"com.mopub.mobileads.AdColonyAdapterConfiguration":{"appId":"","allZoneIds":"[\"z\"]"},)"
        R"("com.mopub.mobileads.GooglePlayServicesAdapterConfiguration":{"appid":"own","npa":"0"},)"
        R"("com.mopub.mobileads.ChartboostAdapterConfiguration":{"appId":"","appSignature":""},)"
        R"("com.mopub.mobileads.VungleAdapterConfiguration":{"appId":""},)"
        R"("com.mopub.mobileads.MintegralAdapterConfiguration":{"appId":"own","appKey":"remote"}})");
    std::vector<int> numbers;
    for (int i = 4; i < 11; i++) numbers.push_back(std::get<int>(start[i]));
    EXPECT_EQ(numbers, (std::vector<int>{4, 0, 320, -10, 1, 0, 0}));
}

TEST_F(MediationTest, TellsTheRevenueOfAnImpression) {
    const Phone::JavaValues& callbacks = NoteCall("ZkMoPubSetCoreCallbacks");
    ZkMoPubManager::SetUserConsent(true);
    ZkMoPubManager::Initialize();
    ASSERT_EQ(callbacks.size(), 3u);
    auto impression = std::get<Phone::Plugin::Callback>(callbacks[0]);
    float heard = -1;
    ZkMoPubManager::OnImpressionDataReceive +=
        [&](AdModule, const AdReport&, const std::string&, float revenue) { heard = revenue; };
    const std::pair<const char*, float> data[] = {{R"({"publisher_revenue":0.0012})", 0.0012f},
        {R"({"a":[{"publisher_revenue":" 2.5e-1 "}],"publisher_revenue":3})", 0.25f},
        {R"({"publisher_revenue":"much"})", 0}, {R"({"publisher_revenue":{}})", 0}, {"{}", 0}, {"", 0}};
    for (const auto& [json, revenue] : data) {
        heard = -1;
        Phone::Plugin::Answer(impression, {2, std::string(json), std::string("unit")});
        Phone::Plugin::Flush();
        EXPECT_EQ(heard, revenue) << json;
    }
}

TEST_F(MediationTest, ARewardedVideoPaysWhenItWasWatched) {
    auto service = std::make_shared<MoPubAdvertisingServiceImplementor>();
    manager->Initialize({service}, facts, {data}, {}, {});
    Answer();
    Answer();
    EXPECT_TRUE(Phone::Advertising::IsBannerShown());
    for (bool isWatched : {true, false}) {
        EXPECT_EQ(Ask(AdModule::RewardedVideo, "Booster"), Lines{});
        EXPECT_EQ(Phone::Advertising::Shown(), 1);
        EXPECT_FALSE(Phone::Advertising::IsBannerShown());
        Answer();
        Phone::Advertising::Close(isWatched);
        Answer();
        Answer();
        EXPECT_EQ(heard, Lines{isWatched ? "Success" : "Skip"});
        EXPECT_TRUE(Phone::Advertising::IsBannerShown());
    }
}

TEST_F(MediationTest, ABannerThatWasDownForAMomentIsKnownToBeUp) {
    auto service = std::make_shared<MoPubAdvertisingServiceImplementor>(MoPubSettings{{{AdModule::Banner, "own"}}});
    EXPECT_EQ(service->SupportedAdsModules().size(), 1u);
    manager->Initialize({service}, facts, {data}, {}, {});
    Answer();
    Answer();
    manager->LockAd(AdModule::Banner, "popup");
    manager->UnlockAd(AdModule::Banner, "popup");
    Answer();
    Answer();
    EXPECT_TRUE(Phone::Advertising::IsBannerShown());
    EXPECT_TRUE(manager->IsBannerShowing());
    EXPECT_EQ(Ask(AdModule::Banner, "Default"), Lines{"Success"});
}

}

TEST_F(InterfaceTest, ThePhonesAdvertisementsCanBeClosed) {
    auto screen = Phone::Screen::Create();
    Phone::JavaClass mediation(Phone::Plugin::ClassName("ZkMoPubManager"));
    mediation.CallStatic("ZkMoPubManagerInit",
        {std::vector<int>{1, 2, 4}, std::vector<std::string>(3), std::vector<std::string>{}, std::string(), 0, 1, 0, 0,
            1, 0, 0, std::monostate(), std::monostate()});
    auto close = [&] {
        auto button = screen->Owner().Find("Advertisement/Close");
        ASSERT_TRUE(button);
        Tap(camera->WorldToScreen(button->GetTransform().Position()));
    };
    mediation.CallStatic("ZkMoPubManagerShowVideo");
    Step(90);
    Shoot("rewarded-video");
    close();
    EXPECT_EQ(Phone::Calls::Count("advertisement skipped"), 1);
    auto cover = screen->Owner().Find("Advertisement")->GetComponent<Engine::CanvasGroup>();
    Step(5);
    EXPECT_GT(cover->Alpha(), 0);
    EXPECT_LT(cover->Alpha(), 1);
    Step(15);
    EXPECT_FALSE(cover);
    mediation.CallStatic("ZkMoPubManagerShowVideo");
    Engine::Scene::Step(5);
    Step(30);
    close();
    EXPECT_EQ(Phone::Calls::Count("advertisement watched"), 1);
    EXPECT_EQ(Phone::Advertising::Shown(), 0);

    mediation.CallStatic("ZkMoPubManagerShowInterstitial");
    Step(60);
    close();
    EXPECT_EQ(Phone::Advertising::Shown(), 2);
    Step(60);
    Shoot("interstitial");
    close();
    EXPECT_EQ(Phone::Advertising::Shown(), 0);
    mediation.CallStatic("ZkMoPubShowBanner");
    Step(10);
    Shoot("banner");
}

TEST_F(InterfaceTest, TheMediationCanBeTriedByHand) {
    Engine::Application::SetDebugBuild(true);
    Engine::SceneObject::Create("Test")->AddComponent<Modules::MoPub::TestMoPub>();
    auto tapRow = [](int row) {
        Tap({540, 1920 * (1 - 0.06f - 0.07f * static_cast<float>(row))});
        Phone::Plugin::Flush();
        Step(2);
    };
    Step(2);
    // Three units and the test mode stand above the buttons.
    for (int row : {4, 5, 7}) tapRow(row);
    Shoot("mediation");
    EXPECT_EQ(Phone::Advertising::Shown(), Phone::Advertising::Interstitial);
}
