#pragma once

#include "game/gallery/scroll/DynamicScroll.h"
#include "game/gallery/tags/TagButton.h"
#include "game/pictures/GalleryManager.h"

namespace Game {

// A page of the gallery. It shows the pictures of one entry of the gallery's settings, and comes back to the entry and
// the place where the player left it. Its frame is what slides and is switched off; the page itself always listens to
// its button.
class VelloraGalleryBase : public Engine::Component {
public:
    Engine::EventOf<VelloraGalleryBase, VelloraGalleryBase&> OnGalleryButtonClicked;

    Game::GalleryType GalleryType() const { return galleryType; }
    Engine::RectTransform& Frame() const { return *frame; }
    Ref<Game::DynamicScroll> DynamicScroll() const { return dynamicScroll; }
    // Pages with announcers share them; they stay where they are while the player goes from one to the other.
    virtual bool HasAnnouncers() const { return false; }
    // The list that is seen, for the wheel and for fingers above it.
    virtual Ref<Engine::SceneObject> List() const { return dynamicScroll ? &dynamicScroll->Owner() : nullptr; }
    // The tag buttons that are on the screen.
    virtual std::vector<Ref<TagButton>> VisibleButtons() const { return {}; }

    // Called before the page slides in beside the one that the player leaves, or before it is shown as the first.
    virtual void PrepareToShow(const VelloraGalleryBase& /*left*/) {}
    virtual void Show();
    // Called before the page slides away: what still slides on it has come.
    void PrepareToHide();
    virtual void Hide();
    // Called when the screen is made, before the page is seen for the first time.
    virtual void PrepareScrolls() {}

protected:
    using Entry = GalleryTagDescription;
    void OnEnable() override;

    // The entry that is shown when the player hasn't been on the page yet.
    virtual const Entry& GetDefaultDescription() const { return FirstEntry(CollectionType::Popular); }
    // An entry of the gallery's settings, or an empty one when they have none of the kind.
    static const Entry& FirstEntry(CollectionType type);
    virtual DynamicScrollInfo CreateScrollFillInfo(const Entry& description) = 0;
    virtual void InitializeScroll(const DynamicScrollInfo& scrollInfo);
    void SaveState();
    // The page is on its way in or out; nothing on it may begin to slide meanwhile.
    bool IsSliding() const { return frame->AnchoredPosition().x != 0; }

    Game::GalleryType galleryType{};
    Ref<Engine::RectTransform> frame;
    Ref<Game::DynamicScroll> dynamicScroll;
    const Entry* lastDescription = nullptr;
    bool isActive = false;

private:
    void ShowMore(const GalleryArtworks& pictures);
    void HandleEngineAction() { OnGalleryButtonClicked(*this); }
    void SettingsButtonHandleAction();

    Ref<Engine::Button> galleryButton, settingsButton;
    DESCRIBE(VelloraGalleryBase, Engine::Component, galleryType, frame, dynamicScroll, galleryButton, settingsButton)
};

}
