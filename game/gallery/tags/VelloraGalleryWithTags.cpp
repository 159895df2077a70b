/*
 * Shows one tag's pictures in a grid under a strip of tag buttons and slides a second grid in when
 * another tag is chosen. A press or a sideways swipe goes through TagButton_OnPressed, which fills
 * the hidden grid, starts the slide and moves the mark. When the slide ends, FinishSwitch swaps
 * the two grid references, so dynamicScroll again means the visible one. isCategoriesScrollBusy is
 * set in between and keeps a second press from refilling a grid that is still moving. Scroll
 * offsets also drive the header, the shine effect and the event for reaching a collection's end.
 */
#include "game/gallery/tags/VelloraGalleryWithTags.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "framework/general/helpers/ArrayExtension.h"
#include "game/common/GameNames.h"
#include "game/common/TapticManager.h"
#include "game/gallery/cells/GalleryScrollCellView.h"
#include "game/gallery/tags/GalleryCategoriesSwitcher.h"
#include "game/player/statistics/AnalyticsStatistics.h"
#include "platform/device/sound/SoundManager.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

using Engine::Bind;
using Engine::RectOf;

DESCRIBED(GalleryHeader)
DESCRIBED(VelloraGalleryWithTags)

static constexpr float ScrollNormalizedPositionToSendEvent = 0.98f;

void VelloraGalleryWithTags::OnEnable() {
    VelloraGalleryBase::OnEnable();
    Listen(
        GalleryManager::OnAllNewWatchedInCategory, &VelloraGalleryWithTags::GalleryManager_OnAllNewWatchedInCategory);
    Listen(GalleryCategoriesSwitcher::OnCategoriesSwitchStart, &VelloraGalleryWithTags::OnCategoriesSwitchStart);
    Listen(GalleryCategoriesSwitcher::OnCategoriesSwitched, &VelloraGalleryWithTags::OnCategoriesSwitched);
    // Both grids get the same handlers because they trade places after each slide.
    // GalleryScroll_OnScrolled then tells by the sender which one is on the screen.
    for (const auto& grid : {dynamicScroll, availableScroll}) {
        grid->SetHeader(galleryHeader->MaxOffset());
        Listen(grid->scrollerScrolled, &VelloraGalleryWithTags::GalleryScroll_OnScrolled);
        auto swipe = grid->GetComponent<MainGalleryScroll>();
        Listen(swipe->OnSwipeOccured, &VelloraGalleryWithTags::MainScroll_OnSwipeOccured);
    }
}

void VelloraGalleryWithTags::Show() {
    VelloraGalleryBase::Show();
    // An end that already shows when the page opens is only noted, without an event. The "or"
    // keeps an end that was seen earlier.
    wasCurrentCollectionScrolled |= IsAtEnd();
    FillTagButtons();
    LateUpdate(); // the tags are at their height before anybody copies them
    // A wait left from an earlier showing would otherwise run beside the new one.
    StopAllRoutines();
    if (IsActiveAndEnabled()) StartRoutine(RemoveNew());
}

Engine::Routine VelloraGalleryWithTags::RemoveNew() {
    co_await Engine::Seconds(1.5f);
    // The tag is read after the wait, so what counts is the tag active by then. A page that has
    // gone inactive, or a tag without a collection, marks nothing.
    auto collection = isActive && activeTagButton ? activeTagButton->Description()->artworkCollection : nullptr;
    if (collection) GalleryManager::Instance()->MarkAllShown(collection->InstanceId());
}

DynamicScrollInfo VelloraGalleryWithTags::CreateScrollFillInfo(const Entry& description) {
    return DynamicScrollInfo(GalleryManager::Instance()->GetArtworksByMatcher(description.galleryMatcher));
}

// The header stays where it is, whatever is filled in below it.
void VelloraGalleryWithTags::InitializeScroll(const DynamicScrollInfo& scrollInfo) {
    DynamicScrollInfo info = scrollInfo;
    float offset = dynamicScroll->Offset();
    // With a MaxOffset of 500, a grid at 200 starts again at 200, whatever was asked for. A grid
    // at 800 has its header fully away, so a wish for 1200 is kept and one for 300 is raised to
    // 500.
    info.startDelta.y =
        offset >= galleryHeader->MaxOffset() ? std::max(info.startDelta.y, galleryHeader->MaxOffset()) : offset;
    VelloraGalleryBase::InitializeScroll(info);
}

void VelloraGalleryWithTags::FillTagButtons() {
    // The buttons are made on the first showing that finds entries; later ones keep them and the
    // choice made since.
    if (!galleryTagsButtons.empty()) return;
    auto prefab = ContentStorage::Instance()->PrefabByType(CommonPrefabType::GalleryTagButton);
    for (const Entry* entry : GetGalleryTagDescription()) {
        auto button = ObjectCreator::CreateObject<TagButton>(prefab, &tagsScroll->ScrollRect()->Content()->Owner());
        button->Initilaize(*entry);
        button->OnPressed += Bind(this, &VelloraGalleryWithTags::TagButton_OnPressed);
        galleryTagsButtons.push_back(button);
    }
    if (galleryTagsButtons.empty()) return;
    // The new buttons need their places and widths now, because the mark takes its width from the
    // button just below.
    Engine::Layout::RebuildNow(*tagsScroll->ScrollRect()->Content());
    tagsScroll->Tabs = galleryTagsButtons;
    tagsScroll->SwitchSettings = categoriesSwitchSettings;
    auto shown = std::find_if(galleryTagsButtons.begin(), galleryTagsButtons.end(),
        [&](const auto& button) { return button->GalleryMatcher() == lastDescription->galleryMatcher; });
    if (shown == galleryTagsButtons.end()) shown = galleryTagsButtons.begin();
    SetActiveTagButton(**shown);
    tagsScroll->ChooseElement(static_cast<int>(shown - galleryTagsButtons.begin()), Pace::AtOnce);
}

// The button must be one of galleryTagsButtons, since its place there is what the strip scrolls
// to. Without a mark yet, the change takes no time. activeTagButton is replaced last because the
// old tag still has to be unchosen and compared with the new one.
void VelloraGalleryWithTags::SetActiveTagButton(TagButton& button) {
    auto place = std::find(galleryTagsButtons.begin(), galleryTagsButtons.end(), Ref(&button));
    tagsScroll->ChooseElement(static_cast<int>(place - galleryTagsButtons.begin()));
    float duration = activeCategory ? categoriesSwitchSettings->SwitchDuration() : 0;
    if (activeTagButton) activeTagButton->SetChosen(false, duration);
    button.SetChosen(true, duration);
    if (!activeCategory) {
        activeCategory = ObjectCreator::CreateObject(
            ContentStorage::Instance()->PrefabByType(CommonPrefabType::ActiveCategory), &button.Owner());
        RectOf(*activeCategory).SetSize(0, button.Rect().Size().x);
    } else if (activeTagButton.Get() != &button) {
        MoveMark(button);
    }
    activeCategory->SetSiblingIndex(0);
    activeTagButton = tagsScroll->ActiveTagButton = &button;
}

// Moves the mark behind the chosen tag. It comes from the old tag, or from just beyond the screen's edge when that is
// far away, and lies below all words on its way.
void VelloraGalleryWithTags::MoveMark(TagButton& button) {
    auto& mark = RectOf(*activeCategory);
    Engine::Tween::KillTarget(&mark, true);
    // On a page 1080 wide the limit is 540 + 150 = 690, so a mark at -2000 sets out from -690.
    float half = RectOf(*this).Size().x / 2 + 150, from = std::clamp(mark.Position().x, -half, half);
    // Under the strip's content the mark shares a parent with the buttons, so its local position
    // and theirs can be blended. The start is therefore read only after the new parent and
    // position are set.
    activeCategory->SetParent(&tagsScroll->ScrollRect()->Content()->Owner());
    mark.SetPosition({from, mark.Position().y, mark.Position().z});
    Engine::Vector3 start = mark.LocalPosition();
    float width = mark.Size().x;
    // On arrival the mark becomes the tag's child and from then on moves with it.
    auto arrive = [this, target = Ref(&button)] {
        activeCategory->SetParent(&target->Owner());
        activeCategory->SetSiblingIndex(0);
        RectOf(*activeCategory).SetAnchoredPosition({0, 0});
    };
    // The button's place and width are read anew at each step, so the mark still meets a tag that
    // moves or changes its width on the way. A curve that overshoots 1 carries both place and
    // width past the goal.
    Engine::Tween::Progress(
        [&mark, &button, start, width](float t) {
            mark.SetLocalPosition(start + (button.Rect().LocalPosition() - start) * t);
            mark.SetSize(0, Engine::LerpUnclamped(width, button.Rect().Size().x, t));
        },
        categoriesSwitchSettings->SwitchDuration())
        .SetEase(categoriesSwitchSettings->SwitchCurve())
        .SetTarget(&mark)
        .OnComplete(arrive);
}

void VelloraGalleryWithTags::TagButton_OnPressed(TagButton& button) {
    if (!button.GalleryMatcher() || isCategoriesScrollBusy ||
        button.Description() == GalleryManager::Instance()->LastGameDescription)
        return;
    // The wait for the tag being left must end here: RemoveNew reads the active tag only when it
    // wakes, so it would mark the new collection too early.
    StopAllRoutines();
    DynamicScrollInfo info = CreateScrollFillInfo(*button.Description());
    // The coming grid starts with the header exactly as far away as now: with a MaxOffset of 500,
    // 200 stays 200 and 3000 becomes 500.
    info.startDelta.y = std::clamp(dynamicScroll->Offset(), 0.0f, galleryHeader->MaxOffset());
    info.isDirty = true;
    availableScroll->Owner().SetActive(true);
    availableScroll->ClearAll();
    availableScroll->Initialize(info);
    // This must come before SetActiveTagButton, which moves the mark at once, while the slide's
    // direction is found from the mark's old place.
    SwitchCategory(button);
    SetActiveTagButton(button);
    StartRoutine(RemoveNew());
}

void VelloraGalleryWithTags::SwitchCategory(TagButton& button) {
    TapticManager::Instance()->PlayTaptic(TapticEventType::UiButton);
    Modules::General::SoundManager::Instance()->PlaySound(AudioKeys::UI::UI_CLICK);
    isCategoriesScrollBusy = true;
    bool isToTheLeft = activeCategory->GetTransform().Position().x > button.GetTransform().Position().x;
    auto &leaving = RectOf(*dynamicScroll), &coming = RectOf(*availableScroll);
    Engine::Tween::Progress(
        [=, this, &leaving, &coming](float t) {
            // For a tag to the left and a frame 1000 wide, the old grid goes from 0 to 1000 while
            // the new one comes from -1000 to 0. For a tag to the right the signs turn round.
            float way = frame->Size().x * (isToTheLeft ? 1 : -1);
            leaving.SetAnchoredPosition({way * t, leaving.AnchoredPosition().y});
            coming.SetAnchoredPosition({way * (t - 1), coming.AnchoredPosition().y});
        },
        categoriesSwitchSettings->SwitchDuration())
        .SetEase(categoriesSwitchSettings->SwitchCurve())
        .SetTarget(this)
        .OnComplete(Bind(this, &VelloraGalleryWithTags::FinishSwitch));
}

void VelloraGalleryWithTags::FinishSwitch() {
    // The swap comes first, since the offset and the end test below must read the grid that has
    // just arrived.
    std::swap(dynamicScroll, availableScroll);
    availableScroll->Owner().SetActive(false);
    lastDescription = GalleryManager::Instance()->LastGameDescription = activeTagButton->Description();
    // Shine distance is counted from here, or the difference between the two grids' offsets would
    // pass for scrolling.
    lastShineOffset = dynamicScroll->Offset();
    wasCurrentCollectionScrolled = IsAtEnd();
    SaveState();
    isCategoriesScrollBusy = false;
    SendCollectionEvent("collection_enter");
    if (wasCurrentCollectionScrolled) SendCollectionEvent("collection_scroll"); // short, it is seen whole at once
}

void VelloraGalleryWithTags::MainScroll_OnSwipeOccured(Vector2 way) {
    // A mostly upright swipe is left to the grid's own scrolling. A swipe to the right leads to
    // the tag before, one to the left to the tag after, and at either end of the strip nothing
    // happens. The neighbour passes the same tests as a pressed button.
    if (std::abs(way.x) < std::abs(way.y) || !activeTagButton) return;
    auto place = std::find(galleryTagsButtons.begin(), galleryTagsButtons.end(), activeTagButton);
    if (way.x > 0 && place != galleryTagsButtons.begin()) TagButton_OnPressed(**(place - 1));
    if (way.x < 0 && place + 1 != galleryTagsButtons.end()) TagButton_OnPressed(**(place + 1));
}

void VelloraGalleryWithTags::LateUpdate() {
    if (!isActive) return;
    // The grid that comes may be scrolled already.
    float offset = (isCategoriesScrollBusy ? availableScroll : dynamicScroll)->Offset();
    tagsScrollRoot->SetAnchoredPosition(
        {tagsScrollRoot->AnchoredPosition().x, std::clamp(offset, 0.0f, galleryHeader->MaxOffset())});
    // While two pages are seen, the header belongs to the one that comes.
    if (GalleryManager::Instance()->LastGameInfo->galleryType == galleryType) galleryHeader->UpdateHeader(offset);
}

void VelloraGalleryWithTags::UpdateNotifications() {
    for (const auto& button : galleryTagsButtons)
        button->SetNotificationShown(GalleryManager::Instance()->HasNews(*button->Description()));
}

std::vector<Ref<TagButton>> VelloraGalleryWithTags::VisibleButtons() const {
    // Corner 0 gives the left edge and corner 2 the right. Between -500 and 500, a button 200 wide
    // counts while its middle lies between -600 and 600, so a partly seen one is included.
    auto corners = tagsScroll->ScrollRect()->Viewport().WorldCorners();
    std::vector<Ref<TagButton>> visible;
    for (const auto& button : galleryTagsButtons) {
        float x = button->Rect().Position().x, half = button->Rect().Size().x / 2;
        if (x > corners[0].x - half && x < corners[2].x + half) visible.push_back(button);
    }
    return visible;
}

// Every shineDistance of scrolling, up or down, allows one draw. The offset is noted before the
// draw, so an unlucky one also uses up its distance.
void VelloraGalleryWithTags::Update() {
    if (!isActive || std::abs(lastShineOffset - dynamicScroll->Offset()) < shineDistance) return;
    lastShineOffset = dynamicScroll->Offset();
    if (Engine::Random::Value() < chance) PlayShineEffect();
}

// A row is never chosen for a shine while one beside it still shines.
void VelloraGalleryWithTags::PlayShineEffect() {
    std::vector<Ref<GalleryScrollCellView>> rows, candidates;
    for (int i = dynamicScroll->StartDataIndex(); i <= dynamicScroll->EndDataIndex(); i++)
        if (auto row = dynamicScroll->GetCellViewAtDataIndex(i).As<GalleryScrollCellView>()) rows.push_back(row);
    // A row beyond either end counts as free. For the first row, i - 1 wraps round to a huge
    // unsigned number, which the size test catches before rows is indexed.
    auto isFree = [&](std::size_t i) { return i >= rows.size() || rows[i]->IsShineEffectAvailable(); };
    for (std::size_t i = 0; i < rows.size(); i++)
        if (isFree(i) && isFree(i + 1) && isFree(i - 1)) candidates.push_back(rows[i]);
    if (auto row = Modules::General::ArrayExtension::RandomObject(candidates)) row->PlayShineEffect();
}

void VelloraGalleryWithTags::GalleryScroll_OnScrolled(TorvikScroller& scroller, Vector2, float) {
    // The exchange stands last so that it runs only when all other tests have passed. Earlier in
    // the chain it would set the flag before the end was reached, and the event would be lost.
    if (!activeTagButton || isCategoriesScrollBusy || &scroller != dynamicScroll.Get() || !IsAtEnd() ||
        std::exchange(wasCurrentCollectionScrolled, true))
        return;
    SendCollectionEvent("collection_scroll");
}

bool VelloraGalleryWithTags::IsAtEnd() const {
    return dynamicScroll->NormalizedScrollPosition() >= ScrollNormalizedPositionToSendEvent;
}

// Needs an active tag: the scroll handler tests for one, and FinishSwitch runs after a tag was
// set.
void VelloraGalleryWithTags::SendCollectionEvent(const char* name) const {
    AnalyticsStats().Track(name, {{"collection_id", activeTagButton->Description()->localizedTagName}},
        AnalyticsStatistics::Minutes::Whole);
}

void GalleryHeader::UpdateHeader(float offset) {
    auto& rect = Engine::RectOf(*this);
    // The offset itself becomes the position, held within the header's range: with a start of 0
    // and a maxOffset of 500, 200 gives 200 and 900 gives 500.
    rect.SetAnchoredPosition({rect.AnchoredPosition().x, std::clamp(offset, startOffset, startOffset + maxOffset)});
}

}
