#pragma once

#include "engine/device/Orientation.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"
#include "services/ads/mediation/AdvertisingEditorSettings.h"

namespace Modules::Advertising {

// A simulated banner, where a real one would lie on the device.
class BannerView : public Engine::Component {
public:
    struct BannerViewSettings {
        Engine::Vector2 size{0}, anchor{0}, positionShift{0}; // of the banner's middle
    };
    static BannerViewSettings GetBannerSettings(
        const CustomBannerSettings& settings, Engine::DeviceOrientation orientation = Engine::Orientation::OfDevice());

    void Show(const CustomBannerSettings& settings, const std::string& placement);
    void Hide() { Owner().SetActive(false); }

private:
    Engine::Ref<Engine::TextGraphic> viewText;
    DESCRIBE(BannerView, Engine::Component, viewText)
};

}
