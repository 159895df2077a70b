#pragma once

#include "engine/assets/Asset.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/board/PreviewPuzzle.h"
#include "game/gallery/announcer/CircularScrollHorizontal.h"
#include "game/gallery/news/AvailabilityChecker.h"
#include "game/play/GameplayData.h"
#include "services/ads/crosspromo/InGameVideoViewController.h"

namespace Game {

ENUMERATION(AnnouncerItemType, None = 0, EditorChoice = 1, Daily = 2, ArtOfTheWeek = 3, CrossPromoIngame = 5)

// One card of the announcers. The word "LINE" in its texts ends a line.
struct AnnouncerInfo {
    AnnouncerItemType type{};
    bool hasTwoHeaders = false;
    std::string firstHeaderText, secondHeaderText, descriptionText;
    std::string finishedText; // in place of the description once the picture is finished, unless it's empty
    std::shared_ptr<AvailabilityCheckerBase> availabilityChecker; // without one it is always there
    DESCRIBE(AnnouncerInfo, (), type, hasTwoHeaders, firstHeaderText, secondHeaderText, descriptionText, finishedText,
        availabilityChecker)
};

class AnnouncersScriptable : public Engine::Asset {
public:
    const std::vector<AnnouncerInfo>& Announcers() const { return announcers; }
    std::vector<AnnouncerInfo> AvailableAnnouncers() const {
        std::vector<AnnouncerInfo> available;
        for (const AnnouncerInfo& info : announcers)
            if (!info.availabilityChecker || info.availabilityChecker->IsAvailable()) available.push_back(info);
        return available;
    }

private:
    std::vector<AnnouncerInfo> announcers; // in the order of the cards
    DESCRIBE(AnnouncersScriptable, Engine::Asset, announcers)
};

// A card of the announcers: a heading, a few words and something to press.
class AnnouncerItem : public Engine::Component {
public:
    AnnouncerItemType AnnouncerType() const { return type; }
    CircularScrollHorizontal::Card ScrollCard() const {
        return {&Engine::RectOf(*this), scalingRootLeft, scalingRootRight};
    }
    // The picture may be missing.
    virtual void Initialize(const AnnouncerInfo& info, const std::optional<GalleryArtwork>& artwork);

protected:
    void OnEnable() override;
    virtual void Button_OnCLick();

private:
    void SetHeader(const AnnouncerInfo& info);

    Ref<Engine::Transform> scalingRootLeft, scalingRootRight;
    Ref<Engine::TextGraphic> fullHeader, firstPartHeader, secondPartHeader, descriptionText;
    Ref<Engine::Button> button;
    AnnouncerItemType type{};
    DESCRIBE(AnnouncerItem, Engine::Component, scalingRootLeft, scalingRootRight, fullHeader, firstPartHeader,
        secondPartHeader, descriptionText, button, type)
};

// The card of a picture, which is played when the card is pressed.
class PuzzleAnnouncerItem : public AnnouncerItem {
public:
    // Raised when a card with a finished picture is pressed, which is looked at before it is played again.
    static inline Engine::EventOf<PuzzleAnnouncerItem, std::shared_ptr<GameplayData>> OnShouldShowArtworkPreview;
    void Initialize(const AnnouncerInfo& info, const std::optional<GalleryArtwork>& artwork) override;

    // What a card plays. The preview is fitted into a square of that size.
    static std::shared_ptr<GameplayData> ShowPicture(
        PreviewPuzzle& preview, const GalleryArtwork& artwork, float fitSize);

protected:
    void Button_OnCLick() override;

private:
    Ref<PreviewPuzzle> previewPuzzle;
    Ref<Engine::SceneObject> puzzleRect;
    std::shared_ptr<GameplayData> data;
    DESCRIBE(PuzzleAnnouncerItem, AnnouncerItem, previewPuzzle, puzzleRect)
};

// The card of another game, with a film of it.
class CrossPromoAnnouncerItem : public AnnouncerItem {
public:
    Ref<CrossPromo::InGameVideoViewController> Window() const { return inGameVideoViewController; }

protected:
    void OnEnable() override;

private:
    void CountClick(CrossPromo::InGameVideoViewController&) { Button_OnCLick(); }
    Ref<CrossPromo::InGameVideoViewController> inGameVideoViewController;
    DESCRIBE(CrossPromoAnnouncerItem, AnnouncerItem, inGameVideoViewController)
};

// Stands in for the player's own works while there are none: a first picture to begin with.
class MyWorksAnnouncer : public Engine::Component {
public:
    void Initialize(const GalleryArtwork& artwork);

protected:
    void OnEnable() override;

private:
    void Open();
    Ref<PreviewPuzzle> previewPuzzle;
    Ref<Engine::Button> openButton, pictureButton;
    float pictureSize = 400;
    std::shared_ptr<GameplayData> data;
    DESCRIBE(MyWorksAnnouncer, Engine::Component, previewPuzzle, openButton, pictureButton, pictureSize)
};

}
