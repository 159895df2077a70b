#pragma once

#include "engine/core/Event.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "game/common/Preference.h"
#include "game/play/pieces/BoosterHelperSettings.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// The booster: for some time the game places pieces by itself. The player pays a hint for it, or watches a video when
// none is left. The level knows how long it still helps.
class BoosterController : public Modules::General::SingletonBehaviour<BoosterController> {
public:
    // It helps from now on, or for longer than before.
    static inline Engine::EventOf<BoosterController> OnBoosterStarted;
    static inline Engine::EventOf<BoosterController> OnHintSpent, OnBoosterEnded;

    // False when the player had no hint; he is offered a video then.
    bool TrySpendBooster(const std::string& source);
    void Prolong(float seconds);

protected:
    void OnEnable() override;
    void Update() override;

private:
    void HearInsertedByUser(int leftInLayer);
    void HearLayerCompleted(int);
    void HearScreen(GuiScreenType type);
    void Help(std::optional<float> seconds = {});
    void End();
    void WatchVideo(const std::string& source);
    void Suggest();
    void StopSuggesting();
    void ShowDebugControls();

    Engine::Ref<BoosterHelperSettings> settings;
    // How often it was asked for since it last ended.
    const Preference<int> step{"current_help_booster_state_index"};
    std::optional<int> placedWithoutHelp; // pieces of this layer; empty in a level in which it isn't suggested
    bool isRefused = false;               // as long as the program runs

    DESCRIBE(BoosterController, SingletonBehaviour<BoosterController>, settings)
};

}
