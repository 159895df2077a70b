#include "game/gallery/pages/VelloraGalleryMyWorks.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/DebugGui.h"
#include "framework/general/debug/CustomGUI.h"
#include "game/common/GameNames.h"
#include "game/player/statistics/AnalyticsStatistics.h"
#include "platform/device/sound/SoundManager.h"

namespace Game {

using Engine::RectOf, Engine::Tween;

DESCRIBED(VelloraGalleryMyWorks)

void VelloraGalleryMyWorks::OnEnable() {
    VelloraGalleryBase::OnEnable();
    Listen(myWorksButton->OnClick, &VelloraGalleryMyWorks::OnMyWorksButtonClick);
    Listen(achievementsButton->OnClick, &VelloraGalleryMyWorks::OnAchievementsButtonClick);
    Listen(Modules::General::CustomGUI::OnDebugGUI, &VelloraGalleryMyWorks::ShowDebugControls);
}

void VelloraGalleryMyWorks::ShowDebugControls() {
    if (!Engine::DebugGui::Button({820, 100, 100, 100}, "Open Ach")) return;
    auto items = achievementsPanel->GetComponentsBelow<GUIAchievementItem>();
    if (items.empty()) return;
    items.front()->CachedAchievementData()->PretendUnlock();
    items.front()->Show();
}

void VelloraGalleryMyWorks::OpenTab(Tab tab) {
    bool wantsAchievements = tab == Tab::Achievements;
    if (std::exchange(GalleryManager::Instance()->IsOnAchievements, wantsAchievements) != wantsAchievements) Show();
}

void VelloraGalleryMyWorks::OpenAchievements() {
    GalleryManager::Instance()->IsOnAchievements = true;
    if (isActive) Show();
}

Ref<Engine::SceneObject> VelloraGalleryMyWorks::List() const {
    return GalleryManager::Instance()->IsOnAchievements ? &achievementsScrollController->Owner()
                                                        : VelloraGalleryBase::List();
}

DynamicScrollInfo VelloraGalleryMyWorks::CreateScrollFillInfo(const Entry&) {
    const auto* pictures = GalleryManager::Instance()->GetArtworksByType(CollectionType::MyWorks);
    return DynamicScrollInfo(pictures ? *pictures : GalleryArtworks());
}

void VelloraGalleryMyWorks::InitializeScroll(const DynamicScrollInfo&) {
    VelloraGalleryBase::InitializeScroll(CreateScrollFillInfo({}));
}

void VelloraGalleryMyWorks::PrepareScrolls() {
    Frame().Owner().SetActive(true);
    InitializeScroll({});
}

void VelloraGalleryMyWorks::Show() {
    bool isImmediate = !isActive || IsSliding(), isAchievements = GalleryManager::Instance()->IsOnAchievements;
    ShowPlaceholder();
    auto achievements = AchievementsManager::InstanceIfExist();
    Tween::KillTarget(achievementsIndicator.Get());
    achievementsIndicator->SetAlpha(achievements && achievements->HasUnshowedAchievemnts() ? 1 : 0);
    (isAchievements ? achievementsPanel : myWorksPanel)->SetActive(true); // a list that sleeps doesn't follow its rect
    if (isAchievements) {
        SaveState();
        ShowAchievements();
        isActive = true;
        Frame().Owner().SetActive(true);
    } else {
        VelloraGalleryBase::Show();
    }
    SwitchPanels(isImmediate);
}

void VelloraGalleryMyWorks::ShowPlaceholder() {
    const auto* works = GalleryManager::Instance()->GetArtworksByType(CollectionType::MyWorks);
    const auto* all = GalleryManager::Instance()->GetArtworksByType(CollectionType::AllCategories);
    bool isEmpty = !works || works->empty();
    if (isEmpty && !myWorksPlaceholder && all && !all->empty()) {
        myWorksPlaceholder =
            Engine::Instantiate(*myWorksAnnouncerPrefab, myWorksPanel)->GetComponent<MyWorksAnnouncer>();
        RectOf(*myWorksPlaceholder).SetAnchoredPosition({0, -400});
        myWorksPlaceholder->Initialize(all->front());
    }
    if (myWorksPlaceholder) myWorksPlaceholder->Owner().SetActive(isEmpty);
    myWorksFrame->SetActive(!isEmpty);
}

void VelloraGalleryMyWorks::ShowAchievements() {
    auto manager = AchievementsManager::InstanceIfExist();
    if (!manager) return;
    auto datas = manager->AchievementDatas();
    auto isNew = [](const auto& data) { return data->IsFirstStateComplete() && !data->WasShownInGallery(); };
    auto rest = std::stable_partition(datas.begin(), datas.end(), isNew);
    std::stable_sort(
        datas.begin(), rest, [](const auto& a, const auto& b) { return a->CompleteDate() > b->CompleteDate(); });
    if (rest != datas.begin())
        if (auto sounds = Modules::General::SoundManager::InstanceIfExist())
            sounds->PlaySound(AudioKeys::UI::ACHIEVEMENT);

    AnalyticsStats().Track("achievements_enter",
        {{"achievements_finished", manager->GetCompletedAchievementsCount()},
            {"achievements_not_finished", manager->GetStartedUncompletedAchievementsCount()}});

    achievementsScrollController->Initialize(datas);
    constexpr float seenAfter = 2;
    if (achievementsIndicator->Alpha() > 0)
        Tween::Fade(achievementsIndicator, 0, indicatorFadeTime).SetDelay(seenAfter);
}

void VelloraGalleryMyWorks::SwitchPanels(bool isImmediate) {
    bool isAchievements = GalleryManager::Instance()->IsOnAchievements;
    float side = isAchievements ? 1.0f : -1.0f;
    auto coming = isAchievements ? achievementsPanel : myWorksPanel,
         leaving = isAchievements ? myWorksPanel : achievementsPanel;
    auto tab = isAchievements ? achievementsButton : myWorksButton;
    auto chosenLabel = isAchievements ? progressLabel : myWorksLabel,
         otherLabel = isAchievements ? myWorksLabel : progressLabel;

    // The mark for new achievements would be lost on the chosen tab in its own colour.
    Engine::Color markColor = buttonObject->GetComponent<Engine::Image>()->GetColor();

    float from = RectOf(*buttonObject).AnchoredPosition().x, to = RectOf(*tab).AnchoredPosition().x;
    // A player who changes his mind meets the panel on its way out.
    float start = std::clamp(1 - std::abs(RectOf(*coming).AnchoredPosition().x) / Frame().Size().x, 0.0f, 1.0f);
    auto place = [=, this](float t) {
        float way = Engine::LerpUnclamped(start, 1, t), width = Frame().Size().x;
        RectOf(*coming).SetAnchoredPosition({side * width * (1 - way), RectOf(*coming).AnchoredPosition().y});
        RectOf(*leaving).SetAnchoredPosition({-side * width * way, RectOf(*leaving).AnchoredPosition().y});
        chosenLabel->SetColor(Engine::Lerp(otherColor, chosenColor, way));
        otherLabel->SetColor(Engine::Lerp(chosenColor, otherColor, way));
        float seen = achievementsIndicator->Alpha();
        achievementsIndicator->SetColor(Engine::Lerp(markColor, chosenColor, isAchievements ? way : 1 - way));
        achievementsIndicator->SetAlpha(seen);
        RectOf(*buttonObject)
            .SetAnchoredPosition({Engine::LerpUnclamped(from, to, t), RectOf(*buttonObject).AnchoredPosition().y});
    };
    Tween::KillTarget(this);
    if (isImmediate) {
        place(1);
        leaving->SetActive(false);
    } else {
        place(0);
        Tween::Progress(place, switchAnimationDuration)
            .SetEase(switchAnimationCurve)
            .SetTarget(this)
            .OnComplete([leaving] { leaving->SetActive(false); });
    }
}

}
