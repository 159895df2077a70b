#pragma once

#include "engine/core/Event.h"

namespace Game {

// Offers during play: a video for two hints, or for a longer booster.
class OfferController {
public:
    static inline Engine::Event<float> OnTimeOfferWatched; // and the seconds it gives
    static inline Engine::Event<> OnVideoShowStart;
    static inline Engine::Event<bool> OnVideoShowEnd;
};

}
