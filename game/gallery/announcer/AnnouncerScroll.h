#pragma once

#include "game/gallery/announcer/AnnouncerItem.h"
#include "ui/scroll/DragWidgets.h"

namespace Game {

// The cards above the gallery's pictures: today's picture, chosen ones, other games. Pictures behind them follow more
// slowly.
class AnnouncerScroll : public Engine::Component {
public:
    void RemoveAnnouncerByType(AnnouncerItemType type);

    // The picture of a card. Chosen ones stay for some hours, also over restarts.
    std::optional<GalleryArtwork> GetArtwork(AnnouncerItemType type) const;

protected:
    void OnAwake() override;
    void OnEnable() override;
    void LateUpdate() override;
    void OnRectChanged() override;

private:
    void AddCard(const AnnouncerInfo& info);
    void ShowCards(std::optional<int> middle = {});
    void ShowPromotion();
    void ShowDot(int index) { scrollDots->SetIndex(index); }
    void MoveBackImages(float way);
    void RestartAutoSwitch() { scroll->ResetAutoSwitchTimer(); }
    void RemoveHiddenPromotion(CrossPromo::InGameVideoViewController&, bool isVisible);

    float editorsChoiceTime = 24, artOfTheWeekTime = 168; // hours
    Ref<ScrollDots> scrollDots;
    Ref<CircularScrollHorizontal> scroll;
    Ref<AnnouncersScriptable> announcersInfo;
    std::vector<Ref<Engine::RectTransform>> backImagesRects;
    float movementDecreaseCoeff = 0.8f;
    std::vector<Ref<AnnouncerItem>> announcers;
    bool awaitsPromotion = false;
    DESCRIBE(AnnouncerScroll, Engine::Component, editorsChoiceTime, artOfTheWeekTime, scrollDots, scroll,
        announcersInfo, backImagesRects, movementDecreaseCoeff, announcers)
};

}
