#include "game/gallery/pages/VelloraGalleryBase.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

DESCRIBED(VelloraGalleryBase)

void VelloraGalleryBase::OnEnable() {
    if (galleryButton) Listen(galleryButton->OnClick, &VelloraGalleryBase::HandleEngineAction);
    if (settingsButton) Listen(settingsButton->OnClick, &VelloraGalleryBase::SettingsButtonHandleAction);
}

const GalleryTagDescription& VelloraGalleryBase::FirstEntry(CollectionType type) {
    static const Entry none;
    const Entry* found = GalleryManager::Instance()->FirstEntry(type);
    return found ? *found : none;
}

void VelloraGalleryBase::Show() {
    auto gallery = GalleryManager::Instance();
    const Entry* description = nullptr;
    float offset = 0;
    if (auto known = gallery->GalleryStateInfos.find(galleryType); known != gallery->GalleryStateInfos.end()) {
        description = known->second.galleryTagDescription;
        offset = known->second.scrollOffset;
    }
    if (!description) description = &GetDefaultDescription();
    DynamicScrollInfo info = CreateScrollFillInfo(*description);
    info.startDelta.y = offset;
    InitializeScroll(info);
    if (std::exchange(gallery->IsLookingForMore, false)) ShowMore(info.descriptions);

    gallery->LastGameDescription = lastDescription = description;
    isActive = true;
    SaveState();
    frame->Owner().SetActive(true);
}

// Whoever has finished all that is seen at first finds the next picture in view.
void VelloraGalleryBase::ShowMore(const GalleryArtworks& pictures) {
    constexpr int seenAtFirst = 4;
    auto next = std::find_if(pictures.begin(), pictures.end(), [](const GalleryArtwork& picture) {
        auto state = picture.GetValue<SerializedStateData>();
        return !state || !state->isCompleted;
    });
    if (!dynamicScroll || next == pictures.end() || next - pictures.begin() < seenAtFirst) return;
    float place = dynamicScroll->PlaceOf(next - pictures.begin()) - DynamicScrollController::RowHeight / 2;
    dynamicScroll->SetPlace(std::max(dynamicScroll->Place(), place));
}

void VelloraGalleryBase::InitializeScroll(const DynamicScrollInfo& scrollInfo) {
    if (!dynamicScroll) return;
    dynamicScroll->Initialize(scrollInfo);
    dynamicScroll->SetPlace(scrollInfo.startDelta.y); // where the player was, perhaps with other columns
}

void VelloraGalleryBase::SaveState() {
    auto gallery = GalleryManager::Instance();
    GalleryState state{galleryType, lastDescription};
    if (dynamicScroll) state.scrollOffset = dynamicScroll->Place();
    gallery->LastGameInfo = gallery->GalleryStateInfos[galleryType] = state;
}

void VelloraGalleryBase::PrepareToHide() { Engine::Tween::KillTarget(this, true); }

void VelloraGalleryBase::Hide() {
    PrepareToHide();
    if (dynamicScroll) dynamicScroll->Clear();
    if (std::exchange(isActive, false)) SaveState();
    frame->Owner().SetActive(false);
}

void VelloraGalleryBase::SettingsButtonHandleAction() {
    GuiScreenManager::Instance()->ChangeTo(GuiScreenType::Settings);
}

}
