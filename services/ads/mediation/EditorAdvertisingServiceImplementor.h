#pragma once

#include "services/ads/mediation/AdvertisingEditorSettings.h"

namespace Modules::Advertising {

// An imitation of a network, for working on the game without a phone. Its advertisements always load and always show.
// The game itself leaves it out.
class EditorAdvertisingServiceImplementor : public General::Abstraction::IAdvertisingService,
                                            public std::enable_shared_from_this<EditorAdvertisingServiceImplementor> {
public:
    explicit EditorAdvertisingServiceImplementor(Engine::Ref<AdvertisingEditorSettings> settings);

    bool IsSupportedByCurrentPlatform() const override { return false; }
    std::string ServiceName() const override { return "editor"; }
    std::vector<std::shared_ptr<General::Abstraction::IEventAds>> SupportedAdsModules() const override {
        return modules;
    }
    bool IsAsyncInitializationEnabled() const override { return true; }
    void PreInitialize() override {}
    void SetUserConsent(bool) override {}
    void Initialize() override;

private:
    Engine::Ref<AdvertisingEditorSettings> settings;
    std::vector<std::shared_ptr<General::Abstraction::IEventAds>> modules;
    DESCRIBE(EditorAdvertisingServiceImplementor, ())
};

}
