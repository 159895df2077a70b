#pragma once

#include "engine/core/Event.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "game/play/pieces/BoosterHelperSettings.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// The booster: for some time the game places pieces by itself. The player pays a hint for it, or watches a video when
// none is left. Advertisements stop its clock.
class BoosterController : public Modules::General::SingletonBehaviour<BoosterController> {
public:
    enum class CurrentState { Default = 0, Booster = 1, Advertisment = 2 };

    static inline Engine::EventOf<BoosterController, float /*secondsLeft*/> OnBoosterStarted, OnBoosterUpdated;
    static inline Engine::EventOf<BoosterController> OnHintSpent, OnBoosterEnded, OnBoosterControllerReinitialized;
    static inline Engine::EventOf<BoosterController, bool /*isShown*/> OnBoosterSuggestion;

    // False in the booster's last seconds already.
    static bool IsBoosterActive();
    static float RemainBoosterTime();

    void SetSettings(Engine::Ref<BoosterHelperSettings> value) {
        if (!settings) settings = value;
    }
    // False when the player had no hint; he is offered a video then.
    bool TrySpendBooster(const std::string& source);
    // Starts the booster, or gives a running one some more seconds, which counts for the achievement. With none it goes
    // on after a pause.
    void ActivateBooster(float additionalTime);
    // Its clock stands still until it is activated again.
    void PauseBooster();
    // Call it when the booster's button has appeared.
    void InitializeGameStart() { OnBoosterControllerReinitialized(); }

protected:
    void OnEnable() override;
    void Update() override;

private:
    void HearInsertedByUser(int leftInLayer);
    void HearLayerCompleted(int) { userActionsForSuggestionCounter = 0; }
    void HearScreen(GuiScreenType type);
    void HearOffer(float seconds);
    void HearVideoEnd(bool) { Resume(); }
    void Resume();
    void AddBoosterTime(float seconds);
    void WatchVideo(const std::string& source);
    void Suggest();
    void StopSuggesting() { canSuggestBoosterInThisSession = canShowSuggestionPopup = false; }
    void ShowDebugControls();

    static inline bool canSuggestBoosterInThisSession = true;
    Engine::Ref<BoosterHelperSettings> settings;
    CurrentState currentState = CurrentState::Default;
    int userActionsForSuggestionCounter = 0;
    bool canShowSuggestionPopup = false;

    DESCRIBE(BoosterController, SingletonBehaviour<BoosterController>, settings)
};

}
