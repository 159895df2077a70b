#pragma once

#include "engine/core/Json.h"
#include "framework/general/abstraction/AbTests.h"
#include "framework/general/abstraction/Analytics.h"
#include "framework/general/debug/CustomDebug.h"

// For the game's makers: what remote values need, to try them out alone.
namespace Modules::AbTest::Demo {

// Sends events to the log.
class AnalyticsService : public General::Abstraction::IEventLogger {
public:
    void SendEvent(
        const std::string& eventName, const General::Abstraction::EventParameters& parameters = {}) override {
        std::string line = "log event '" + eventName, start = "' (";
        for (const auto& [name, value] : parameters) line += std::exchange(start, ", ") + name + " = '" + value + "'";
        General::CustomDebug::Log(line + (parameters.empty() ? "" : ")"));
    }
};

struct GameTestData : General::Abstraction::IAbTestData {
    int MinLevelForInterstitialShowing = 4, MatchesBetweenInterstitials = 3, DelayBetweenInterstitials = 60,
        MinLevelForBannerShowing = 2;
    bool isNeedShowInterstitialAfterResult = false, isNeedShowInterstitialAfterBackground = false,
         isNeedShowInactivityInterstitial = false;

    // Each value in a line of its own.
    std::string ToText() const {
        std::string text;
        Engine::JsonNode node = Engine::Json::ToNode(*this);
        for (const auto& [name, value] : node.GetMembers()) text += name + " = " + value.Text() + "\n";
        return text;
    }
    DESCRIBE(GameTestData, (General::Abstraction::IAbTestData), MinLevelForInterstitialShowing,
        MatchesBetweenInterstitials, DelayBetweenInterstitials, MinLevelForBannerShowing,
        isNeedShowInterstitialAfterResult, isNeedShowInterstitialAfterBackground, isNeedShowInactivityInterstitial)
};

}
