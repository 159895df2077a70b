#pragma once

#include <limits>

#include "engine/core/Errors.h"
#include "engine/core/Type.h"
#include "engine/ui/Layout.h"
#include "framework/general/abstraction/Advertising.h"

namespace CrossPromo {

// Where a game can show the small video window.
ENUMERATION(Placement, None = 0, InGame = 1, MainMenu = 2, StartLevel = 4, FinishLevel = 8, RewardedWindow = 16)

// One text of the window. Colours are "#rrggbb" or a common name.
struct CrossPromoTextData {
    std::string text; // empty keeps the template's
    int size = 28;
    std::string color = "black";
    Engine::Corner alignment = Engine::Corner::MiddleCenter;
    DESCRIBE(CrossPromoTextData, (), text, size, color, alignment)
};

// The promoted game's name, which begins at the left unless it is told otherwise.
struct CrossPromoNameData : CrossPromoTextData {
    CrossPromoNameData() { alignment = Engine::Corner::MiddleLeft; }
    DESCRIBE(CrossPromoNameData, (CrossPromoTextData))
};

// How the window looks in one placement.
struct InGamePlacementData {
    static constexpr float Kept = std::numeric_limits<float>::infinity();
    float headerHeight = 40, footerHeight = 40;
    CrossPromoTextData header, buttonText;
    CrossPromoNameData footer;
    Engine::Vector2 buttonSize{80, 36};
    std::string headerColor = "#00000000", footerColor = "#00000000", buttonColor = "#FFF", backgroundColor = "white";
    Engine::Vector2 windowSize{400, 480}, windowPosition{Kept, Kept}; // infinite: where the template has it
    float windowRotation = 0;
    Engine::Vector2 windowOffsetMin{10, 10}, windowOffsetMax{-10, -10}; // of its content
    DESCRIBE(InGamePlacementData, (), headerHeight, footerHeight, header, footer, buttonText, buttonSize, headerColor,
        footerColor, buttonColor, backgroundColor, windowSize, windowPosition, windowRotation, windowOffsetMin,
        windowOffsetMax)
};

// How often the maker's other games are shown instead of an interstitial, and how.
struct CrossPromoAbTestData : Modules::General::Abstraction::ICrossPromoAdvertisingAbTestData {
    CrossPromoAbTestData() {
        xPromoIntersititalPresentationOffset = 4;
        xPromoInterstitialMaxPerDay = 3;
        xPromoFirstInterstitialShowNumber = 4;
    }
    // The window shows in these placements, with the usual look. Throws DuplicateKeyError for one that is named twice.
    explicit CrossPromoAbTestData(const std::vector<Placement>& placements) : CrossPromoAbTestData() {
        crossPromoInGameSettings.clear();
        for (Placement placement : placements)
            if (!crossPromoInGameSettings.emplace(placement, InGamePlacementData()).second)
                throw Engine::DuplicateKeyError("The placement " + Engine::NameOf(placement) + " is named twice.");
    }

    Engine::Color xPromoInterstitialAppNameColor = Engine::Color::White,
                  xPromoInterstitialAppNameShadowColor{0, 0, 0, 1}, xPromoInterstitialBackgroundColor{0, 0, 0, 1};
    float xPromoInterstitialSkipButtonShowDelay = 4, xPromoInterstitialCloseButtonShowDelay = 2; // seconds
    int xPromoInGameStartLevel = 1;
    bool xPromoInterstitialIsVideoLooped = false, xPromoInGameCloseOnClick = false,
         xPromoInterstitialCloseOnCLick = true;
    // The window shows in these placements only, and without a value as its template has it.
    std::map<Placement, std::optional<InGamePlacementData>> crossPromoInGameSettings{
        {Placement::MainMenu, InGamePlacementData()}};
    // Nobody reads these since 1.7.4; the settings above took their place.
    Engine::Color xPromoInGameBackgroundColor = Engine::Color::White, xPromoInGameButtonColor = Engine::Color::White;
    std::string xPromoInGameText = "OUR OTHER GAMES";
    int xPromoInGameTextSize = 28;
    Engine::Vector2 xPromoInGameSize{400, 480},
        xPromoInGamePosition{InGamePlacementData::Kept, InGamePlacementData::Kept};
    float xPromoInGameRotation = 0;
    Placement xPromoInGamePlacement = Placement::MainMenu;

    DESCRIBE(CrossPromoAbTestData, (Modules::General::Abstraction::ICrossPromoAdvertisingAbTestData),
        xPromoInterstitialAppNameColor, xPromoInterstitialAppNameShadowColor, xPromoInterstitialBackgroundColor,
        xPromoInterstitialSkipButtonShowDelay, xPromoInterstitialCloseButtonShowDelay, xPromoInGameStartLevel,
        xPromoInterstitialIsVideoLooped, xPromoInGameCloseOnClick, xPromoInterstitialCloseOnCLick,
        crossPromoInGameSettings, xPromoInGameBackgroundColor, xPromoInGameButtonColor, xPromoInGameText,
        xPromoInGameTextSize, xPromoInGameSize, xPromoInGamePosition, xPromoInGameRotation, xPromoInGamePlacement)
};

}
