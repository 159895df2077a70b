/*
 * Imitates an advertising network with timers and the editor canvas. The constructor makes one
 * module for each supported kind, and Initialize starts their first loads. From then on each
 * module goes round a cycle: a delay ends and makes it available, Show hands over to the canvas,
 * the canvas reports the showing and later the hiding, and the hiding starts the next load.
 */
#include "services/ads/mediation/EditorAdvertisingServiceImplementor.h"

#include "engine/core/MainThread.h"
#include "framework/general/scheduling/Scheduler.h"
#include "services/ads/manager/ModuleImplementors.h"
#include "services/ads/mediation/AdvertisingEditorCanvas.h"

namespace Modules::Advertising {

DESCRIBED(EditorAdvertisingServiceImplementor)

namespace {

// A module that can load its first advertisement once the service has started.
struct IAdsInitializer : Engine::Interface {
    virtual void Initialize() = 0;
};

template <class Base> class EditorModule : public Base, public IAdsInitializer {
public:
    EditorModule(IAdvertisingService& service, Engine::Ref<AdvertisingEditorSettings> settings)
        : Base(service), settings(settings) {
        // The canvas has one event for all modules, so each must pick out its own. The hiding is
        // told before the reload is scheduled.
        this->listening.To(AdvertisingEditorCanvas::OnEditorAdHide, [this](AdModule module, AdActionResultType result) {
            if (module != this->Module()) return;
            this->Raise(this->OnAdHide, {"adIdentifier", result});
            Load(this->settings->SettingsOf(module).reloadDelay);
        });
    }
    void Initialize() override { Load(settings->SettingsOf(this->Module()).firstLoadDelay); }
    bool IsAvailable() override { return isAvailable; }
    void Show(const std::string& placement) override {
        // Availability ends when the canvas reports the showing, not when Show is called, so
        // IsAvailable can still answer true in between.
        Engine::Action tellShown([this] {
            isAvailable = false;
            this->Raise(this->OnAdShow, {"adIdentifier"});
        });
        AdvertisingEditorCanvas::Instance()->Show(
            this->Module(), placement, *settings, std::move(tellShown).While(*this));
    }

private:
    void Load(int delay) {
        General::Scheduler::Instance()->CallMethodWithDelay(
            this,
            [this, delay] {
                // Every load succeeds. The report carries the delay that was waited, which with
                // the default settings is 1 second for the first load and 2 for later ones.
                isAvailable = true;
                this->Raise(this->OnAdRespond, {.delay = delay});
            },
            static_cast<float>(delay));
    }
    Engine::Ref<AdvertisingEditorSettings> settings;
    bool isAvailable = false;
};

struct EditorBanner : EditorModule<BannerModuleImplementor> {
    using EditorModule::EditorModule;
    // Raises nothing itself: the canvas reports the hiding through OnEditorAdHide, and the handler
    // in the constructor then tells it and reloads.
    void Hide() override {
        AdvertisingEditorCanvas::Instance()->HideAdView(AdModule::Banner, AdActionResultType::Success);
    }
};

}

EditorAdvertisingServiceImplementor::EditorAdvertisingServiceImplementor(
    Engine::Ref<AdvertisingEditorSettings> editorSettings)
    : settings(editorSettings) {
    // SupportedModules yields only three kinds, so the last branch can only mean rewarded video.
    for (AdModule module : settings->SupportedModules()) {
        if (module == AdModule::Banner)
            modules.push_back(std::make_shared<EditorBanner>(*this, settings));
        else if (module == AdModule::Interstitial)
            modules.push_back(std::make_shared<EditorModule<InterstitialModuleImplementor>>(*this, settings));
        else
            modules.push_back(std::make_shared<EditorModule<RewardedVideoModuleImplementor>>(*this, settings));
    }
}

void EditorAdvertisingServiceImplementor::Initialize() {
    // The service must already be owned by a shared_ptr, or shared_from_this throws. The captured
    // pointer keeps the service and its modules alive until the main thread has run this.
    Engine::MainThread::Run([self = shared_from_this()] {
        Raise(self->OnServiceInitialized, *self, General::InitializationStatus::Success);
        // The list knows its modules only as IEventAds, so the loading side is found by a cast
        // across to the other base.
        for (const auto& module : self->modules)
            if (auto* loader = dynamic_cast<IAdsInitializer*>(module.get())) loader->Initialize();
    });
}

}
