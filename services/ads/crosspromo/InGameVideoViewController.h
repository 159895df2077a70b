#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "services/ads/crosspromo/AdVideoPlayer.h"
#include "services/ads/crosspromo/CrossPromoService.h"

namespace CrossPromo {

ENUMERATION(InGameVideoViewStatus, NoAdAvailable, WaitingForAdAvailable, PreparingVideoPlayer, Ready, Failed, Playing)

// A small window in one of the game's screens that plays the film of another game. It hides itself when it has nothing
// to show or mustn't. Its events are raised in a later frame than what causes them; that it has closed when it was
// destroyed is told at once.
class InGameVideoViewController : public Engine::Component {
public:
    Engine::EventOf<InGameVideoViewController, InGameVideoViewController&, bool> OnVisibilityChanged;
    Engine::EventOf<InGameVideoViewController, InGameVideoViewController&> AdReady, AdStarted, AdClicked;
    Engine::EventOf<InGameVideoViewController, InGameVideoViewController&, const AdImpressionResult&> AdClosed;

    // Starts the film, or loads one first when none is ready.
    void Play();
    void Prepare() { PrepareAd(0); }

    bool IsVisible() const { return content->IsActive(); }
    bool IsReady() const { return status == InGameVideoViewStatus::Ready; }
    bool IsPlaying() const { return status == InGameVideoViewStatus::Playing; }
    bool IsAdAvailable() const;
    // Whether there is a remote layout for this place.
    bool IsInPlacement() const;
    // Whether the network, the player's level and data and the place allow it.
    bool IsCanShow() const;

protected:
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override { CloseAd(); }
    void Update() override;

private:
    bool IsAllowed() const; // with a network or without, which a film that is there doesn't need
    void ShowAndPlay();
    void ApplyLayout(const InGamePlacementData& layout);
    void PrepareAd(float delay);
    void OnPrepareCompleted();
    void OnErrorReceived();
    void OnOpenStorePressed();
    void RaiseAdStarted();
    void CloseAd();
    void ChangeVisibility(bool value);
    template <class... Arguments>
    void Post(Engine::EventOf<InGameVideoViewController, InGameVideoViewController&, Arguments...>& event,
        std::decay_t<Arguments>... arguments);

    Engine::Ref<Engine::SceneObject> preloader, view, header, content, footer;
    Engine::Ref<Engine::SceneObject> betweenBars, besideButton; // what fills the room that those leave, if anything
    Engine::Ref<AdVideoPlayer> videoPlayer;
    Engine::Ref<Engine::Image> background, headerBack, footerBack, buttonImage;
    Engine::Ref<Engine::TextGraphic> title, appNameText, playButtonText;
    Engine::Ref<Engine::Button> button, playButton;
    Placement placement = Placement::MainMenu;
    bool playsAtOnce = true; // off, its screen calls Play when the window is looked at

    AdContentRef adContent;
    InGameVideoViewStatus status = InGameVideoViewStatus::NoAdAvailable;
    float prepareDelay = -1; // seconds until content is looked for; below 0 nobody looks
    bool isClicked = false, isPlayInvoked = false;
    DESCRIBE(InGameVideoViewController, Engine::Component, preloader, view, header, content, footer, betweenBars,
        besideButton, videoPlayer, background, headerBack, footerBack, buttonImage, title, appNameText, playButtonText,
        button, playButton, placement, playsAtOnce)
};

}
