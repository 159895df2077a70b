#include "engine/device/Reachability.h"
#include "framework/general/start/Services.h"
#include "game/common/CustomAdvertisingManager.h"
#include "game/play/booster/BoosterController.h"
#include "phone/Advertising.h"
#include "services/ads/manager/AdvertisingManager.h"
#include "services/ads/mediation/MoPubAdvertisingServiceImplementor.h"
#include "tests/game/GameTest.h"

using namespace Game;
using namespace Modules;

namespace {

struct BoosterVideoTest : GameTest {};

struct Facts : General::Abstraction::IAdvertisingNecessaryInfo {
    bool IsPersonalDataDeleted() const override { return false; }
    int CurrentPlayerLevel() const override { return 3; }
};

}

TEST_F(BoosterVideoTest, AWatchedVideoPaysForTheBooster) {
    Engine::Reachability::Pretend(Engine::NetworkKind::LocalNetwork);
    Phone::Advertising::SetInventory(Phone::Advertising::RewardedVideo);
    auto manager = std::make_shared<Advertising::AdvertisingManager>();
    manager->Initialize({std::make_shared<MoPub::MoPubAdvertisingServiceImplementor>()}, std::make_shared<Facts>(),
        {std::make_shared<Advertising::DefaultAdvertisingTestData>()}, {}, {});
    General::Services::CreateServiceSingleton<General::Abstraction::IAdvertisingManager>(manager);
    CustomAdvertisingManager::InitListeners();
    auto& common = StatsManager::Instance()->CommonStats();
    common.TryChangeHintsCount("test", -common.HintsCount());
    Play("Fox");
    for (bool isWatched : {false, true}) {
        Tap("HelpButton");
        Step(10);
        EXPECT_EQ(Phone::Advertising::Shown(), Phone::Advertising::RewardedVideo);
        Phone::Advertising::Close(isWatched);
        Step(10);
        EXPECT_EQ(BoosterController::RemainBoosterTime() > 0, isWatched);
        EXPECT_EQ(common.HintsCount(), 0);
    }
}
