#pragma once

#include "engine/scene/SceneObject.h"
#include "ui/controls/Buttons.h"
#include "ui/screens/GuiScreen.h"

namespace Game {

// The player's switches: sounds, music, vibration and the economical look.
class Settings : public GuiScreen {
public:
    void SoundButton_OnClick();
    void MusicButton_OnClick();
    void TapticButton_OnClick();
    void Eco_Button();
    void RateUs_OnClick();
    void TermsAndPrivacyButton_OnClick();
    void Close();

protected:
    void OnEnable() override;
    void OnStart() override;

private:
    // Tells the player when there is no network.
    bool CheckNetworkReachability() const;
    struct Binding {
        Engine::Ref<Engine::Button> button;
        void (Settings::*handler)();
    };
    std::vector<Binding> Bindings() const;

    Engine::Ref<TriggerScaleButton> soundButton, musicButton, tapticButton, rateButton, ecoButton;
    Engine::Ref<Engine::Button> termsAndPrivacyButton, closeButton;
    Engine::Ref<Engine::SceneObject> links; // the card of what leads out of the game

    DESCRIBE(Settings, GuiScreen, soundButton, musicButton, tapticButton, rateButton, ecoButton, links,
        termsAndPrivacyButton, closeButton)
};

}
