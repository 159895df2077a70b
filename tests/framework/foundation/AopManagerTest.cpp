#include "framework/foundation/AopManager.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "tests/framework/general/LogLines.h"

using namespace Halvex;

namespace {

struct Ear : IAopAspect, IOnAppPauseJP, IOnDeviceGeoRefreshJP, IAopJoinPointListener {
    Ear(std::string id, std::string& heard) : id(std::move(id)), heard(heard) {}
    std::string Id() const override { return id; }
    void OnRegister() override {}
    void OnAppPause() override { heard += id + "pause "; }
    void OnDeviceGeoRefresh(const std::string& geo, bool changed, bool) override {
        heard += id + geo + (changed ? "! " : " ");
    }
    void OnBeforeProcessAdvice(const std::string&, const AdviceArguments&, bool deferred) override {
        heard += deferred ? "<late " : "<";
    }
    void OnAfterProcessAdvice(const std::string&, const AdviceArguments&, bool) override { heard += "> "; }
    std::string id;
    std::string& heard;
};

struct AopManagerTest : testing::Test {
    std::string heard;
    AopManager manager;
    std::shared_ptr<Ear> a = std::make_shared<Ear>("a", heard), b = std::make_shared<Ear>("b", heard);
    std::string Take() { return std::exchange(heard, {}); }
};

TEST_F(AopManagerTest, WhatWasSaidBeforeTheStartIsHeardInOrder) {
    manager.Advice<IOnDeviceGeoRefreshJP>({std::string("de"), true, false});
    manager.Advice<IOnAppPauseJP>();
    manager.Initialize({}, FoundationJoinPoints(), {a, b});
    EXPECT_EQ(Take(), "<ade! > <bde! > <apause > <bpause > ");
    LogLines log;
    manager.Initialize({}, {});
    manager.Advice("Unknown");
    manager.RegisterAspect(std::make_shared<Ear>("a", heard));
    EXPECT_EQ(log.Take(),
        (Lines{"e:<b><color=#A21818>AOP Error!</color></b> dublicate manager initialization",
            "e:<b><color=#A21818>AOP Error!</color></b> <b>Unknown</b> - unsupported join point type",
            "e:<b><color=#A21818>AOP Error!</color></b> dublicate aspect with id = <b>a</b>"}));
    std::string other;
    manager.RegisterAspect(std::make_shared<Ear>("a", other), true);
    manager.Advice<IOnAppPauseJP>();
    EXPECT_EQ(other, "<apause > ");
    EXPECT_EQ(Take(), "<bpause > ");
}

TEST_F(AopManagerTest, ADeferredAspectCatchesUp) {
    manager.Initialize({}, FoundationJoinPoints(), {a, b});
    manager.SetDeferredModeState(a, true);
    manager.Advice<IOnAppPauseJP>();
    manager.Advice<IOnDeviceGeoRefreshJP>({std::string("fr"), false, false});
    EXPECT_EQ(Take(), "<bpause > <bfr > ");
    manager.SetDeferredModeState(a, false);
    EXPECT_EQ(Take(), "<late apause > <late afr > ");
    EXPECT_FALSE(manager.IsDeferredMode(a));
    manager.SetDeferredModeState(a, true);
    manager.Advice<IOnAppPauseJP>();
    manager.RemoveUnprocessedAdvices(a);
    Take();
    manager.Advice<IOnAppPauseJP>();
    EXPECT_EQ(Take(), "<apause > <bpause > ");
}

TEST(AOPTest, AdvicesReachTheProgramsAspects) {
    static std::string heard; // they stay registered
    AopManager::Instance().Initialize({}, FoundationJoinPoints());
    AOP::RegisterAspects({std::make_shared<Ear>("c", heard), std::make_shared<Ear>("d", heard)});
    AOP::AdviceFoundation.OnDeviceGeoRefresh("de", true, false);
    EXPECT_EQ(heard, "<cde! > <dde! > ");
    EXPECT_THROW(AOP::ProcessAdvice<IOnDeviceGeoRefreshJP>({1, true, false}), Engine::InvalidCastError);
}

}
