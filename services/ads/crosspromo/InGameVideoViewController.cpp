#include "services/ads/crosspromo/InGameVideoViewController.h"

#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/core/Type.h"
#include "engine/device/Reachability.h"
#include "services/ads/crosspromo/CrossPromoDebug.h"

namespace CrossPromo {

using Engine::Color, Engine::NameOf, Engine::Ref;
using Status = InGameVideoViewStatus;

DESCRIBED(InGameVideoViewController)

static constexpr const char* ShowEvent = "XPROMO_WINDOW_SHOW";

static CrossPromoService& Service() { return CrossPromoService::Instance(); }

static Color ConvertToColor(const std::string& text) {
    auto color = Engine::Text::ToColor(text);
    if (!color) CrossPromoDebug::Warn({}, "'" + text + "' is no colour.");
    return color.value_or(Color{0, 0, 0, 0});
}

static void SetTextData(Ref<Engine::TextGraphic> text, const CrossPromoTextData& data) {
    text->SetFontSize(data.size);
    text->SetColor(ConvertToColor(data.color));
    text->SetAlignment(data.alignment);
    if (!data.text.empty()) text->SetText(data.text);
}

template <class... Arguments> void InGameVideoViewController::Post(
    Engine::EventOf<InGameVideoViewController, InGameVideoViewController&, Arguments...>& event,
    std::decay_t<Arguments>... arguments) {
    if (IsDoomed()) return event(*this, arguments...); // there is no later frame for it
    Engine::MainThread::Post([self = Ref<InGameVideoViewController>(this), &event, arguments...] {
        if (self) event(*self, arguments...);
    });
}

bool InGameVideoViewController::IsAdAvailable() const {
    return status == Status::PreparingVideoPlayer || status == Status::Ready ||
        Service().IsAdAvailable(AdType::InGameVideo);
}

bool InGameVideoViewController::IsInPlacement() const {
    const auto& abTestData = Service().AbTestData();
    return abTestData && abTestData->crossPromoInGameSettings.contains(placement);
}

bool InGameVideoViewController::IsAllowed() const {
    const auto& gameData = Service().GameData();
    return gameData && IsInPlacement() && !gameData->IsPersonalDataDeleted() &&
        gameData->CurrentPlayerLevel() >= Service().AbTestData()->xPromoInGameStartLevel;
}
bool InGameVideoViewController::IsCanShow() const {
    return IsAllowed() && Engine::Reachability::Current() != Engine::NetworkKind::None;
}

void InGameVideoViewController::OnAwake() {
    for (const auto& each : {button, playButton})
        each->OnClick += Engine::Bind(this, &InGameVideoViewController::OnOpenStorePressed);
    videoPlayer->PrepareCompleted += Engine::Bind(this, &InGameVideoViewController::OnPrepareCompleted);
    videoPlayer->ErrorReceived += [this](const std::string&) { OnErrorReceived(); };
}

void InGameVideoViewController::OnEnable() {
    if (!IsCanShow()) return ChangeVisibility(false);
    if (preloader) preloader->SetActive(true);
    if (const auto& layout = Service().AbTestData()->crossPromoInGameSettings.at(placement))
        ApplyLayout(*layout);
    else
        CrossPromoDebug::Log("InGamePlacementData is null for placement: " + NameOf(placement));
    ShowAndPlay();
}

void InGameVideoViewController::ShowAndPlay() {
    if (!IsAdAvailable()) return ChangeVisibility(false);
    playsAtOnce ? Play() : Prepare();
}

void InGameVideoViewController::ApplyLayout(const InGamePlacementData& layout) {
    using Engine::RectOf;
    Engine::RectTransform& window = RectOf(*view);
    window.SetSizeDelta(layout.windowSize);
    window.SetLocalRotation(glm::angleAxis(glm::radians(layout.windowRotation), Engine::Vector3(0, 0, 1)));
    if (layout.windowPosition != Engine::Vector2(InGamePlacementData::Kept))
        window.SetAnchoredPosition(layout.windowPosition);
    RectOf(*content).SetOffsetMin(layout.windowOffsetMin);
    RectOf(*content).SetOffsetMax(layout.windowOffsetMax);
    RectOf(*header).SetSizeDelta({0, layout.headerHeight});
    RectOf(*footer).SetSizeDelta({0, layout.footerHeight});
    RectOf(*playButton).SetSizeDelta(layout.buttonSize);
    if (betweenBars) {
        RectOf(*betweenBars).SetOffsetMin({0, layout.footerHeight});
        RectOf(*betweenBars).SetOffsetMax({0, -layout.headerHeight});
    }
    if (besideButton) RectOf(*besideButton).SetOffsetMax({-layout.buttonSize.x - 20, 0});
    headerBack->SetColor(ConvertToColor(layout.headerColor));
    footerBack->SetColor(ConvertToColor(layout.footerColor));
    buttonImage->SetColor(ConvertToColor(layout.buttonColor));
    background->SetColor(ConvertToColor(layout.backgroundColor));
    SetTextData(title, layout.header);
    SetTextData(appNameText, layout.footer);
    SetTextData(playButtonText, layout.buttonText);
}

void InGameVideoViewController::Play() {
    if (IsPlaying()) return;
    isPlayInvoked = !IsReady();
    if (isPlayInvoked) return Prepare();
    if (!IsAllowed()) return ChangeVisibility(false);
    isClicked = false;
    appNameText->SetText(adContent->adData->appName);
    ChangeVisibility(true);
    if (preloader) preloader->SetActive(false);
    status = Status::Playing;
    RaiseAdStarted();
    videoPlayer->Play();
}

void InGameVideoViewController::PrepareAd(float delay) {
    if (status == Status::NoAdAvailable && prepareDelay < 0) prepareDelay = delay;
}

void InGameVideoViewController::Update() {
    if (prepareDelay < 0 || !IsCanShow()) return;
    prepareDelay = std::max(prepareDelay - Engine::Time::UnscaledDelta(), 0.0f);
    auto source = prepareDelay == 0 ? Service().GetAdSource(AdType::InGameVideo) : nullptr;
    if (!source) return;
    status = Status::WaitingForAdAvailable;
    if (!source->IsAdAvailable()) return;
    adContent = source->CheckoutAdContentToShow(NameOf(placement));
    if (!adContent) return;
    prepareDelay = -1;
    status = Status::PreparingVideoPlayer;
    ChangeVisibility(true);
    videoPlayer->Owner().SetActive(true);
    videoPlayer->OpenUrl(adContent->creatives.front().file->path);
}

void InGameVideoViewController::OnPrepareCompleted() {
    if (status != Status::PreparingVideoPlayer) return;
    status = Status::Ready;
    if (isPlayInvoked) Play();
    Post(AdReady);
}

void InGameVideoViewController::RaiseAdStarted() {
    Service().RaiseAdStartedEvent(AdType::InGameVideo);
    Service().Tracker()->TrackImpression(
        *adContent->adData, adContent->placement, CrossPromoSettings::Instance()->Version());
    Service().Tracker()->TrackAdShow(ShowEvent, "video_shown", *adContent->adData, "");
    Post(AdStarted);
}

void InGameVideoViewController::OnOpenStorePressed() {
    if (!adContent) return;
    isClicked = true;
    Service().Tracker()->TrackClickAndOpenStore(
        *adContent->adData, adContent->placement, CrossPromoSettings::Instance()->Version());
    Post(AdClicked);
    if (Service().AbTestData()->xPromoInGameCloseOnClick) ChangeVisibility(false);
}

void InGameVideoViewController::OnErrorReceived() {
    if (!adContent) return;
    adContent->creatives.front().file->Delete();
    status = Status::Failed;
    Service().Tracker()->TrackAdShow(ShowEvent, NameOf(status), *adContent->adData, "");
    CloseAd();
    // The next film takes the broken one's place.
    PrepareAd(0.1f);
    isPlayInvoked = playsAtOnce;
}

void InGameVideoViewController::CloseAd() {
    status = Status::NoAdAvailable;
    isPlayInvoked = false;
    prepareDelay = -1;
    if (AdContentRef closed = std::exchange(adContent, nullptr)) {
        AdImpressionResult result{AdImpressionStatus::Ok, closed->placement,
            videoPlayer && (videoPlayer->IsWatched() || videoPlayer->Progress() > 0.8f),
            std::exchange(isClicked, false)};
        if (videoPlayer) videoPlayer->Stop();
        ChangeVisibility(false);
        closed->SetImpressionResult(result);
        Post(AdClosed, result);
    }
}

void InGameVideoViewController::ChangeVisibility(bool value) {
    if (IsVisible() == value) return;
    content->SetActive(value);
    background->Owner().SetActive(value);
    Engine::MainThread::Post([self = Ref<InGameVideoViewController>(this)] {
        if (self) self->OnVisibilityChanged(*self, self->IsVisible());
    });
}

}
