#include "services/ads/crosspromo/PlatformButton.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"

namespace CrossPromo {

DESCRIBED(PlatformButton)

void PlatformButton::OnAwake() {
    auto image = GetComponent<Engine::Image>();
    if (!image) return;
    image->SetSprite(androidSprite);
    image->SetNativeSize();
}

}
