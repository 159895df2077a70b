#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Text.h"
#include "engine/core/Type.h"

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
        if constexpr (std::is_enum_v<T>) {
            for (const auto& known : Engine::TypeOf<T>().Values())
                if (known.value == static_cast<std::int64_t>(value)) text = known.name;
        } else if constexpr (std::is_floating_point_v<T>)
            text = Engine::Text::From(value);
        else if constexpr (std::is_integral_v<T>)
            text = std::to_string(value);
        else
            text = value;
    }
    std::string text;
};
using EventParameters = std::map<std::string, EventValue>;

// What the game tells about itself to those services that are there. Debug builds send no events.
class AnalyticsStatistics {
public:
    static bool IsEventsSendAvailable();

    void SendSimpleEvent(const std::string& eventName, AnalyticsType destinations);
    void SendGameEvent(const std::string& eventName, const EventParameters& parameters = {});
    void SendAppsflyerEvent(const std::string& eventName, const std::map<std::string, std::string>& parameters);
    // Debug builds send these too.
    void SetUserProperty(const std::string& propertyName, const std::string& value);
    // What the player does with the strip of layers.
    void TrackFragment(const std::string& eventName, int layerIndex);

    // The picture being played, which many events name. Whoever starts one says so here.
    struct Picture {
        std::string name, collectionId;
    };
    static inline Picture currentPicture;
    // The parameters that nearly every event carries: finished pictures, session and play time.
    enum class Minutes { Exact, Whole };
    static EventParameters CommonParameters(Minutes form = Minutes::Exact);
};

// Counts at which the attribution service hears of the player's progress.
namespace AnalyticsKeys::UA {
inline const std::vector<int> SessionsCountEventNumbers{3, 10, 15, 20, 30};
inline const std::vector<int> MatchesCountEventNumbers{1, 3, 7, 15, 30, 60, 80, 100};
inline const std::vector<int> RetentionDaysEventNumbers{1, 2};
bool Contains(const std::vector<int>& numbers, int number);
}

}
