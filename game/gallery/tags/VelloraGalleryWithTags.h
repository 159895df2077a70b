#pragma once

#include "engine/ui/RectTransform.h"
#include "game/gallery/pages/VelloraGalleryBase.h"
#include "game/gallery/tags/MainGalleryScroll.h"
#include "game/gallery/tags/TagsScroll.h"

namespace Game {

// What stands above the tags and leaves as the player scrolls down.
class GalleryHeader : public Engine::Component {
public:
    // How far the header can be scrolled away.
    float MaxOffset() const { return maxOffset; }
    void UpdateHeader(float offset);

protected:
    void OnAwake() override { startOffset = Engine::RectOf(*this).AnchoredPosition().y; }

private:
    float maxOffset = 500, startOffset = 0;
    DESCRIBE(GalleryHeader, Engine::Component, maxOffset)
};

// A page with a strip of tags over its grid. Another tag brings its pictures in from the side, in a second grid; from
// then on the two have changed their parts. The header leaves with the pictures, the tags stop at the top.
class VelloraGalleryWithTags : public VelloraGalleryBase {
public:
    bool HasAnnouncers() const override { return true; }
    std::vector<Ref<TagButton>> VisibleButtons() const override;
    void Show() override;

protected:
    void OnEnable() override;
    void Update() override;
    void LateUpdate() override;

    // The entries of the gallery's settings that become tags.
    virtual std::vector<const Entry*> GetGalleryTagDescription() const = 0;
    DynamicScrollInfo CreateScrollFillInfo(const Entry& description) override;
    void InitializeScroll(const DynamicScrollInfo& scrollInfo) override;
    void UpdateNotifications();
    // The pages with tags keep the header where it is when one takes the other's place.
    void TakeOffsetOf(const VelloraGalleryBase& left) {
        if (left.HasAnnouncers() && &left != this) dynamicScroll->SetOffset(left.DynamicScroll()->Offset());
    }

private:
    void FillTagButtons();
    void SetActiveTagButton(TagButton& button);
    // Whoever stays on a collection for a moment has seen what is new in it.
    Engine::Routine RemoveNew();
    void MoveMark(TagButton& button);
    void TagButton_OnPressed(TagButton& button);
    void SwitchCategory(TagButton& button);
    void FinishSwitch();
    void MainScroll_OnSwipeOccured(Vector2 way);
    void GalleryManager_OnAllNewWatchedInCategory(int) { UpdateNotifications(); }
    void OnCategoriesSwitchStart(Game::GalleryType, Game::GalleryType) { tagsScroll->Owner().SetActive(false); }
    void OnCategoriesSwitched() { tagsScroll->Owner().SetActive(true); }
    void GalleryScroll_OnScrolled(TorvikScroller& scroller, Vector2 position, float delta);
    bool IsAtEnd() const;
    void SendCollectionEvent(const char* name) const;
    void PlayShineEffect();

    Ref<GalleryHeader> galleryHeader;
    Ref<Game::DynamicScroll> availableScroll; // the grid that isn't on the screen
    Ref<CategoriesSwitchSettings> categoriesSwitchSettings;
    Ref<Engine::RectTransform> tagsScrollRoot;
    Ref<TagsScroll> tagsScroll;
    float shineDistance = 1000; // how far the grid moves between two chances for a shine
    float chance = 0.3f;

    std::vector<Ref<TagButton>> galleryTagsButtons;
    Ref<TagButton> activeTagButton;
    Ref<Engine::SceneObject> activeCategory; // the mark behind the chosen tag
    bool isCategoriesScrollBusy = false;
    bool wasCurrentCollectionScrolled = false; // its end was seen, so nobody needs to hear of it again
    float lastShineOffset = 0;
    DESCRIBE(VelloraGalleryWithTags, VelloraGalleryBase, galleryHeader, availableScroll, categoriesSwitchSettings,
        tagsScrollRoot, tagsScroll, shineDistance, chance)
};

}
