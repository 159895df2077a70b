#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "framework/general/abstraction/AbTests.h"
#include "framework/general/abstraction/Privacy.h"

using namespace Modules::General::Abstraction;

namespace {

TEST(AbTestDataTest, TheTargetVersionChoosesTheConsentPopup) {
    AbTestPopupData data;
    EXPECT_TRUE(data.IsShowGdprPopup() && !data.IsShowAttPopup());
    EXPECT_EQ(Engine::Json::Write(data), R"({"AttPopupTargetIosVersion":"14.5"})");
    const std::pair<const char*, bool> targets[] = {{"1.0", true}, {"1.0.0", false}, {"0.9.9", true}, {"10.0", false}};
    for (const auto& [target, isAtt] : targets) {
        Engine::Json::Fill(data, Engine::JsonNode(Engine::JsonNode::Members{{"AttPopupTargetIosVersion", target}}));
        EXPECT_EQ(data.IsShowAttPopup(), isAtt) << target;
        EXPECT_NE(data.IsShowGdprPopup(), isAtt) << target;
    }
}

TEST(AbTestDataTest, SamplingKnowsWhichEventsToDrop) {
    SamplingAbTestData data;
    ASSERT_EQ(data.SamplingDropEvents.size(), 45u);
    EXPECT_EQ(data.SamplingDropEvents.front(), "mopub_interstitial_availability_check");
    EXPECT_EQ(data.SamplingDropEvents.back(), "mopub_video_expire");
    Engine::Json::Fill(data, Engine::JsonNode::Parse(R"({"SamplingDropPercent":10,"SamplingDropEvents":["a"]})"));
    EXPECT_EQ(data.SamplingDropEvents, std::vector<std::string>{"a"});
}

TEST(PrivacyPopupContentTextsTest, TextsAreFoundByThePopupsType) {
    struct Texts : PrivacyPopupContentTexts {
        PopupContentTexts first, second;
        PopupContentTexts& FirstSystemPopupContentTexts() override { return first; }
        PopupContentTexts& SecondSystemPopupContentTexts() override { return second; }
    } texts;
    EXPECT_EQ(texts.OfType(SystemPopupType::None), nullptr);
    EXPECT_EQ(texts.OfType(SystemPopupType::Second), &texts.second);
    EXPECT_THROW(texts.OfType(static_cast<SystemPopupType>(7)), Engine::ArgumentOutOfRangeError);
}

}
