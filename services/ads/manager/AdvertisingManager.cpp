/*
 * Decides which advertisement is shown when, and keeps banners, full-screen advertisements, sound
 * and locks in step. Initialize connects the controllers, registers conditions and placements and
 * starts the services last. A request to show goes through the placement's conditions to a
 * controller, whose events come back to the Controller_ methods; these note counts and times,
 * block the sound, restore the banner and then tell the game. A banner is a standing wish held in
 * isNeedShowBanner, which UpdateBannerVisibility weighs again after each change that may matter.
 */
#include "services/ads/manager/AdvertisingManager.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Type.h"
#include "framework/general/abstraction/Sound.h"
#include "framework/general/debug/CustomDebug.h"
#include "framework/general/scheduling/Scheduler.h"
#include "framework/general/start/Services.h"
#include "platform/device/Reachability.h"
#include "platform/device/ZkApplicationStateRegister.h"
#include "services/ads/manager/InactivityTimer.h"

namespace Modules::Advertising {

using namespace General::Abstraction;
using Engine::Bind, Engine::DateTime, Engine::NameOf;
using General::InitializationStatus, General::ZkApplicationStateRegister;

DESCRIBED(AdvertisingManagerSettings)
DESCRIBED(DefaultAdvertisingTestData)
DESCRIBED(AdvertisingManager)

static constexpr const char* BlockReason = "Modules.Advertising.AdvertisingManager";

static bool IsFullScreen(AdModule module) {
    return module == AdModule::Interstitial || module == AdModule::RewardedVideo;
}
static void Answer(const AdResultCallback& callback, AdActionResultType result) {
    if (callback) callback(result);
}
// Returns false so that it can stand in for the answer to an availability question.
static bool IsNotImplemented(AdModule module) {
    General::CustomDebug::LogFormat("{0} is not implemented!", NameOf(module));
    return false;
}

AdvertisingManager::AdvertisingManager() {
    for (AdvertisingController* controller : std::initializer_list<AdvertisingController*>{
             &interstitialController, &bannerController, &rewardedVideoController, &crossPromoController}) {
        controller->OnAdRespond +=
            [this](AdModule module, const AdReport& report) { Controller_OnAdRespond(module, report); };
        controller->OnAdShow +=
            [this](AdModule module, const AdReport& report) { Controller_OnAdShow(module, report); };
        controller->OnAdHide +=
            [this](AdModule module, const AdReport& report) { Controller_OnAdHide(module, report); };
        controller->OnAdClick += [this](AdModule module) { IAdvertisingManager::Raise(OnAdClick, module); };
    }
}

AdvertisingManager::~AdvertisingManager() {
    // A delayed call from ShowAdAfterReturn may still be waiting with this pointer in it.
    // InstanceIfExist avoids creating a scheduler just to cancel.
    if (auto scheduler = General::Scheduler::InstanceIfExist()) scheduler->UnscheduleAllMethodForTarget(this);
}

std::shared_ptr<IAdvertisingManager> AdvertisingManager::Instance() { return General::Services::AdvertisingManager(); }

void AdvertisingManager::InitializeService(
    General::IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) {
    auto settings = Halvex::Ioc::GetService<IAdvertisingManagerSettings>(container);
    if (!settings) return onError(InitializationStatus::Failed);
    onStarted = [this, onComplete, onError](InitializationStatus status) {
        OnInitialized -= std::exchange(onStarted, {});
        // The game starts with the networks that work.
        status == InitializationStatus::Failed ? onError(InitializationStatus::Warning) : onComplete();
    };
    // Subscribed before Initialize, so that a result reported during that call isn't missed. The
    // handler takes itself off again, so the container is answered once.
    OnInitialized += onStarted;
    Initialize(settings->AdServices, settings->AdvertisingInfo, settings->AbTestData,
        settings->AdAvailabilityParameters, settings->AdvertisingPlacements);
}

void AdvertisingManager::Initialize(std::vector<std::shared_ptr<IAdvertisingService>> adServices,
    std::shared_ptr<IAdvertisingNecessaryInfo> advertisingInfo,
    std::vector<std::shared_ptr<IAdvertisingAbTestData>> abTestData,
    std::vector<AdAvailabilityParameter> adAvailabilityParameters,
    std::vector<AdPlacementModel> advertisingPlacements) {
    listening.To(
        ZkApplicationStateRegister::OnApplicationEnteredBackground, Bind(this, &AdvertisingManager::ShowAdAfterReturn));
    advertisingNecessaryInfo = std::move(advertisingInfo);
    if (advertisingNecessaryInfo) {
        listening.To(
            advertisingNecessaryInfo->OnPersonalDataDeletingDetect, [this] { TryHideAdByModule(AdModule::Banner); });
        // A new level may fulfil the banner's level condition. The request also marks the banner
        // as wanted, so it can appear later if something else still stands in the way.
        listening.To(advertisingNecessaryInfo->OnPlayerLevelUpdate,
            [this](int) { TryShowAdByModule(AdModule::Banner, AdPlacementType::DefaultPlacement); });
    }
    // The casts are independent, as one object may serve several roles. Of two objects of the same
    // kind the later one is used, while reward settings add up and a placement given twice throws.
    for (const auto& data : abTestData) {
        if (auto inGame = std::dynamic_pointer_cast<DefaultAdvertisingTestData>(data)) {
            testData = inGame;
            // This pointer shares ownership of the whole test data but points at its member, so
            // the intervals live as long as the tracker holds them.
            analyticsTracker.SetAdvertisingAvailabilityEventInfo({inGame, &inGame->advertisingAvailabilityEventInfo});
        }
        if (auto crossPromo = std::dynamic_pointer_cast<ICrossPromoAdvertisingAbTestData>(data))
            crossPromoTestData = crossPromo;
        if (auto rewards = std::dynamic_pointer_cast<IAbTestRewardSettingsData>(data))
            for (const auto& placement : rewards->GetRewardsSettings()) rewardedVideoPlacements.Add(placement);
    }

    // Done before the controllers see the list, so that unsupported services are neither listened
    // to nor started.
    std::erase_if(adServices, [](const auto& service) { return !service->IsSupportedByCurrentPlatform(); });
    interstitialController.Initialize(adServices, analyticsTracker);
    bannerController.Initialize(adServices, analyticsTracker);
    rewardedVideoController.Initialize(adServices, analyticsTracker);
    crossPromoController.Initialize(adServices, analyticsTracker);

    // The order lets the game override. Its conditions replace predefined ones of the same name
    // before the predefined placements copy them, and its placements come last, so they can build
    // on predefined ones or replace them. The services start after all this, because the
    // controllers learn of ready modules only from the event they now listen to.
    AddPredefinedConditions();
    for (auto& condition : adAvailabilityParameters) placements.Add(std::move(condition));
    AddPredefinedPlacements();
    for (const auto& placement : advertisingPlacements) placements.Add(placement);
    ServicesInitializer::Initialize(std::vector<Service>(adServices.begin(), adServices.end()));
}

void AdvertisingManager::AddPredefinedConditions() {
    using namespace AdAvailabilityParameterType;
    constexpr int First = std::numeric_limits<int>::min(), Last = std::numeric_limits<int>::max();
    auto add = [this](AdModule module, const char* name, PlacementCheck check, int priority = 0) {
        placements.Add(AdAvailabilityParameter{module, name, std::move(check), priority});
    };
    // Asking the services comes last: it is told to the analytics.
    for (AdModule module : {AdModule::RewardedVideo, AdModule::Banner, AdModule::Interstitial})
        add(
            module, DefaultParameter,
            [=, this](auto& placement) { return IsReady(module, *ControllerOf(module), placement); }, Last);
    add(
        AdModule::Interstitial, DefaultCrossPromoAvailability,
        [this](auto& placement) { return IsReady(AdModule::Interstitial, crossPromoController, placement); }, Last);

    for (AdModule module : {AdModule::RewardedVideo, AdModule::Banner, AdModule::Interstitial})
        add(module, PersonalDataNotDeleted, [this](auto&) { return !NecessaryInfo().IsPersonalDataDeleted(); });
    // The comparison is strict: with a minimum of 5 the first banner comes at level 6.
    add(AdModule::Banner, MinLevelForBannerShowing,
        [this](auto&) { return TestData().minLevelForBannerShowing < NecessaryInfo().CurrentPlayerLevel(); });
    add(AdModule::Interstitial, MinLevelForIntestitialShowing,
        [this](auto&) { return TestData().minLevelForInterstitialShowing < NecessaryInfo().CurrentPlayerLevel(); });

    // Always passes; it is here for its effect. It has the lowest priority number, so
    // CrossPromoDailyLimit, which comes later, reads a count from which a past day is already
    // removed.
    add(
        AdModule::Interstitial, UpdateCrossPromoDailyData,
        [this](auto&) {
            crossPromoController.UpdateInterstitialDailyData();
            return true;
        },
        First);
    // Runs right after the update and before the offset and limit conditions, which would throw
    // from CrossPromoTestData if there were no data.
    add(
        AdModule::Interstitial, CrossPromoAbTestDataExist, [this](auto&) { return crossPromoTestData != nullptr; },
        First + 1);
    // With a first number of 3 and an offset of 2, two interstitials shown give 2 - 3 + 1 = 0 and
    // pass, three give 1 and fail, four give 2 and pass. One shown gives -1, which is too early.
    // An offset of 0 or less turns promotions off and keeps the remainder from dividing by zero.
    add(AdModule::Interstitial, CrossPromoPresentationOffset, [this](auto&) {
        int number = interstitialTimesShown - CrossPromoTestData().xPromoFirstInterstitialShowNumber + 1,
            offset = CrossPromoTestData().xPromoIntersititalPresentationOffset;
        return offset > 0 && number >= 0 && number % offset == 0;
    });
    add(AdModule::Interstitial, CrossPromoDailyLimit, [this](auto&) {
        return crossPromoController.CountInterstitialShownPerDay() < CrossPromoTestData().xPromoInterstitialMaxPerDay;
    });

    // Measured from the moment the last full-screen advertisement closed, rewarded videos
    // included, as Controller_OnAdHide sets it.
    add(AdModule::Interstitial, DelayBetweenInterstitials, [this](auto&) {
        return lastInterstitialShowDateTime.Age().TotalSeconds() >= TestData().delayBetweenInterstitials;
    });
    // Without a timer the idle time is 0, so a positive delay is never reached.
    add(AdModule::Interstitial, DelayBetweenInactivityInterstitials,
        [this](auto&) { return InactivityTime() >= TestData().delayBetweenInactivityInterstitials; });

    using Switch = bool DefaultAdvertisingTestData::*;
    using Data = DefaultAdvertisingTestData;
    const std::pair<const char*, Switch> switches[] = {
        {GalleryOpenInterstitialAvailable, &Data::isNeedShowGalleryOpenInterstitials},
        {GalleryCloseInterstitialAvailable, &Data::isNeedShowGalleryCloseInterstitials},
        {SettingsOpenInterstitialAvailable, &Data::isNeedShowSettingsOpenInterstitials},
        {SettingsCloseInterstitialAvailable, &Data::isNeedShowSettingsCloseInterstitials},
        {AfterBackgroundInterstitialAvailable, &Data::isNeedShowInterstitialAfterBackground},
        {BeforeResultInterstitialAvailable, &Data::isNeedShowInterstitialBeforeResult},
        {AfterResultInterstitialAvailable, &Data::isNeedShowInterstitialAfterResult},
        {InGameRestartInterstitialAvailable, &Data::isNeedShowInGameRestartInterstitial},
        {NineChestInterstitialAvailable, &Data::isNeedShow9ChestInterstitial},
        {InactivityInterstitialAvailable, &Data::isNeedShowInactivityInterstitial},
        {InterstitialBetweenLevelSegmentsAvailable, &Data::isNeedShowInterstitialAfterSegment},
    };
    // The pointer to the member is copied into the check, which outlives the table. The switch
    // itself is read each time the check runs, so it follows the test data.
    for (const auto& [name, isOn] : switches)
        add(AdModule::Interstitial, name, [this, isOn = isOn](auto&) { return TestData().*isOn; });
}

void AdvertisingManager::AddPredefinedPlacements() {
    using namespace AdPlacementType;
    using namespace AdAvailabilityParameterType;
    constexpr AdModule interstitial = AdModule::Interstitial;
    // An interstitial is ready if a promotion or a regular service can fill it, which a plain list
    // of conditions, where all must pass, can't express. When a promotion is available the
    // services aren't asked. DefaultCrossPromoPlacement must not inherit this check, or it would
    // call itself without end.
    PlacementCheck isReady = [this](const std::string& placement) {
        return IsCrossPromoAvailable() || placements.Meets(interstitial, DefaultParameter, placement);
    };
    // Parents stand before their children, since Add looks them up at once. With the predefined
    // priorities GalleryOpen ends up checking its own switch, the delay, the minimum level and the
    // deleted data, in that order, and then isReady. NineChests builds on the placement without
    // limits and so skips the delay and the level.
    const AdPlacementModel models[] = {
        {AdModule::Banner, DefaultPlacement, "", {PersonalDataNotDeleted, MinLevelForBannerShowing, DefaultParameter}},
        {AdModule::RewardedVideo, DefaultPlacement, "", {PersonalDataNotDeleted, DefaultParameter}},
        {interstitial, DefaultCrossPromoPlacement, "",
            {CrossPromoAbTestDataExist, UpdateCrossPromoDailyData, CrossPromoPresentationOffset, CrossPromoDailyLimit,
                DefaultCrossPromoAvailability}},
        {interstitial, DefaultPlacementWithoutTimeAndMinLevelLimit, "", {PersonalDataNotDeleted}, isReady},
        {interstitial, DefaultPlacement, DefaultPlacementWithoutTimeAndMinLevelLimit,
            {DelayBetweenInterstitials, MinLevelForIntestitialShowing}},
        {interstitial, NineChests, DefaultPlacementWithoutTimeAndMinLevelLimit, {NineChestInterstitialAvailable}},
        {interstitial, GalleryOpen, DefaultPlacement, {GalleryOpenInterstitialAvailable}},
        {interstitial, GalleryClose, DefaultPlacement, {GalleryCloseInterstitialAvailable}},
        {interstitial, SettingsOpen, DefaultPlacement, {SettingsOpenInterstitialAvailable}},
        {interstitial, SettingsClose, DefaultPlacement, {SettingsCloseInterstitialAvailable}},
        {interstitial, Background, DefaultPlacement, {AfterBackgroundInterstitialAvailable}},
        {interstitial, Inactivity, DefaultPlacement,
            {InactivityInterstitialAvailable, DelayBetweenInactivityInterstitials}},
        {interstitial, InGameRestart, DefaultPlacement, {InGameRestartInterstitialAvailable}},
        {interstitial, BeforeResult, DefaultPlacement, {BeforeResultInterstitialAvailable}},
        {interstitial, AfterResult, DefaultPlacement, {AfterResultInterstitialAvailable}},
        {interstitial, NextLevelSegment, DefaultPlacement, {InterstitialBetweenLevelSegmentsAvailable}},
    };
    for (const AdPlacementModel& model : models) placements.Add(model);
}

// Null for modules that can't be asked for by name. Cross promotion has no entry, as
// TryShowAdByModule chooses it in place of an interstitial.
AdvertisingController* AdvertisingManager::ControllerOf(AdModule module) {
    switch (module) {
    case AdModule::Interstitial: return &interstitialController;
    case AdModule::RewardedVideo: return &rewardedVideoController;
    case AdModule::Banner: return &bannerController;
    default: return nullptr;
    }
}

bool AdvertisingManager::IsReady(
    AdModule module, AdvertisingController& controller, const std::string& placement) const {
    // The controller is asked last, because its question may reach the analytics. Cross promotion
    // comes here as Interstitial, so a lock on interstitials stops it as well. A module without an
    // entry in lockAdReasons makes at() throw.
    return !IsFullScreenAdShowing() && lockAdReasons.at(module).empty() && controller.IsAvailable(placement);
}

bool AdvertisingManager::IsFullScreenAdShowing() const {
    return interstitialController.IsShowing() || rewardedVideoController.IsShowing() ||
        crossPromoController.IsShowing();
}

bool AdvertisingManager::IsCrossPromoAvailable() {
    // Has comes first because IsAvailable would build an unknown name from the default placement,
    // whose checker leads back to this method.
    return placements.Has(AdModule::Interstitial, AdPlacementType::DefaultCrossPromoPlacement) &&
        placements.IsAvailable(AdModule::Interstitial, AdPlacementType::DefaultCrossPromoPlacement);
}

bool AdvertisingManager::IsAdModuleByPlacementAvailable(AdModule module, const std::string& placement) {
    if (IsFullScreenAdShowing()) return false;
    return ControllerOf(module) ? placements.IsAvailable(module, placement) : IsNotImplemented(module);
}

void AdvertisingManager::TryShowAdByModule(AdModule module, const std::string& placement, AdResultCallback callback) {
    // A promotion takes precedence over regular interstitials and is shown without looking at the
    // network, but the requested placement must still pass its own conditions.
    if (module == AdModule::Interstitial && IsCrossPromoAvailable()) {
        if (!IsAdModuleByPlacementAvailable(module, placement))
            return Answer(callback, AdActionResultType::NotAvailable);
        // Takes the banner down without touching isNeedShowBanner, so it can return when the
        // full-screen advertisement has closed or failed.
        bannerController.Hide({});
        return crossPromoController.Show(placement, std::move(callback));
    }
    bool isReachable =
        Networking::ReachabilityHandler::Instance().GetNetworkStatus() != Networking::NetworkStatus::NotReachable;
    // From now on a banner is wanted, whatever is answered now.
    if (module == AdModule::Banner) {
        isNeedShowBanner = true;
        if (!placement.empty()) bannerController.SetAdvertisingPlacement(placement);
        if (isReachable) return UpdateBannerVisibility(placement, std::move(callback));
        // No callback is passed here, because the NoInternet branch below answers it; otherwise it
        // would hear twice.
        UpdateBannerVisibility(placement);
    }
    if (!isReachable) {
        Answer(callback, AdActionResultType::NoInternet);
    } else if (IsAdModuleByPlacementAvailable(module, placement)) {
        bannerController.Hide({});
        // Banners have returned or been answered by now, and the controller can't be null, since
        // the availability check fails for modules without one.
        ControllerOf(module)->Show(placement, std::move(callback));
    } else {
        Answer(callback, AdActionResultType::NotAvailable);
    }
}

// For a banner the wish is withdrawn first, so later updates keep it down until it is asked for
// again. For interstitials and rewarded videos the controller answers with Error and then throws.
void AdvertisingManager::TryHideAdByModule(AdModule module, AdResultCallback callback) {
    if (module == AdModule::Banner) isNeedShowBanner = false;
    if (auto* controller = ControllerOf(module))
        controller->Hide(std::move(callback));
    else
        IsNotImplemented(module);
}

// Brings the banner in line with the present conditions, so one that is up goes down as soon as a
// condition fails. If it is up and may stay, the controller answers Success without showing it
// again.
void AdvertisingManager::UpdateBannerVisibility(const std::string& placement, AdResultCallback callback) {
    if (isNeedShowBanner && IsAdModuleByPlacementAvailable(AdModule::Banner, placement))
        return bannerController.Show(placement, std::move(callback));
    bannerController.Hide({});
    Answer(callback, AdActionResultType::NotAvailable);
}

std::vector<std::string>& AdvertisingManager::LockReasons(AdModule module) {
    auto found = lockAdReasons.find(module);
    if (found == lockAdReasons.end())
        throw Engine::KeyNotFoundError("Advertisements of " + NameOf(module) + " can't be locked.");
    return found->second;
}

void AdvertisingManager::LockAd(AdModule module, const std::string& reason) {
    // Reasons are counted, not merged: a module locked twice for the same reason needs two calls
    // of UnlockAd, each of which removes one entry. An unknown reason is ignored there.
    LockReasons(module).push_back(reason);
    if (module == AdModule::Banner) UpdateBannerVisibility(bannerController.AdvertisingPlacement());
}

void AdvertisingManager::UnlockAd(AdModule module, const std::string& reason) {
    auto& reasons = LockReasons(module);
    if (auto found = std::find(reasons.begin(), reasons.end(), reason); found != reasons.end()) reasons.erase(found);
    if (module == AdModule::Banner) UpdateBannerVisibility(bannerController.AdvertisingPlacement());
}

std::shared_ptr<IAdvertisingService> AdvertisingManager::GetService(const Engine::Type& type) {
    for (const auto& service : AvailableServices())
        if (type.Index() == typeid(*service)) return std::dynamic_pointer_cast<IAdvertisingService>(service);
    General::CustomDebug::LogFormat("Service with type {0} is empty", type.Name());
    return nullptr;
}

RewardedVideoPlacementSettings AdvertisingManager::GetPlacementSettings(const std::string& placement) {
    // A level below 1, such as the -1 of a game that counts no levels, ends in an ArgumentError.
    return rewardedVideoPlacements.GetPlacementSettings(placement, NecessaryInfo().CurrentPlayerLevel());
}

const DefaultAdvertisingTestData& AdvertisingManager::TestData() const {
    if (!testData) throw Engine::NotImplementedError("Empty value for inGameAdvertisingAbTestData.");
    return *testData;
}

const ICrossPromoAdvertisingAbTestData& AdvertisingManager::CrossPromoTestData() const {
    if (!crossPromoTestData) throw Engine::NotImplementedError("Empty value for advertisingAbTestData.");
    return *crossPromoTestData;
}

IAdvertisingNecessaryInfo& AdvertisingManager::NecessaryInfo() const {
    // Like the two methods above it throws instead of assuming a default, so a condition that
    // needs the missing data throws out of the availability check.
    if (!advertisingNecessaryInfo)
        throw Engine::NotImplementedError(
            "Empty value for advertisingNecessaryInfo. You should call Initialize before use them.");
    return *advertisingNecessaryInfo;
}

void AdvertisingManager::Controller_OnAdRespond(AdModule module, const AdReport& report) {
    IAdvertisingManager::Raise(OnAdRespond, module, report.result);
    // From the first banner that was loaded, banners are wanted.
    if (module == AdModule::Banner && report.result == AdActionResultType::Success)
        TryShowAdByModule(AdModule::Banner, AdPlacementType::DefaultPlacement);
}

// Whoever hears of an advertisement finds noted what follows from it.
void AdvertisingManager::Controller_OnAdShow(AdModule module, const AdReport& report) {
    // Counted and muted before listeners are told, and only on success, as a failed show isn't
    // followed by a close that would lift the block.
    if (IsFullScreen(module) && report.result == AdActionResultType::Success) {
        interstitialTimesShown += module == AdModule::Interstitial;
        if (auto sound = General::Services::SoundManager()) sound->SetBlocked(true, BlockReason);
    }
    IAdvertisingManager::Raise(OnAdShow, module, report.result);
    // TryShowAdByModule took the banner down before the attempt. The controller has already
    // cleared isShowing, so the banner's conditions can pass again.
    if (IsFullScreen(module) && report.result != AdActionResultType::Success)
        UpdateBannerVisibility(bannerController.AdvertisingPlacement());
}

void AdvertisingManager::Controller_OnAdHide(AdModule module, const AdReport& report) {
    if (IsFullScreen(module)) {
        // Works only because HandleHide clears isShowing before it raises the event; otherwise
        // IsFullScreenAdShowing would still refuse the banner.
        UpdateBannerVisibility(bannerController.AdvertisingPlacement());
        lastInterstitialShowDateTime = DateTime::Now();
        if (auto sound = General::Services::SoundManager()) sound->SetBlocked(false, BlockReason);
    }
    IAdvertisingManager::Raise(OnAdHide, module, report.result);
}

void AdvertisingManager::ShowAdAfterReturn(bool isEntered) {
    if (isEntered) return;
    // Handed to the scheduler instead of being shown inside the state event, with this object as
    // the target, so that the destructor can cancel it.
    General::Scheduler::Instance()->CallMethodWithDelay(
        this, [this] { TryShowAdByModule(AdModule::Interstitial, AdPlacementType::Background); }, 0);
}

void AdvertisingManager::CreateInactivityTimer(std::function<bool()> checkCondition) {
    auto timer = InactivityTimer::Instance();
    // Removes an earlier subscription, so that repeated calls only replace the condition and don't
    // ask for the advertisement twice.
    timer->OnUpdateInactivityTimer -= Bind(this, &AdvertisingManager::ShowAdWhenInactive);
    listening.To(timer->OnUpdateInactivityTimer, Bind(this, &AdvertisingManager::ShowAdWhenInactive));
    timer->UpdateTimerCondition = std::move(checkCondition);
}

float AdvertisingManager::InactivityTime() const {
    auto timer = InactivityTimer::InstanceIfExist();
    return timer ? timer->inactivityTime : 0;
}

void AdvertisingManager::ResetInactivityTimer() {
    if (auto timer = InactivityTimer::InstanceIfExist()) timer->inactivityTime = 0;
}

void AdvertisingManager::ShowAdWhenInactive() {
    // Checked beforehand because TryShowAdByModule answers refusals too, and any answer resets the
    // timer. This way the idle time keeps growing while the conditions fail, and starts again at 0
    // once the advertisement has closed or the attempt was turned down.
    if (IsAdModuleByPlacementAvailable(AdModule::Interstitial, AdPlacementType::Inactivity))
        TryShowAdByModule(AdModule::Interstitial, AdPlacementType::Inactivity,
            [this](AdActionResultType) { ResetInactivityTimer(); });
}

}
