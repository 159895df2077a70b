#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/ui/Text.h"
#include "ui/screens/GuiPopup.h"

namespace Game {

// Offers the booster to a player who has placed many pieces without it.
class BoosterSuggestionPopup : public GuiPopup {
public:
    // Hears once whether he wants it, however he closes the popup.
    void SetCallback(std::function<void(bool)> value) { callback = std::move(value); }

    void Show(Callback whenShown = {}) override;
    void Hide(Callback whenHidden = {}, Pace pace = Pace::Animated) override;

protected:
    void OnAwake() override;

private:
    void Accept();

    Engine::Ref<Engine::Button> activate;
    Engine::Ref<Engine::TextGraphic> price;
    Engine::Ref<Engine::SceneObject> videoIcon;
    Engine::Ref<Engine::SkeletonAnimation> boosterAnim;
    Engine::Ref<Engine::ParticleSystem> particles; // around it
    float fadeTime = 0.15f;
    std::function<void(bool)> callback;

    DESCRIBE(BoosterSuggestionPopup, GuiPopup, activate, price, videoIcon, boosterAnim, particles, fadeTime)
};

}
