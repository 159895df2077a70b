#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Text.h"
#include "engine/core/Type.h"
#include "game/common/Preference.h"

namespace Game {

// Where an event goes; several may be joined.
enum class AnalyticsType {
    None = 0,
    Engine = 1,
    Firebase = 2,
    AppsFlyer = 4,
    Facebook = 8,
    DefaultAd = 4,
    DefaultGame = 3,
    All = 13
};

// A parameter's value as the services get it.
struct EventValue {
    template <class T> EventValue(const T& value) {
        if constexpr (std::is_enum_v<T>)
            text = Engine::NameOf(value);
        else if constexpr (std::is_floating_point_v<T>)
            text = Engine::Text::From(value);
        else if constexpr (std::is_integral_v<T>)
            text = std::to_string(value);
        else
            text = std::string(value);
    }
    template <class T> EventValue(const Preference<T>& value) : EventValue(value.Get()) {}
    std::string text;
};
using EventParameters = std::map<std::string, EventValue>;

// What the game tells about itself to those services that are there. Debug builds send no events.
class AnalyticsStatistics {
public:
    static bool IsEventsSendAvailable();

    void SendSimpleEvent(const std::string& eventName, AnalyticsType destinations);
    void SendGameEvent(const std::string& eventName, const EventParameters& parameters = {});
    // Debug builds send these too.
    void SetUserProperty(const std::string& propertyName, const std::string& value);

    // The picture being played, which many events name. Whoever starts one says so here.
    struct Picture {
        std::string name, collectionId;
    };
    static inline Picture currentPicture;

    // A game event with what nearly every one carries besides: finished pictures, session and play time.
    enum class Minutes { Exact, Whole };
    void Track(const std::string& eventName, EventParameters own, Minutes form = Minutes::Exact);
    // The same about the picture being played.
    void TrackPicture(const std::string& eventName, EventParameters own = {});
    // What the player does with the strip of layers.
    void TrackFragment(const std::string& eventName, int layerIndex) {
        TrackPicture(eventName, {{"fragment_id", layerIndex}});
    }
};

AnalyticsStatistics& AnalyticsStats();

// Counts at which the attribution service hears of the player's progress.
namespace AnalyticsKeys::UA {
inline const std::vector<int> SessionsCountEventNumbers{3, 10, 15, 20, 30};
inline const std::vector<int> MatchesCountEventNumbers{1, 3, 7, 15, 30, 60, 80, 100};
inline const std::vector<int> RetentionDaysEventNumbers{1, 2};
bool Contains(const std::vector<int>& numbers, int number);
}

}
