#pragma once

#include "engine/core/Event.h"
#include "engine/graphics/Texture.h"
#include "game/gallery/news/AvailabilityChecker.h"
#include "game/pictures/GalleryManager.h"

namespace Game {

// What the button of a news item does.
class ButtonActionBase {
public:
    virtual ~ButtonActionBase() = default;
    virtual void OnButtonAction() {}
    // The picture to which the button leads, if it leads to one.
    virtual std::optional<GalleryArtwork> Picture() const { return {}; }
    DESCRIBE(ButtonActionBase, ())
};

// Opens the game's page in the store, after which it counts as rated.
class ButtonActionRateUs : public ButtonActionBase {
public:
    void OnButtonAction() override;
    DESCRIBE(ButtonActionRateUs, (ButtonActionBase))
};

class ButtonsActionGallery : public ButtonActionBase {
public:
    static inline Engine::EventOf<ButtonsActionGallery, GalleryType> OnNewsButtonOpenGallery;
    void OnButtonAction() override { OnNewsButtonOpenGallery(galleryType); }
    std::optional<GalleryArtwork> Picture() const override;

private:
    GalleryType galleryType{};
    DESCRIBE(ButtonsActionGallery, (ButtonActionBase), galleryType)
};

class ButtonActionEditorArtwork : public ButtonActionBase {
public:
    static inline Engine::EventOf<ButtonActionEditorArtwork> OnNewsButtonEditorArtwork;
    void OnButtonAction() override { OnNewsButtonEditorArtwork(); }
    std::optional<GalleryArtwork> Picture() const override;
    DESCRIBE(ButtonActionEditorArtwork, (ButtonActionBase))
};

ENUMERATION(NewsId, FollowUsFB, RateUS, NeverMiss)

// The word "LINE" in the description ends a line.
struct News {
    NewsId id{};
    std::string name, description;
    Engine::Ref<Engine::Texture> sprite;
    std::shared_ptr<ButtonActionBase> buttonAction;
    std::shared_ptr<AvailabilityCheckerBase> availabilityChecker; // without one it stays
    bool IsAvailable() const { return !availabilityChecker || availabilityChecker->IsAvailable(); }
    DESCRIBE(News, (), id, name, description, sprite, buttonAction, availabilityChecker)
};

class NewsScriptable : public Engine::Asset {
public:
    const std::vector<News>& GetAllNews() const { return news; }

private:
    std::vector<News> news; // in the order of the list
    DESCRIBE(NewsScriptable, Engine::Asset, news)
};

}
