#pragma once

#include "engine/scene/Component.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

class TutorialController;

// Leads the player through the game: the first screen, the tutorials that are still due, and back to the gallery after
// a picture.
class GameManager : public Engine::Component {
protected:
    void OnEnable() override;

private:
    void HearStart();
    void HearEcoMode(bool isEcoMode);
    void CountDay();
    void ReportAttributionId();
    void ShowFirstScreen();
    void HearLevel();
    void HearScreenHidden(GuiScreenType type);

    Engine::Ref<Engine::SceneObject> tutorialControllerPrefab;
    Engine::Ref<TutorialController> tutorialController;
    DESCRIBE(GameManager, Engine::Component, tutorialControllerPrefab)
};

}
