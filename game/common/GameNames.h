#pragma once

#include <string>

// Fixed names that many parts of the game use.
namespace Game {

// Keys of the sounds.
namespace AudioKeys {
namespace Gameplay {
inline constexpr const char *NONE = "", *BACK_POLYGON = "back_polygon", *END_COLLECT = "end_collect",
                            *END_COLLECT_FLASH = "end_collect_flash", *LAYER_WAVE = "layer_wave",
                            *FIREWORKS = "fireworks", *FRAGMENT = "fragment", *SET_POLYGON = "set_polygon",
                            *SET_POLYGON_2 = "set_polygon_2", *SET_POLYGON_3 = "set_polygon_3",
                            *SET_POLYGON_4 = "set_polygon_4", *SET_POLYGON_5 = "set_polygon_5",
                            *SET_POLYGON_6 = "set_polygon_6", *WHEEL_POLYGON = "wheel_polygon",
                            *LIGHT_FLASH_LONG_1 = "light_flash_long_1", *LIGHT_FLASH_LONG_2 = "light_flash_long_2",
                            *LIGHT_FLASH_SHORT_1 = "light_flash_short_1", *LIGHT_FLASH_SHORT_2 = "light_flash_short_2",
                            *WIND = "wind", *BOOSTER_ACTIVATION = "booster_activation", *BOOSTER = "booster";
}
namespace Music {
inline constexpr const char *NONE = "", *BACKGROUND_SOUND = "background_sound";
}
namespace UI {
inline constexpr const char *NONE = "", *ACHIEVEMENT = "achivment", *UI_CLICK = "ui_click";
}
}

// The game's page in the shop. Whoever publishes it sets the address; until then it is empty.
namespace ApplicationURLs {
std::string AndroidAppURL();
}

// What analytics knows about a player.
namespace UserProperties {
inline constexpr const char *Cheater = "cheater", *TotalMinutesInGame = "total_minutes_in_game",
                            *SessionsCount = "sessions_count", *MatchesCount = "matches_count",
                            *VideoImpressionsCount = "video_impressions_count",
                            *InterstitialWatchCount = "interstitial_watch_count", *TotalBoosters = "total_boosters",
                            *TotalPictures = "total_pictures", *TotalCollections = "total_collections";
}

}
