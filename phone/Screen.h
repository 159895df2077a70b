#pragma once

#include "engine/scene/Component.h"

namespace Phone {

// Shows what the phone itself puts on the screen, above everything of the game: popups, toasts, advertisements.
class Screen : public Engine::Component {
public:
    static Engine::Ref<Screen> Create();

protected:
    void OnEnable() override;
    void Update() override;

private:
    void ShowPopup();
    void ShowToast(const std::string& text);
    void ShowAdvertisement();

    Engine::Ref<Engine::SceneObject> popup, toast, advertisement, banner;
    float toastAge = 0;
    DESCRIBE(Screen, Engine::Component)
};

}
