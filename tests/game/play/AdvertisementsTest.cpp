#include "engine/audio/AudioSource.h"
#include "engine/device/Reachability.h"
#include "framework/general/start/Services.h"
#include "game/common/CustomAdvertisingManager.h"
#include "game/play/booster/BoosterController.h"
#include "game/player/statistics/CommonStatistics.h"
#include "phone/Advertisement.h"
#include "phone/Advertising.h"
#include "phone/Screen.h"
#include "services/ads/manager/AdvertisingManager.h"
#include "services/ads/mediation/MoPubAdvertisingServiceImplementor.h"
#include "tests/game/GameTest.h"

using namespace Game;
using namespace Modules;

namespace {

struct AdvertisementsTest : GameTest {
    using Module = General::Abstraction::AdModule;
    struct Facts : General::Abstraction::IAdvertisingNecessaryInfo {
        bool IsPersonalDataDeleted() const override { return false; }
        int CurrentPlayerLevel() const override { return 3; }
    };

    AdvertisementsTest() {
        Engine::Reachability::Pretend(Engine::NetworkKind::LocalNetwork);
        Phone::Advertising::SetInventory(Phone::Advertising::Banner | Phone::Advertising::RewardedVideo);
        manager->Initialize({std::make_shared<MoPub::MoPubAdvertisingServiceImplementor>()}, std::make_shared<Facts>(),
            {std::make_shared<Advertising::DefaultAdvertisingTestData>()}, {}, {});
        General::Services::CreateServiceSingleton<General::Abstraction::IAdvertisingManager>(manager);
        CustomAdvertisingManager::InitListeners();
    }

    std::shared_ptr<Advertising::AdvertisingManager> manager = std::make_shared<Advertising::AdvertisingManager>();
};

}

TEST_F(AdvertisementsTest, AWatchedVideoPaysForTheBooster) {
    auto& common = CommonStats();
    common.TryChangeHintsCount("test", -common.HintsCount());
    Play("Fox");
    for (bool isWatched : {false, true}) {
        Tap("HelpButton");
        Step(10);
        EXPECT_EQ(Phone::Advertising::Shown(), Phone::Advertising::RewardedVideo);
        Phone::Advertising::Close(isWatched);
        Wait(0.5f);
        EXPECT_EQ(Level::Current().BoosterTime() > 0, isWatched);
        EXPECT_EQ(common.HintsCount(), 0);
    }
}

TEST_F(AdvertisementsTest, EachHelpCountsOnceHoweverItIsPaid) {
    auto& common = CommonStats();
    common.TryChangeHintsCount("test", -common.HintsCount());
    Play("Fox");
    auto watch = [](const char* button) {
        Tap(button);
        Step(10);
        Phone::Advertising::Close(true);
        Wait(0.5f);
        for (const auto& data : AchievementsManager::Instance()->AchievementDatas())
            if (data->CachedAchievement().category == AchievementCategory::Booster) return data->CurrentProgress();
        return -1;
    };
    EXPECT_EQ(watch("HelpButton"), 1);
    EXPECT_EQ(watch("HelpButton"), 2) << "the booster was running";
    auto prolong = Engine::Scene::Find("Main/Screens/Gameplay/Offers/Time");
    ASSERT_TRUE(WaitFor([&] { return prolong->IsActive(); }, 180 * 60));
    Step(60); // it slides in
    EXPECT_EQ(watch("Main/Screens/Gameplay/Offers/Time"), 3);
}

TEST_F(AdvertisementsTest, TheGameIsSilentUnderAVideoAndBackLeavesItAtItsEnd) {
    Phone::Screen::Create();
    Play("Fox");
    CustomAdvertisingManager::ShowVideo({}, CustomAdPlacementType::Booster);
    Wait(0.5f);
    EXPECT_EQ(Engine::AudioSource::Loudness(), 0);
    for (bool hasEnded : {false, true}) {
        Engine::Input::PressKey(Engine::Key::Back);
        Step(2);
        EXPECT_EQ(Phone::Advertising::Shown() == 0, hasEnded);
        if (!hasEnded) Wait(Phone::Advertisement::VideoSeconds);
    }
    Wait(0.5f);
    EXPECT_EQ(Engine::AudioSource::Loudness(), 1);
}

TEST_F(AdvertisementsTest, WhatLiesAboveTheBannerMakesRoom) {
    std::vector<float> usual;
    auto rises = [&] {
        auto rect = [](const char* name) { return &Engine::RectOf(*Screen().Owner().Find(name)); };
        std::vector heights{rect("Unzoom")->AnchoredPosition().y, rect("Offers")->AnchoredPosition().y,
            rect("Input/DragAndDrop/Tray")->AnchoredPosition().y,
            rect("Input/DragAndDrop/TouchBlocker")->SizeDelta().y};
        if (usual.empty()) usual = heights;
        for (std::size_t i = 0; i < heights.size(); i++) heights[i] -= usual[i];
        return heights;
    };
    manager->LockAd(Module::Banner, "test");
    // A beginner's tray is an arc, beside which there is less room.
    for (bool isBeginner : {false, true}) {
        GameStats().IsPolygonPlaceTutorialCompleted = !isBeginner;
        Play("Fox");
        for (int time = 0; time < 2; time++) {
            EXPECT_EQ(rises(), (std::vector<float>{0, 0, 0, 0}));
            manager->UnlockAd(Module::Banner, "test");
            Step(2);
            float above = isBeginner ? 100 : 50;
            EXPECT_EQ(rises(), (std::vector<float>{above, above, 50, 50}));
            Shoot(isBeginner ? "banner-arc" : "banner");
            manager->LockAd(Module::Banner, "test");
            Step(2);
        }
        GuiScreenManager::Instance()->Hide();
        Wait(2);
    }
    // After an advertisement before the picture, the banner is there before the screen.
    manager->UnlockAd(Module::Banner, "test");
    Play("Fox");
    EXPECT_EQ(rises(), (std::vector<float>{100, 100, 50, 50}));
}

TEST_F(AdvertisementsTest, OnlyThePlayScreenShowsTheBanner) {
    for (int round = 0; round < 2; round++) {
        PlaySample({0, 1, 0});
        EXPECT_TRUE(Phone::Advertising::IsBannerShown());
        PlaceCurrent();
        ASSERT_TRUE(WaitFor([] { return IsShown(GuiScreenType::VellorResult); }));
        EXPECT_FALSE(Phone::Advertising::IsBannerShown());
        GuiScreenManager::Instance()->ChangeTo(GuiScreenType::Gallery);
        for (int frame = 0; frame < 120; frame++, Step()) ASSERT_FALSE(Phone::Advertising::IsBannerShown()) << frame;

        GuiScreenManager::Instance()->Hide();
        PlaySample({0, 1, 0});
        EXPECT_TRUE(Phone::Advertising::IsBannerShown());
        Screen().Close();
        for (int frame = 0; frame < 180; frame++, Step()) ASSERT_FALSE(Phone::Advertising::IsBannerShown()) << frame;
        ASSERT_TRUE(IsShown(GuiScreenType::Gallery));
        GuiScreenManager::Instance()->Hide();
    }
}
