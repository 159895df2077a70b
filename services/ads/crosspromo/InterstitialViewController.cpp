#include "services/ads/crosspromo/InterstitialViewController.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/audio/AudioSource.h"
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
        ShowNextCreative();
    };
    for (const auto& button :
        {openStoreButton, videoOverlayButton, playButton, bannerImage->Owner().GetComponent<Engine::Button>()})
        if (button) button->OnClick += [this] { OpenStore(); };
    videoPlayer->VideoPlayStarted += [this] { SendImpression(); };
    videoPlayer->LoopPointReached += [this] { OnVideoEnded(); };
    videoPlayer->ErrorReceived += [this](const std::string&) { OnVideoBroken(); };
}

// The game falls silent under a promotion.
static void FadeGame(float loudness) {
    static Engine::Tween fade;
    fade.Kill();
    fade = Engine::Tween::To<float>(&Engine::AudioSource::Loudness, &Engine::AudioSource::SetLoudness, loudness, 0.3f)
               .SetUnscaled();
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
    ShowExit(Exit::None);

    videoPlayer->SetLooping(abTestData->xPromoInterstitialIsVideoLooped);
    queue.clear();
    currentQueueIndex = 0;
    for (TypeOfCreative type : displaySequence)
        for (const Creative& creative : adContent->creatives)
            if (creative.type == type && Prepare(creative)) queue.push_back(creative);
    FadeGame(0);
    queue.empty() ? CloseAd() : ShowCurrentCreative();
}

bool InterstitialViewController::Prepare(const Creative& creative) {
    if (creative.type == TypeOfCreative::Video) {
        videoPlayer->OpenUrl(creative.file->path);
        return true;
    }
    endCard = Engine::Make<Engine::Texture>(2, 2);
    if (!Engine::Files::Exists(creative.file->path) || !endCard->Decode(Engine::Files::Read(creative.file->path))) {
        CrossPromoDebug::Warn(
            CrossPromoDebug::Tags::Interstitial, "End Card file not found by URL: " + creative.file->path);
        creative.file->Delete();
        return false;
    }
    aspectFitter->SetAspectRatio(static_cast<float>(endCard->Width()) / static_cast<float>(endCard->Height()));
    bannerImage->SetTexture(endCard);
    return true;
}

void InterstitialViewController::ShowCurrentCreative() {
    if (currentQueueIndex >= queue.size()) return;
    StopAllRoutines();
    bool isVideo = queue[currentQueueIndex].type == TypeOfCreative::Video;
    SetActiveUiItems(isVideo);
    if (isVideo) {
        StartRoutine(ShowButtons());
        return videoPlayer->Play();
    }
    videoPlayer->Stop();
    ShowExit(Exit::Close);
    bannerImage->Owner().SetActive(true);
    SendImpression();
}

void InterstitialViewController::ShowNextCreative() {
    currentQueueIndex++;
    ShowCurrentCreative();
}

void InterstitialViewController::SetActiveUiItems(bool isActive) {
    playButton->Owner().SetActive(isActive);
    openStoreButton->Owner().SetActive(isActive);
    appNameText->Owner().SetActive(isActive);
    appNameTextShadow->Owner().SetActive(isActive);
}

void InterstitialViewController::ShowExit(Exit exit) {
    skipButton->Owner().SetActive(exit == Exit::Skip);
    closeButton->Owner().SetActive(exit == Exit::Close);
}

Engine::Routine InterstitialViewController::ShowButtons() {
    bool isSkipNeeded = queue.size() > 1;
    co_await Engine::RealSeconds(isSkipNeeded ? abTestData->xPromoInterstitialSkipButtonShowDelay
                                              : abTestData->xPromoInterstitialCloseButtonShowDelay);
    ShowExit(isSkipNeeded ? Exit::Skip : Exit::Close);
}

void InterstitialViewController::SendImpression() {
    if (adContent && std::exchange(needSendImpression, false))
        CrossPromoService::Instance().Tracker()->TrackImpression(
            *adContent->adData, adContent->placement, CrossPromoSettings::Instance()->Version());
}

void InterstitialViewController::PauseVideo() {
    StopAllRoutines();
    ShowExit(Exit::Close);
    videoPlayer->Pause();
}

void InterstitialViewController::OnVideoEnded() {
    if (abTestData->xPromoInterstitialIsVideoLooped) return;
    PauseVideo();
    ShowNextCreative();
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
        ShowNextCreative();
}

void InterstitialViewController::OnVideoBroken() {
    auto video = std::find_if(
        queue.begin(), queue.end(), [](const Creative& creative) { return creative.type == TypeOfCreative::Video; });
    if (!adContent || video == queue.end()) return;
    video->file->Delete();
    auto place = static_cast<std::size_t>(video - queue.begin());
    if (place == currentQueueIndex)
        place + 1 < queue.size() ? ShowNextCreative() : CloseAd();
    else if (place > currentQueueIndex)
        queue.erase(video);
}

void InterstitialViewController::CloseAd() {
    if (!adContent) return;
    AdContentRef closed = std::exchange(adContent, nullptr);
    FadeGame(1);
    bool isWatched = videoPlayer && (videoPlayer->IsWatched() || videoPlayer->Progress() >= 0.8f),
         isSeen = !needSendImpression;
    queue.clear();
    if (videoPlayer) videoPlayer->Stop();
    Engine::Destroy(endCard);
    closed->SetImpressionResult(
        {isSeen ? AdImpressionStatus::Ok : AdImpressionStatus::NotAvailable, closed->placement, isWatched, isClicked});
    if (isSeen)
        CrossPromoService::Instance().Tracker()->TrackAdShow(
            "XPROMO_INTER_SHOW", "video_shown", *closed->adData, isWatched ? "True" : "False");
    Engine::Destroy(&Owner());
}

}
