#include "framework/general/helpers/SingletonBehaviour.h"

#include <gtest/gtest.h>

#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/scene/Scene.h"
#include "framework/general/helpers/CallbackCache.h"
#include "framework/general/settings/ScriptableSingleton.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/framework/general/LogLines.h"

using namespace Modules::General;
using namespace Engine;

namespace Garden {

struct Keeper : SingletonBehaviour<Keeper> {
    DESCRIBE(Keeper, SingletonBehaviour<Keeper>)
};
DESCRIBED(Keeper)
struct Guest : SingletonBehaviour<Guest> {
    bool IsSingletonObject() const override { return false; }
    DESCRIBE(Guest, SingletonBehaviour<Guest>)
};
DESCRIBED(Guest)
struct GardenSettings : ScriptableSingleton<GardenSettings> {
    int beds = 3;
    DESCRIBE(GardenSettings, ScriptableSingleton<GardenSettings>, beds)
};
DESCRIBED(GardenSettings)

TEST(SingletonBehaviourTest, IsMadeOnceAndNeverAfterTheLastHasGone) {
    LogLines log;
    EXPECT_FALSE(Keeper::InstanceIfExist());
    EXPECT_TRUE(Scene::Roots().empty());
    auto keeper = Keeper::Instance();
    EXPECT_EQ(keeper->Owner().Path(), "AutoSingletons/Keeper");
    EXPECT_EQ(Keeper::Instance(), keeper);
    EXPECT_EQ(log.Take(), (Lines{"w:Create singleton : Garden.Keeper"}));

    auto second = SceneObject::Create("second")->AddComponent<Keeper>();
    EXPECT_EQ(log.Take(), (Lines{"w:More than one awake of SingletonBehaviour Garden.Keeper"}));
    EXPECT_EQ(Keeper::Instance(), keeper);
    DestroyNow(second);
    EXPECT_EQ(Keeper::Instance(), keeper);
    Destroy(keeper);
    EXPECT_EQ(&*Keeper::Instance(), &*keeper) << "no other one before it has gone";
    Scene::Step(0);
    EXPECT_FALSE(Keeper::HasFoundInstance());
    EXPECT_FALSE(Keeper::Instance());
    EXPECT_EQ(log.Take(), Lines());

    SceneObject::Create("guest")->AddComponent<Guest>();
    EXPECT_FALSE(Guest::InstanceIfExist());
    Scene::Clear();
}

TEST(ScriptableSingletonTest, FallsBackToDefaultValues) {
    LogLines log;
    EXPECT_FALSE(GardenSettings::DoesInstanceExist());
    EXPECT_EQ(GardenSettings::Instance()->beds, 3);
    EXPECT_EQ(GardenSettings::Instance(), GardenSettings::Instance());
    EXPECT_TRUE(GardenSettings::DoesInstanceExist());
    EXPECT_EQ(log.Take(), (Lines{"w:No instance of GardenSettings found, using default values"}));
}

struct Lighthouse : ScriptableSingleton<Lighthouse> {
    int steps = 3;
    DESCRIBE(Lighthouse, ScriptableSingleton<Lighthouse>, steps)
};
DESCRIBED(Lighthouse)

TEST(ScriptableSingletonTest, SettingsAreFoundThoughATemplateBearsTheirName) {
    TemporaryFolder folder;
    for (auto [path, text] : {std::pair("Effects", R"({ "components": [] })"),
             std::pair("Settings", R"({ "$type": "Garden.Lighthouse", "steps": 200 })")}) {
        Files::CreateFolder(folder.Path() / "Resources" / path);
        Files::WriteSafely(folder.Path() / "Resources" / path / "Lighthouse.json", std::string_view(text));
    }
    Application::SetAssetsFolder(folder.Path());
    EXPECT_EQ(Lighthouse::Instance()->steps, 200);
}

TEST(CallbackCacheTest, AnswersEverybodyOnce) {
    CallbackCache<int> cache;
    std::string heard;
    CallbackCache<int>::Callback first = [&](int value) {
        heard += "a" + std::to_string(value);
        cache.AddCallback("later", [&](int next) { heard += "c" + std::to_string(next); });
        cache.AddCallback("key", [&](int next) { heard += "d" + std::to_string(next); });
    };
    cache.AddCallback("key", first);
    cache.AddCallback("key", [&](int value) { heard += "b" + std::to_string(value); });
    cache.AddCallback("key", first);
    EXPECT_TRUE(cache.Call("key", 1));
    EXPECT_EQ(heard, "a1b1");
    cache.RemoveAll("later");
    EXPECT_FALSE(cache.Call("later", 2));
    EXPECT_TRUE(cache.Call("key", 3));
    EXPECT_FALSE(cache.DoesCallersExist("key"));
    EXPECT_EQ(heard, "a1b1d3");
}

TEST(CallbackCacheTest, OneThatThrowsDoesntCostTheOthersTheirAnswer) {
    CallbackCache<int> cache;
    int heard = 0;
    cache.AddCallback("key", [](int) { throw std::runtime_error("no place for it"); });
    cache.AddCallback("key", [&](int) { heard++; });
    EXPECT_TRUE(cache.Call("key", 1));
    EXPECT_EQ(heard, 1);
}

}
