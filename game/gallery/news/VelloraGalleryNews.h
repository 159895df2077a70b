#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Text.h"
#include "game/board/PreviewPuzzle.h"
#include "game/gallery/news/News.h"
#include "game/gallery/pages/VelloraGalleryBase.h"

namespace Game {

// One news item with its picture and its button.
class GUINewsItem : public Engine::Component {
public:
    // Raised when the item's news has nothing to say any more.
    Engine::EventOf<GUINewsItem, GUINewsItem&> OnHideRequest;
    void Initialize(const News& value);

protected:
    void OnEnable() override { Listen(button->OnClick, &GUINewsItem::Button_OnClick); }

private:
    void Button_OnClick();

    Engine::Ref<Engine::TextGraphic> name, description;
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::RawImage> image;  // for news without a picture of their own
    Engine::Ref<Engine::SceneObject> art; // what lies around it
    Engine::Ref<PreviewPuzzle> picture;
    float pictureSize = 320;
    News news;
    DESCRIBE(GUINewsItem, Engine::Component, name, description, button, image, art, picture, pictureSize)
};

// The page of news: those that are still available, made anew each time the player comes to it.
class VelloraGalleryNews : public VelloraGalleryBase {
public:
    void PrepareToShow(const VelloraGalleryBase& left) override;
    void Hide() override;
    Ref<Engine::SceneObject> List() const override { return &newsScroll->Owner(); }
    // Makes the items anew, since some may have become available and others not be any more.
    void ReloadNews();

protected:
    const Entry& GetDefaultDescription() const override;
    DynamicScrollInfo CreateScrollFillInfo(const Entry&) override { return {}; }
    void InitializeScroll(const DynamicScrollInfo&) override {}

private:
    void HideNewsItem(GUINewsItem& item);
    void DestroyAllNews();

    Ref<NewsScriptable> allNews;
    Ref<Engine::ScrollRect> newsScroll;
    std::vector<Ref<GUINewsItem>> gUINewsItems;
    DESCRIBE(VelloraGalleryNews, VelloraGalleryBase, allNews, newsScroll)
};

}
