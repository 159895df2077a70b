#pragma once

#include "engine/ui/PointerEvent.h"
#include "game/gallery/pages/VelloraGalleryBase.h"
#include "game/gallery/screen/VelloraGalleryFooter.h"
#include "game/gallery/tags/GalleryCategoriesSwitcher.h"
#include "game/play/GameplayData.h"
#include "ui/screens/GuiScreen.h"
#include "ui/scroll/DragWidgets.h"

namespace Game {

// The home of the game: pages of pictures, one of which is played when it is pressed. It comes back as the player left
// it.
class VelloraGalleryScreen : public GuiScreen, public Engine::IWheelHandler {
public:
    // The player has chosen another page in the footer.
    static inline Engine::EventOf<VelloraGalleryScreen> OnGallerySwitched;
    // Leaves the gallery for a picture.
    static void Play(std::shared_ptr<GameplayData> data);

    void Show(Callback callback = {}) override;
    void Hide(Callback callback = {}, Pace pace = Pace::Animated) override;
    // Slides to a page, unless it is shown already or another one is on its way.
    bool OpenPage(GalleryType type);
    // Above the page's list, too, the wheel scrolls it.
    void OnWheel(Engine::PointerEvent& event) override;

protected:
    void OnAwake() override;
    void OnEnable() override;
    void Update() override;

private:
    using Page = Ref<VelloraGalleryBase>;
    Page FindPage(GalleryType type) const;
    Ref<Engine::SceneObject> ShownList() const; // none while pages slide
    void ShowFirstPage();
    void Slide(const VelloraGalleryBase& from, const VelloraGalleryBase& to);
    void FinishSlide(Page target);
    void PassDragsOn(EventSystemHelper& above);
    // Marks the buttons of pages with something new, except for those on which the player has stayed for a moment.
    void UpdateNotifications();

    void Handle_OnGalleryButtonClicked(VelloraGalleryBase& page) {
        if (OpenPage(page.GalleryType())) OnGallerySwitched();
    }
    void PreviewButtonNew_OnArtworkPressed(std::shared_ptr<GameplayData> data);
    void CommonStatistics_WasServerTimeReceived();

    std::vector<Page> velloraGalleries;
    Ref<VelloraGalleryFooter> velloraGalleryFooter;
    Ref<GalleryCategoriesSwitcher> categoriesSwitcher;
    Ref<Engine::RectTransform> announcersRoot;
    Engine::Curve switchPageAnimationCurve = Engine::Curve::Smooth();
    float switchPageDuration = 0.4f;

    Page activeGallery;
    Ref<Engine::SceneObject> draggedList; // by a finger above it
    float secondsOnPage = 0;
    std::set<GalleryType> seenPages;
    Engine::DateTime shownDay;
    bool areGalleriesSwitching = false, isRateUsCheckPending = false, isPassingWheel = false;
    DESCRIBE(VelloraGalleryScreen, GuiScreen, velloraGalleries, velloraGalleryFooter, categoriesSwitcher,
        announcersRoot, switchPageAnimationCurve, switchPageDuration)
};

}
