#include "framework/general/debug/CustomDebug.h"

#include <gtest/gtest.h>

#include "engine/assets/Asset.h"
#include "framework/general/debug/Assertions.h"
#include "tests/framework/general/LogLines.h"

using namespace Modules::General;

namespace {

struct Lamp {
    static inline int texts = 0;
    std::string ToText() const {
        texts++;
        return "lamp";
    }
};

TEST(CustomDebugTest, OnlyDebugBuildsFormAndWriteText) {
    LogLines log;
    CustomDebug::LogErrorFormat("<b>{0}</b> {1} {2} {0}", Lamp(), 1.5f, true);
    Engine::Asset post;
    post.SetName("post");
    CustomDebug::LogWarning("{0} stays", &post);
    CustomDebug::LogFormat("{1} is missing", 1);
    CustomDebug::LogFormat("{0}{1}", 'F', 5);
    EXPECT_EQ(log.Take(), (Lines{"e:<b>lamp</b> 1.5 True lamp", "w:{0} stays (post)", "i:{1} is missing", "i:F5"}));
    Engine::Application::SetDebugBuild(false);
    CustomDebug::LogErrorFormat("{0}", Lamp());
    CustomDebug::LogError("dark");
    EXPECT_EQ(log.Take(), Lines());
    EXPECT_EQ(Lamp::texts, 1);
}

#ifndef NDEBUG
TEST(AssertionsTest, FailuresSayWhatWasExpectedAndWhere) {
    using Assertions::Assert;
    Assert::IsTrue(true);
    Assert::AreEquals(3, 3);
    auto fail = [](auto check) -> Assertions::AssertionException {
        try {
            check();
        } catch (const Assertions::AssertionException& error) {
            return error;
        }
        return {"nothing was thrown", {}};
    };
    EXPECT_EQ(
        fail([] { Assert::IsTrue(false); }).Message(), "Assertion exception.\nExpected: 'true'\nBut was: 'false'");
    EXPECT_EQ(fail([] { Assert::IsTrue(false, ""); }).Message(), "");
    EXPECT_EQ(fail([] { Assert::AreEquals(3, 5); }).Message(), "Assertion exception.\nExpected: '5'\nBut was: '3'");
    int next = __LINE__ + 1;
    std::string place = fail([] { Assert::IsNotNull(nullptr); }).StackTrace();
    EXPECT_NE(place.find("CustomDebugTest.cpp:" + std::to_string(next)), std::string::npos) << place;
}
#endif

}
