#include "game/gallery/announcer/AnnouncerScroll.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/core/Type.h"
#include "engine/device/Application.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "framework/general/storage/CustomPreferences.h"
#include "game/gallery/screen/VelloraGalleryScreen.h"
#include "game/pictures/GalleryManager.h"
#include "game/player/statistics/GameStatistics.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/GuiPopupManager.h"

namespace Game {

using Engine::Bind, Engine::DateTime;
namespace Preferences = Modules::General::CustomPreferences;

DESCRIBED(AnnouncerScroll)

static constexpr const char* KnownKey = "SetPuzzlesBefore"; // the last ones, the newest first
static constexpr int LargestForNewPlayers = 200;            // pieces

void AnnouncerScroll::OnAwake() {
    scroll->OnCurrentElementChanged += Bind(this, &AnnouncerScroll::ShowDot);
    scroll->OnElementsPositionsChanged += Bind(this, &AnnouncerScroll::MoveBackImages);
    scrollDots->OnPressed += Bind(scroll.Get(), &CircularScrollHorizontal::Show);
    for (const AnnouncerInfo& info : announcersInfo->AvailableAnnouncers())
        if (info.type != AnnouncerItemType::CrossPromoIngame) AddCard(info);
    ShowCards();
    OnRectChanged();
}

void AnnouncerScroll::OnEnable() {
    Listen(VelloraGalleryScreen::OnGallerySwitched, &AnnouncerScroll::RestartAutoSwitch);
    awaitsPromotion = true;
}

void AnnouncerScroll::AddCard(const AnnouncerInfo& info) {
    auto type = info.type == AnnouncerItemType::CrossPromoIngame ? CommonPrefabType::CrossPromoAnnouncerItem
                                                                 : CommonPrefabType::AnnouncerItem;
    auto card =
        ObjectCreator::CreateObject<AnnouncerItem>(ContentStorage::Instance()->PrefabByType(type), &scroll->Owner());
    if (!card) return;
    if (auto promotion = card.As<CrossPromoAnnouncerItem>()) {
        if (!promotion->Window()->IsVisible()) return Engine::Destroy(&card->Owner());
        promotion->Window()->OnVisibilityChanged += Bind(this, &AnnouncerScroll::RemoveHiddenPromotion);
    }
    card->Initialize(info, GetArtwork(info.type));
    announcers.push_back(card);
}

void AnnouncerScroll::ShowCards(std::optional<int> middle) {
    std::vector<CircularScrollHorizontal::Card> cards;
    for (const auto& announcer : announcers) cards.push_back(announcer->ScrollCard());
    scrollDots->Initialize(static_cast<int>(cards.size()));
    scrollDots->Owner().SetSiblingIndex(static_cast<int>(scroll->Owner().Children().size()) - 1); // above the cards
    scroll->Initialize(std::move(cards), middle);
}

// The card of another game comes last, as soon as its film is there, and begins to play when it is the one that is
// seen.
void AnnouncerScroll::ShowPromotion() {
    int current = scroll->CurrentElement();
    if (auto shown = current < 0 ? Ref<CrossPromoAnnouncerItem>() : announcers[current].As<CrossPromoAnnouncerItem>())
        if (shown->Window()->IsReady()) shown->Window()->Play();
    if (!awaitsPromotion || scroll->IsMoving() ||
        !CrossPromo::CrossPromoService::Instance().IsAdAvailable(CrossPromo::AdType::InGameVideo))
        return;
    awaitsPromotion = false;
    std::size_t count = announcers.size();
    for (const AnnouncerInfo& info : announcersInfo->AvailableAnnouncers())
        if (info.type == AnnouncerItemType::CrossPromoIngame) AddCard(info);
    if (announcers.size() > count) ShowCards(std::max(current, 0));
}

// It will be the picture of the day within so many days.
static bool HasItsDay(const std::string& picture, double within) {
    DateTime today = DateTime::Today();
    bool isSoon = false;
    GalleryManager::Instance()->ForEachDay([&](const Artwork& artwork, const CalendarData& day) {
        isSoon |=
            artwork.Name() == picture && day.CompareDates(today) >= 0 && day.CompareDates(today.AddDays(within)) < 0;
    });
    return isSoon;
}

std::optional<GalleryArtwork> AnnouncerScroll::GetArtwork(AnnouncerItemType type) const {
    auto gallery = GalleryManager::Instance();
    if (type == AnnouncerItemType::Daily) return gallery->CurrentDayArtwork();
    if (type != AnnouncerItemType::EditorChoice && type != AnnouncerItemType::ArtOfTheWeek) return {};
    auto pictures = gallery->KnownPictures();
    if (pictures.empty()) return {};

    std::string nameKey = "SetPuzzle" + Engine::NameOf(type), timeKey = "SetPuzzleTime" + Engine::NameOf(type);
    std::optional<GalleryArtwork> chosen;
    double hours = type == AnnouncerItemType::EditorChoice ? editorsChoiceTime : artOfTheWeekTime;
    if (Engine::Preferences::Has(nameKey) && Preferences::GetDateTime(timeKey).Age().TotalHours() <= hours) {
        std::string name = Preferences::GetString(nameKey);
        auto found = std::find_if(pictures.begin(), pictures.end(),
            [&](const GalleryArtwork& picture) { return picture.artwork->Name() == name; });
        if (found != pictures.end()) chosen = *found;
    } else {
        // None that will stand on today's card meanwhile. Rather one that hasn't stood here for a week, that the player
        // hasn't finished or begun yet, that doesn't wait for its day, one of the gallery, and for somebody new one
        // that he can finish. Version 1.0 kept only what stands here now.
        std::string shown =
            Preferences::GetString("SetPuzzleEditorChoice") + " " + Preferences::GetString("SetPuzzleArtOfTheWeek");
        auto known = Engine::Text::Split(Preferences::GetString(KnownKey, shown), ' ');
        std::map<std::array<bool, 7>, GalleryManager::Pictures> choices; // the best ones first
        for (const GalleryArtwork& picture : pictures) {
            const std::string& name = picture.artwork->Name();
            auto state = picture.GetValue<SerializedStateData>();
            auto facts = picture.GetValue<StateData>();
            bool isTooLarge =
                GameStats().SessionsAfterFirstTutorial == 0 && facts && facts->polygonsCount > LargestForNewPlayers;
            bool isKnown = std::find(known.begin(), known.end(), name) != known.end();
            choices[{HasItsDay(name, hours / 24), isKnown, state && state->WasEverFinished(), state && state->isEdited,
                        HasItsDay(name, 28), picture.GetValue<CalendarData>() != nullptr, isTooLarge}]
                .push_back(picture);
        }
        const auto& choice = choices.begin()->second;
        chosen = choice[Engine::Random::Range(0, static_cast<int>(choice.size()))];
        Preferences::SetString(nameKey, chosen->artwork->Name());
        constexpr std::size_t picturesOfAWeek = 8; // its own, and one for each day
        known.insert(known.begin(), chosen->artwork->Name());
        known.resize(picturesOfAWeek);
        Preferences::SetString(KnownKey, Engine::Text::Join(known, " "));
        Preferences::SetDateTime(timeKey, DateTime::Today()); // it changes at night, not in the middle of an evening
    }
    if (chosen && type == AnnouncerItemType::EditorChoice)
        Preferences::SetString("current_editors_artwork_name", chosen->artwork->Name());
    return chosen;
}

void AnnouncerScroll::RemoveAnnouncerByType(AnnouncerItemType type) {
    auto found = std::find_if(announcers.begin(), announcers.end(),
        [&](const auto& announcer) { return announcer->AnnouncerType() == type; });
    if (found == announcers.end()) return;
    Engine::Destroy(&(*found)->Owner());
    announcers.erase(found);
    ShowCards();
}

void AnnouncerScroll::RemoveHiddenPromotion(CrossPromo::InGameVideoViewController&, bool isVisible) {
    if (!isVisible) RemoveAnnouncerByType(AnnouncerItemType::CrossPromoIngame);
}

// Each is as wide as the whole, so that they cover it however they are scrolled.
void AnnouncerScroll::OnRectChanged() {
    float width = Engine::RectOf(*this).Size().x;
    int count = static_cast<int>(backImagesRects.size());
    for (int i = 0; i < count; i++) {
        Engine::RectTransform& image = *backImagesRects[i];
        image.SetSizeDelta({width, image.SizeDelta().y});
        image.SetAnchoredPosition({width * static_cast<float>(i - count / 2), 0});
    }
}

void AnnouncerScroll::LateUpdate() {
    ShowPromotion();
    // They neither move behind a popup nor away from whoever aims at them.
    Engine::Vector2 mouse = Engine::Camera::Main()->ScreenToWorld({Engine::Input::MousePosition(), 0});
    if (GuiPopupManager::Instance()->IsAnyPopupShowing() || Engine::RectOf(*this).Contains(mouse)) RestartAutoSwitch();
    // The mask cuts what belongs to the interface, but not the pictures, which would be seen while the page slides.
    constexpr float halfPicture = 190;
    float reach = Engine::Application::ScreenSize().x / 2 + halfPicture;
    for (const auto& announcer : announcers)
        for (const auto& picture : announcer->Owner().GetComponentsBelow<Engine::MeshRenderer>(true))
            picture->SetEnabled(std::abs(picture->GetTransform().Position().x - GetTransform().Position().x) < reach);
}

void AnnouncerScroll::MoveBackImages(float way) {
    float span = Engine::RectOf(*this).Size().x * static_cast<float>(backImagesRects.size());
    for (const auto& image : backImagesRects) {
        float x = image->AnchoredPosition().x + way * movementDecreaseCoeff;
        if (x > span / 2)
            x -= span;
        else if (x < -span / 2)
            x += span;
        image->SetAnchoredPosition({x, image->AnchoredPosition().y});
    }
}

}
