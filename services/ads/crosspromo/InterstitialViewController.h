#pragma once

#include "engine/core/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "services/ads/crosspromo/AdVideoPlayer.h"
#include "services/ads/crosspromo/CrossPromoService.h"

namespace CrossPromo {

// Fills the screen with one promotion: its film and its picture, as far as there are any, one after the other. A tap on
// either opens the store. What turns out to be broken is passed over. It tells how it was closed and destroys itself.
class InterstitialViewController : public Engine::Component {
public:
    Engine::EventOf<InterstitialViewController> VideoPlayComplete;

    void ShowAd(AdContentRef content);
    void CloseAd();

protected:
    void OnAwake() override;
    void OnDestroy() override { CloseAd(); }

private:
    bool Prepare(const Creative& creative); // false for a picture that can't be read
    void ShowCurrentCreative();
    void ShowNextCreative();
    void SetActiveUiItems(bool isActive);
    enum class Exit { None, Skip, Close };
    void ShowExit(Exit exit); // the button for it
    Engine::Routine ShowButtons();
    void SendImpression();
    void PauseVideo();
    void OpenStore();
    void OnVideoEnded();
    void OnVideoBroken();

    Engine::Ref<Engine::AspectRatioFitter> aspectFitter;
    Engine::Ref<AdVideoPlayer> videoPlayer;
    Engine::Ref<Engine::Button> closeButton, skipButton, openStoreButton, videoOverlayButton, playButton;
    Engine::Ref<Engine::RawImage> bannerImage;
    Engine::Ref<Engine::Image> background;
    Engine::Ref<Engine::TextGraphic> appNameText, appNameTextShadow;
    std::vector<TypeOfCreative> displaySequence;

    std::shared_ptr<const CrossPromoAbTestData> abTestData;
    AdContentRef adContent; // until it has been closed
    Engine::Ref<Engine::Texture> endCard;
    std::vector<Creative> queue;
    std::size_t currentQueueIndex = 0;
    bool isClicked = false;
    bool needSendImpression = false; // until something has been seen
    DESCRIBE(InterstitialViewController, Engine::Component, aspectFitter, videoPlayer, closeButton, skipButton,
        openStoreButton, videoOverlayButton, playButton, bannerImage, background, appNameText, appNameTextShadow,
        displaySequence)
};

}
