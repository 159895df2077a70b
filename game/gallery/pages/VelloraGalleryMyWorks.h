#pragma once

#include "game/gallery/achievements/GUIAchievementItem.h"
#include "game/gallery/announcer/AnnouncerItem.h"
#include "game/gallery/pages/VelloraGalleryBase.h"

namespace Game {

// The page of the player's own: his pictures behind one tab, his achievements behind the other. While he has no
// pictures a card offers the first.
class VelloraGalleryMyWorks : public VelloraGalleryBase {
public:
    // Shows them as they are now; at once when the page is open, else when it is opened next.
    void OpenAchievements();
    bool AreAchievementsOpen() const { return isActive && GalleryManager::Instance()->IsOnAchievements; }
    Ref<Engine::SceneObject> List() const override;
    void Show() override;
    void PrepareScrolls() override;

protected:
    void OnEnable() override;
    const Entry& GetDefaultDescription() const override { return FirstEntry(CollectionType::AllCategories); }
    DynamicScrollInfo CreateScrollFillInfo(const Entry& description) override;
    // The page always opens with the player's pictures, from the top.
    void InitializeScroll(const DynamicScrollInfo& scrollInfo) override;

private:
    enum class Tab { MyWorks, Achievements };
    void OnMyWorksButtonClick() { OpenTab(Tab::MyWorks); }
    void OnAchievementsButtonClick() { OpenTab(Tab::Achievements); }
    void OpenTab(Tab tab);
    void ShowPlaceholder();
    void ShowAchievements();
    // Changes the tab; the panels slide when the page was open already.
    void SwitchPanels(bool isImmediate);
    // Celebrates the first achievement of the list anew.
    void ShowDebugControls();

    Ref<Engine::Button> myWorksButton, achievementsButton;
    Ref<Engine::SceneObject> buttonObject; // marks the chosen tab
    Ref<AchievementsScrollController> achievementsScrollController;
    Ref<Engine::SceneObject> myWorksPanel, achievementsPanel, myWorksFrame, myWorksAnnouncerPrefab;
    Ref<Engine::Image> achievementsIndicator;
    Ref<Engine::TextGraphic> myWorksLabel, progressLabel;
    Engine::Curve switchAnimationCurve = Engine::Curve::Smooth();
    float switchAnimationDuration = 0.37f, indicatorFadeTime = 0.35f; // seconds
    Engine::Color chosenColor = Engine::Color::White, otherColor{0, 0, 0, 1};

    Ref<MyWorksAnnouncer> myWorksPlaceholder;
    DESCRIBE(VelloraGalleryMyWorks, VelloraGalleryBase, myWorksButton, achievementsButton, buttonObject,
        achievementsScrollController, myWorksPanel, achievementsPanel, myWorksFrame, myWorksAnnouncerPrefab,
        achievementsIndicator, myWorksLabel, progressLabel, switchAnimationCurve, switchAnimationDuration,
        indicatorFadeTime, chosenColor, otherColor)
};

}
