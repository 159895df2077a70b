#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace Phone {

// What fills the screen while the simulated network shows something. An interstitial can be closed after a moment; a
// video can be skipped at any time, and pays only when it has ended.
class Advertisement : public Engine::Component {
public:
    static constexpr float InterstitialSeconds = 2, VideoSeconds = 5;
    // The Back key closes what has ended, and skips nothing.
    void GoBack();

protected:
    void OnAwake() override;
    void Update() override;

private:
    bool isVideo = false;
    float age = 0, length = 0;
    Engine::Ref<Engine::TextGraphic> closeText;
    Engine::Ref<Engine::Button> close;
    Engine::Ref<Engine::Image> progress;
    DESCRIBE(Advertisement, Engine::Component)
};

}
