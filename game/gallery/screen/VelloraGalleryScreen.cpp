#include "game/gallery/screen/VelloraGalleryScreen.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "game/common/GameNames.h"
#include "game/gallery/cells/PreviewButtonNew.h"
#include "game/gallery/screen/PreviewArtwork.h"
#include "game/play/GameController.h"
#include "game/player/RateUs.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/sound/SoundManager.h"
#include "ui/screens/GuiPopupManager.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

DESCRIBED(VelloraGalleryScreen)

static constexpr float NotificationTime = 2; // seconds on the page that it announces

// A page that isn't listed isn't there, and nothing leads to it.
void VelloraGalleryScreen::OnAwake() {
    GuiScreen::OnAwake();
    for (const Page& page : Owner().GetComponentsBelow<VelloraGalleryBase>(true)) {
        if (std::find(velloraGalleries.begin(), velloraGalleries.end(), page) != velloraGalleries.end()) continue;
        page->Owner().SetActive(false);
        if (auto button = velloraGalleryFooter->GetMenuButtonByGalleryType(page->GalleryType()))
            button->Owner().SetActive(false);
    }
}

void VelloraGalleryScreen::OnEnable() {
    for (const Page& page : velloraGalleries)
        Listen(page->OnGalleryButtonClicked, &VelloraGalleryScreen::Handle_OnGalleryButtonClicked);
    Listen(PreviewButtonNew::OnArtworkPressed, &VelloraGalleryScreen::PreviewButtonNew_OnArtworkPressed);
    Listen(CommonStatistics::WasServerTimeReceived, &VelloraGalleryScreen::CommonStatistics_WasServerTimeReceived);
    for (const auto& above : Owner().GetComponentsBelow<EventSystemHelper>(true)) PassDragsOn(*above);
}

// What lies above the pictures leaves it to them when a finger goes up or down.
void VelloraGalleryScreen::PassDragsOn(EventSystemHelper& above) {
    above.OnBeginDragAction = [this](Engine::PointerEvent& event) {
        draggedList = ShownList();
        Engine::SendTo(draggedList, &Engine::IBeginDragHandler::OnBeginDrag, event);
    };
    above.OnDragAction = [this](Engine::PointerEvent& event) {
        Engine::SendTo(draggedList, &Engine::IDragHandler::OnDrag, event);
    };
    above.OnEndDragAction = [this](Engine::PointerEvent& event) {
        Engine::SendTo(draggedList, &Engine::IEndDragHandler::OnEndDrag, event);
    };
}

VelloraGalleryScreen::Page VelloraGalleryScreen::FindPage(GalleryType type) const {
    for (const Page& page : velloraGalleries)
        if (page->GalleryType() == type) return page;
    return {};
}

// The next day has a picture of its own: the gallery opens anew when it has come.
void VelloraGalleryScreen::Update() {
    UpdateNotifications();
    auto screens = GuiScreenManager::Instance();
    if (shownDay == Engine::DateTime::Today() || areGalleriesSwitching || screens->ActiveScreen().Get() != this ||
        GuiPopupManager::Instance()->IsAnyPopupShowing())
        return;
    shownDay = Engine::DateTime::Today();
    screens->Hide(Transition::Covered, [screens](GuiScreen&) {
        GalleryManager::Instance()->GalleryStateInfos.erase(GalleryType::Daily); // perhaps another month
        screens->Show(GuiScreenType::Gallery, Transition::Covered);
    });
}

void VelloraGalleryScreen::Show(Callback callback) {
    shownDay = Engine::DateTime::Today();
    GalleryManager::Instance()->UpdateDictionary();
    GalleryManager::Instance()->CheckNewArtworks();
    ShowFirstPage();
    auto& common = CommonStats();
    if (common.WasServerInfoReceived())
        RateUs::ShowWhenDue();
    else
        isRateUsCheckPending = true;
    common.IsFirstLaunch = false;
    UpdateNotifications();
    for (const Page& page : velloraGalleries) page->PrepareScrolls();
    for (const Page& page : velloraGalleries) page->Frame().Owner().SetActive(page == activeGallery);
    GuiScreen::Show(std::move(callback));
}

void VelloraGalleryScreen::ShowFirstPage() {
    GalleryState last = GalleryManager::Instance()->LastGameInfo.value_or(GalleryState{GalleryType::Category});
    for (const auto& [type, state] : GalleryManager::Instance()->GalleryStateInfos)
        if (auto page = FindPage(type); page && page->DynamicScroll())
            page->DynamicScroll()->SetPlace(state.scrollOffset);
    activeGallery = FindPage(last.galleryType);
    if (!activeGallery && !velloraGalleries.empty()) activeGallery = velloraGalleries.front();
    if (!activeGallery) return;
    activeGallery->PrepareToShow(*activeGallery);
    activeGallery->Show();
    announcersRoot->Owner().SetActive(activeGallery->HasAnnouncers());
    velloraGalleryFooter->SetButton(activeGallery->GalleryType(), activeGallery->GalleryType());
}

void VelloraGalleryScreen::Hide(Callback callback, Pace pace) {
    Engine::Tween::KillTarget(this, true); // a page that is still sliding in has come
    for (const Page& page : velloraGalleries) page->Hide();
    GuiScreen::Hide(std::move(callback), pace);
}

bool VelloraGalleryScreen::OpenPage(GalleryType type) {
    Page target = FindPage(type), from = activeGallery;
    if (!target || !from || target == from || areGalleriesSwitching) return false;
    areGalleriesSwitching = true;
    Owner().GetComponent<Engine::CanvasGroup>()->SetBlocksTouches(false); // nobody means a card that slides by
    velloraGalleryFooter->SetButton(from->GalleryType(), type);
    from->PrepareToHide();
    target->Frame().SetAnchoredPosition({0, 0});
    target->Frame().Owner().SetActive(true);
    target->PrepareToShow(*from);
    target->Show();
    Slide(*from, *target);
    secondsOnPage = 0;
    return true;
}

Ref<Engine::SceneObject> VelloraGalleryScreen::ShownList() const {
    return activeGallery && !areGalleriesSwitching ? activeGallery->List() : Ref<Engine::SceneObject>();
}

void VelloraGalleryScreen::OnWheel(Engine::PointerEvent& event) {
    if (std::exchange(isPassingWheel, true)) return; // the list has no use for it either
    Engine::SendTo(ShownList(), &Engine::IWheelHandler::OnWheel, event);
    isPassingWheel = false;
}

void VelloraGalleryScreen::Slide(const VelloraGalleryBase& from, const VelloraGalleryBase& to) {
    bool isToTheRight = to.GalleryType() > from.GalleryType();
    if (from.HasAnnouncers() && to.HasAnnouncers()) { // the tags make room for each other
        const auto &left = isToTheRight ? from : to, &right = isToTheRight ? to : from;
        categoriesSwitcher->SwitchCategories(left.VisibleButtons(), right.VisibleButtons(), from.GalleryType(),
            to.GalleryType(), switchPageDuration, switchPageAnimationCurve);
    }
    // The announcers come and go with the pages that have them.
    Ref<Engine::RectTransform> comingAnnouncers, leavingAnnouncers;
    if (from.HasAnnouncers() != to.HasAnnouncers())
        (to.HasAnnouncers() ? comingAnnouncers : leavingAnnouncers) = announcersRoot;
    if (comingAnnouncers) announcersRoot->Owner().SetActive(true);

    auto place = [](Engine::RectTransform* rect, float x) {
        if (rect) rect->SetAnchoredPosition({x, rect->AnchoredPosition().y});
    };
    auto move = [=, this, leaving = &from.Frame(), coming = &to.Frame()](float t) {
        float way = Engine::RectOf(*this).Size().x * (isToTheRight ? -1 : 1);
        place(leaving, way * t);
        place(leavingAnnouncers.Get(), way * t);
        place(coming, way * (t - 1));
        place(comingAnnouncers.Get(), way * (t - 1));
    };
    move(0);
    Page target = FindPage(to.GalleryType());
    Engine::Tween::Progress(move, switchPageDuration)
        .SetEase(switchPageAnimationCurve)
        .SetTarget(this)
        .OnComplete([this, target] { FinishSlide(target); });
}

void VelloraGalleryScreen::FinishSlide(Page target) {
    activeGallery = target;
    for (const Page& page : velloraGalleries)
        if (page != target) page->Hide();
    GalleryManager::Instance()->LastGameInfo = GalleryManager::Instance()->GalleryStateInfos[target->GalleryType()];
    announcersRoot->Owner().SetActive(target->HasAnnouncers());
    areGalleriesSwitching = false;
    Owner().GetComponent<Engine::CanvasGroup>()->SetBlocksTouches(true);
}

void VelloraGalleryScreen::UpdateNotifications() {
    secondsOnPage += Engine::Time::Delta();
    if (activeGallery && secondsOnPage > NotificationTime) seenPages.insert(activeGallery->GalleryType());
    auto mark = [this](GalleryType page, bool hasNews) {
        if (auto button = velloraGalleryFooter->GetMenuButtonByGalleryType(page))
            button->SetNotificationShown(hasNews && !seenPages.contains(page));
    };
    auto gallery = GalleryManager::Instance();
    const auto& entries = gallery->GalleryDescriptions();
    mark(GalleryType::Daily, std::any_of(entries.begin(), entries.end(), [&](const auto& entry) {
        return entry.collectionType == CollectionType::Daily && gallery->HasNews(entry);
    }));
    auto achievements = AchievementsManager::InstanceIfExist();
    mark(GalleryType::MyWorks, achievements && achievements->HasUnshowedAchievemnts());
}

void VelloraGalleryScreen::CommonStatistics_WasServerTimeReceived() {
    if (std::exchange(isRateUsCheckPending, false)) RateUs::ShowWhenDue();
}

void VelloraGalleryScreen::PreviewButtonNew_OnArtworkPressed(std::shared_ptr<GameplayData> data) {
    Modules::General::SoundManager::Instance()->PlaySound(AudioKeys::UI::UI_CLICK);
    auto state = data->GalleryArtwork->GetValue<SerializedStateData>();
    if (state && state->isCompleted) return PreviewArtwork::Show(data);
    GuiPopupManager::Instance()->Hide();
    Play(data);
}

void VelloraGalleryScreen::Play(std::shared_ptr<GameplayData> data) {
    GuiScreenManager::Instance()->Hide(Transition::Covered, [data](GuiScreen&) {
        GameController::Instance()->Initialize(
            data, [] { GuiScreenManager::Instance()->Show(GuiScreenType::VellorGameplay, Transition::Covered); });
    });
}

}
