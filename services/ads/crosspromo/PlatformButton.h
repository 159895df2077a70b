#pragma once

#include "engine/graphics/Sprite.h"
#include "engine/scene/Component.h"

namespace CrossPromo {

// A button's picture that follows the phone's own look, in its own size.
class PlatformButton : public Engine::Component {
protected:
    void OnAwake() override;

private:
    Engine::Ref<Engine::Sprite> iosSprite, androidSprite;
    DESCRIBE(PlatformButton, Engine::Component, iosSprite, androidSprite)
};

}
