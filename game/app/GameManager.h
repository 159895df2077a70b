#pragma once

#include "engine/core/DateTime.h"
#include "engine/scene/Component.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// Leads the player through the game: the first screen, and back to the gallery after a picture.
class GameManager : public Engine::Component {
protected:
    void OnEnable() override;
    void Update() override;

private:
    void BeginSession();
    void ApplyEcoMode(bool isEcoMode);
    void CountDay();
    void ReportAttributionId();
    void ShowFirstScreen();
    void ShowGalleryAfterResult(GuiScreenType type);

    Engine::Ref<Engine::SceneObject> tutorialControllerPrefab;
    Engine::DateTime countedDay = Engine::DateTime::Minimum(); // until the game has started
    DESCRIBE(GameManager, Engine::Component, tutorialControllerPrefab)
};

}
