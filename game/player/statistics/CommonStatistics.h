#pragma once

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "framework/general/abstraction/AbTests.h"
#include "game/common/Preference.h"
#include "game/common/TapticManager.h"

namespace Game {

// What the server may vary between groups of players.
struct InGameAbTestData : Modules::General::Abstraction::IAbTestData {
    int abTestGroup = 0; // 0 drags pieces, 1 taps them
    int startHints = 3;
    bool isStraightScroll = true;
    bool isShuffleTriangles = true;
    bool isHintOnDragOnly = true;
    bool isNeedShowStartGameInterstitials = true;
    bool isNeedShowInsertFragmentInterstitials = true;

    DESCRIBE(InGameAbTestData, (Modules::General::Abstraction::IAbTestData), abTestGroup, startHints, isStraightScroll,
        isShuffleTriangles, isHintOnDragOnly, isNeedShowStartGameInterstitials, isNeedShowInsertFragmentInterstitials)
};

enum class TimeState { None = 0, Normal = 1, Cheated = 2, Undefined = 3 };

// Play time, days, hints, the player's switches, and whether the device's clock can be trusted.
class CommonStatistics {
public:
    static inline Engine::EventOf<CommonStatistics, int> OnHintsCountUpdated;
    static inline Engine::EventOf<CommonStatistics, int> OnDaysPassed;
    static inline Engine::EventOf<CommonStatistics> WasServerTimeReceived;
    // The player's A/B group is known.
    static inline Engine::EventOf<CommonStatistics> OnABGroupReported;
    // In the economical look pieces have no shadows.
    static inline Engine::EventOf<CommonStatistics, bool> OnEcoModeChanged;

    float SecondsInGame() const;
    void SetSecondsInGame(float value);
    float MinutesInGame() const; // whole ones

    const Preference<Engine::DateTime> LastActiveDay{"last_active_day", Engine::DateTime::Minimum()};
    const Preference<bool> IsFirstLaunch{"is_first_launch", true};
    const Preference<bool> IsAppsflyerIdSend{"is_appsflyer_id_send"};
    const Preference<bool>& IsTapticEnabled = TapticManager::IsEnabled;
    const Preference<bool> IsNeedSendRetentionEvents{"is_need_send_retention_events"};
    const Preference<int> DayForCurrentDayReturnCount{"day_for_current_day_return_count"};
    const Preference<int> CurrentDayReturnCount{"current_day_return_count"};
    const Preference<std::string> LastApplicationVersion{"last_application_version"};

    Engine::DateTime FirstLaunchTime() const;
    Engine::DateTime LastOpenDate() const;
    void SetLastOpenDate(Engine::DateTime value);

    bool IsEcoMode() const { return isEcoMode; }
    void SetEcoMode(bool value);

    // How many hints the player has. The first time it is what the player's A/B group starts with.
    int HintsCount();
    void SetHintsCount(int value);
    // False, and no change, when the player hasn't so many hints.
    bool TryChangeHintsCount(const std::string& source, int change);
    void TrackBoosterUsed(std::string source);
    int TotalHintsUsed() const { return totalHintsUsed; }
    void SetTotalHintsUsed(int value);

    bool IsFirstMatchAfterLaunch = false;

    // The values of the player's A/B group. Before the service has answered they are defaults, with a warning in the
    // log.
    std::shared_ptr<InGameAbTestData> GetInGameAbTestData() const;
    bool IsAbTestsInitialized() const { return isAbTestsInitialized; }
    int GroupNumber() const { return GetInGameAbTestData()->abTestGroup; }
    // Stores the number of the player's group when it has changed.
    void ReportAboutABGroup();

    Engine::TimeSpan CheatedTime() const { return cheatedTime; }
    void SetCheatedTime(Engine::TimeSpan value);
    TimeState CurrentTimeState = TimeState::None;
    bool WasServerInfoReceived() const { return wasServerInfoReceived; }
    void SetServerInfoReceived(bool value);
    // Compares the device's clock with the server's; run it on a component.
    Engine::Routine CheckServerTime();

    // What happens when the game goes to the background or comes back.
    void OnApplicationSuspend(bool isEnteredBackground, bool isStartApplication, Engine::TimeSpan interval);
    void CheckActiveDays();
    void CheckMinutesInGame(bool isEnteredBackground);
    void CheckRetentionEvents(bool isEnteredBackground);

    void CustomAwake();
    void CustomOnEnable();
    void CustomStart();
    void CustomUpdate();

private:
    const Preference<float> storedSeconds{"minutes_in_game", 0, true}; // seconds, whatever its name says
    const Preference<bool> isEcoMode{"is_eco_mode"}, didSetRemoteSettings{"remote_settings_did_set"};
    const Preference<int> hintsCount{"hints_count"}, totalHintsUsed{"total_hints_used"}, groupNumber{"group_numer", -1};

    Engine::TimeSpan cheatedTime;
    bool isApplicationInFocus = false, isNeedSkipDeltaTime = false, wasServerInfoReceived = false;
    float secondsInGameOnCurrentSession = 0;
    mutable float secondsInGame = -1; // not read yet
    std::shared_ptr<InGameAbTestData> inGameAbTestData;
    bool isAbTestsInitialized = false;
};

CommonStatistics& CommonStats();

}
