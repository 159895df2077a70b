#pragma once

#include <string>

// More fixed names.
namespace Game {

// Addresses that whoever publishes the game sets; until then they are empty.
namespace ApplicationURLs {
std::string IosAppURL();
std::string TermOfUse();
std::string PrivacyPolicy();
}

// Names for places of interstitials in reports.
namespace AdsInterstitialPlaceKeys {
inline constexpr const char *None = "none", *GameplayEnter = "gameplay_enter", *ResultScreenHide = "result_screen_hide",
                            *GameplayHide = "gameplay_screen_hide", *AfterAppSuspend = "after_app_suspend",
                            *FragmentCompletion = "fragment_completion";
}

}
