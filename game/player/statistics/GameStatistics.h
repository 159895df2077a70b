#pragma once

#include "engine/core/Event.h"
#include "game/common/Preference.h"

namespace Game {

// What the player has done: sessions, pictures, tutorials.
class GameStatistics {
public:
    static inline Engine::EventOf<GameStatistics, int> OnMatchesCountChanged;

    int SessionsCount() const { return sessionsCount; }
    void SetSessionsCount(int value);
    // How often a picture was opened for play.
    int MatchesCount() const { return matchesCount; }
    void SetMatchesCount(int value);
    int CompletedArtworks() const { return completedArtworks; }
    void SetCompletedArtworks(int value);

    const Preference<int> SessionsAfterFirstTutorial{"sessions_after_tutorial"};
    const Preference<int> ArtworksSinceRateUsShown{"artworks_since_rate_us_shown"};
    const Preference<int> LastRateUsDate{"last_rateus_date"}; // Unix seconds
    const Preference<bool> IsPolygonPlaceTutorialCompleted{"is_polygon_place_tutorial_completed"};
    const Preference<bool> IsZoomTutorialCompleted{"is_zoom_tutorial_completed"};
    const Preference<bool> IsBoosterTutorialCompleted{"is_booster_tutorial_completed"};
    // True until the player has learnt to place a piece, to zoom and to use the booster.
    bool IsTutorialActive() const {
        return !IsPolygonPlaceTutorialCompleted || !IsZoomTutorialCompleted || !IsBoosterTutorialCompleted;
    }
    const Preference<bool> IsBoosterExplained{"is_booster_explained"}; // by words, once
    const Preference<bool> WasFirstArtworkAfterTutorialShown{"was_first_artwork_after_tutorial_shown"};
    const Preference<bool> WasFirstArtworkAfterTutorialCompleted{"was_first_artwork_after_tutorial_completed"};
    const Preference<bool> WasSecondArtworkAfterTutorialCompleted{"was_second_artwork_after_tutorial_shown"};
    const Preference<bool> WasGameRated{"was_game_rated"};
    const Preference<bool> WasFirstRateUsShown{"was_first_rate_us_shown"};

    // What follows isn't stored; it lasts as long as the program runs.
    int MatchesCountInCurrentSession = 0;

private:
    const Preference<int> sessionsCount{"sessions_count_key"}, matchesCount{"matches_count"},
        completedArtworks{"completed_artworks"};
};

GameStatistics& GameStats();

}
