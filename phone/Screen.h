#pragma once

#include "engine/scene/Component.h"

namespace Phone {

// Shows what the phone itself puts on the screen, above everything of the game: popups, advertisements and, by its
// Toast, a few words.
class Screen : public Engine::Component {
public:
    static Engine::Ref<Screen> Create();

protected:
    void OnEnable() override;
    void Update() override;

private:
    void ShowPopup();
    void ShowAdvertisement();

    Engine::Ref<Engine::SceneObject> popup, advertisement, banner;
    DESCRIBE(Screen, Engine::Component)
};

}
