#include "services/ads/crosspromo/InterstitialViewController.h"

#include "engine/device/Files.h"
#include "engine/scene/Scene.h"
#include "services/ads/crosspromo/CrossPromoDebug.h"

namespace CrossPromo {

DESCRIBED(InterstitialViewController)

void InterstitialViewController::OnAwake() {
    closeButton->OnClick += [this] {
        CrossPromoDebug::Log(CrossPromoDebug::Tags::Interstitial, "CloseButton Pressed");
        CloseAd();
    };
    skipButton->OnClick += [this] {
        CrossPromoDebug::Log(CrossPromoDebug::Tags::Interstitial, "SkipButton Pressed");
        PauseVideo();
        ShowNextCreative(false);
    };
    for (const auto& button : {openStoreButton, videoOverlayButton, playButton})
        button->OnClick += [this] { OpenStore(); };
    videoPlayer->VideoPlayStarted += [this] { SendImpression(); };
    videoPlayer->LoopPointReached += [this] { OnVideoEnded(); };
    // A broken film leaves a way out.
    videoPlayer->ErrorReceived += [this](const std::string&) { ShowOnly(false, true); };
}

void InterstitialViewController::ShowAd(AdContentRef content) {
    abTestData = CrossPromoService::Instance().AbTestData();
    adContent = std::move(content);
    isClicked = false;
    needSendImpression = true;
    appNameText->SetText(adContent->adData->appName);
    appNameText->SetColor(abTestData->xPromoInterstitialAppNameColor);
    appNameTextShadow->SetText(adContent->adData->appName);
    appNameTextShadow->SetColor(abTestData->xPromoInterstitialAppNameShadowColor);
    background->SetColor(abTestData->xPromoInterstitialBackgroundColor);
    bannerImage->Owner().SetActive(false);
    SetActiveUiItems(false);
    ShowOnly(false, false);

    queue.clear();
    currentQueueIndex = 0;
    for (TypeOfCreative type : displaySequence) Prepare(type);
    if (queue.empty())
        ShowOnly(false, true);
    else
        ShowCurrentCreative();
}

void InterstitialViewController::Prepare(TypeOfCreative type) {
    const ContentFile& file = type == TypeOfCreative::Video ? adContent->videoFile
        : type == TypeOfCreative::PlayableAd                ? adContent->playableAdFile
                                                            : adContent->imageFile;
    if (type == TypeOfCreative::None || !file) return;
    queue.push_back(type);
    if (type == TypeOfCreative::Video) {
        videoPlayer->OpenUrl(file->path);
    } else if (type == TypeOfCreative::PlayableAd) {
        webView = AdWebView::Create(RectOf(*this));
        if (!webView) return;
        webView->OnClosedWebView += [this] { OnPageClosed(); };
        webView->OnOpenStore += [this] { OpenStore(); };
        webView->OnErrorReceived += [this] {
            if (currentQueueIndex < queue.size() && queue[currentQueueIndex] == TypeOfCreative::PlayableAd)
                ShowNextCreative(true);
        };
        webView->LoadFromFile(file->path);
    } else if (Engine::Files::Exists(file->path)) {
        endCard = Engine::Make<Engine::Texture>(2, 2);
        if (!endCard->Decode(Engine::Files::Read(file->path))) return;
        aspectFitter->SetAspectRatio(static_cast<float>(endCard->Width()) / static_cast<float>(endCard->Height()));
        bannerImage->SetTexture(endCard);
    } else {
        CrossPromoDebug::Log(CrossPromoDebug::Tags::Interstitial, "End Card file not found by URL: " + file->path);
    }
}

void InterstitialViewController::ShowCurrentCreative() {
    if (currentQueueIndex >= queue.size()) return;
    StopAllRoutines();
    TypeOfCreative type = queue[currentQueueIndex];
    SetActiveUiItems(type == TypeOfCreative::Video);
    if (type == TypeOfCreative::Video) {
        StartRoutine(ShowButtons());
        return videoPlayer->Play();
    }
    videoPlayer->Stop();
    if (type == TypeOfCreative::PlayableAd && webView) {
        ShowOnly(false, false);
        return webView->Show([this] { SendImpression(); });
    }
    ShowOnly(false, true);
    bannerImage->Owner().SetActive(true);
    SendImpression();
}

void InterstitialViewController::ShowNextCreative(bool closesAfterLast) {
    currentQueueIndex++;
    if (closesAfterLast && currentQueueIndex >= queue.size())
        CloseAd();
    else
        ShowCurrentCreative();
}

void InterstitialViewController::SetActiveUiItems(bool isActive) {
    playButton->Owner().SetActive(isActive);
    openStoreButton->Owner().SetActive(isActive);
    appNameText->Owner().SetActive(isActive);
    appNameTextShadow->Owner().SetActive(isActive);
}

void InterstitialViewController::ShowOnly(bool isSkipShown, bool isCloseShown) {
    skipButton->Owner().SetActive(isSkipShown);
    closeButton->Owner().SetActive(isCloseShown);
}

Engine::Routine InterstitialViewController::ShowButtons() {
    bool isSkipNeeded = adContent->playableAdFile || adContent->imageFile;
    co_await Engine::RealSeconds(isSkipNeeded ? abTestData->xPromoInterstitialSkipButtonShowDelay
                                              : abTestData->xPromoInterstitialCloseButtonShowDelay);
    ShowOnly(isSkipNeeded, !isSkipNeeded);
}

void InterstitialViewController::SendImpression() {
    if (adContent && std::exchange(needSendImpression, false))
        CrossPromoService::Instance().Tracker()->TrackImpression(
            *adContent->adData, adContent->placement, CrossPromoSettings::Instance()->Version());
}

void InterstitialViewController::PauseVideo() {
    StopAllRoutines();
    ShowOnly(false, true);
    videoPlayer->Pause();
}

void InterstitialViewController::OnVideoEnded() {
    if (abTestData->xPromoInterstitialIsVideoLooped) return;
    PauseVideo();
    ShowNextCreative(false);
    VideoPlayComplete();
}

void InterstitialViewController::OpenStore() {
    if (!adContent) return;
    isClicked = true;
    CrossPromoService::Instance().Tracker()->TrackClickAndOpenStore(
        *adContent->adData, adContent->placement, CrossPromoSettings::Instance()->Version());
    if (abTestData->xPromoInterstitialCloseOnCLick)
        CloseAd();
    else
        ShowNextCreative(false);
}

void InterstitialViewController::OnPageClosed() {
    ShowNextCreative(true);
    if (webView) webView->Hide([view = webView] { Engine::Destroy(&view->Owner()); });
}

void InterstitialViewController::CloseAd() {
    if (!adContent) return;
    AdContentRef closed = std::exchange(adContent, nullptr);
    bool isWatched = videoPlayer && (videoPlayer->IsWatched() || videoPlayer->Progress() >= 0.8f);
    queue.clear();
    if (videoPlayer) videoPlayer->Stop();
    if (webView) Engine::Destroy(&webView->Owner());
    Engine::Destroy(endCard);
    closed->SetImpressionResult({AdImpressionStatus::Ok, closed->placement, isWatched, isClicked});
    CrossPromoService::Instance().Tracker()->TrackAdShow(
        "XPROMO_INTER_SHOW", "video_shown", *closed->adData, isWatched ? "True" : "False");
    Engine::Destroy(&Owner());
}

}
