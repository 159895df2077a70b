#pragma once

#include <functional>
#include <string>

#include "engine/core/Event.h"

namespace Game {

// The moments at which the game itself asks for advertisements.
namespace CustomAdPlacementType {
inline constexpr const char *StartGame = "StartGame", *InsertFragment = "InsertFragment", *AfterResult = "AfterResult",
                            *Booster = "Booster", *Offer = "Offer";
}

// How the game shows advertisements, and tells what becomes of them. Without an advertising service the answer is no,
// at once.
class CustomAdvertisingManager {
public:
    // A video or an interstitial covers the game, or has gone again.
    static inline Engine::EventOf<CustomAdvertisingManager> OnAdvertismentShowStarted, OnAdvertismentShowEnded;
    static inline Engine::EventOf<CustomAdvertisingManager, bool> OnBannerVisibilityChanged;

    // Something to be reported: the event's name, and the place in the game that asked for the advertisement.
    static inline Engine::EventOf<CustomAdvertisingManager, const std::string&, const std::string&> OnTracked;

    // Begins to listen to the advertising service; called once the services have started.
    static void InitListeners();

    // The callback hears whether the advertisement was watched.
    using Callback = std::function<void(bool)>;
    static void ShowInterstitial(const std::string& placement, Callback callback = {});
    // Tells the player too when there is no video or no network.
    static void ShowVideo(Callback callback, const std::string& placement);
};

}
