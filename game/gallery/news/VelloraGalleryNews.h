#pragma once

#include "engine/ui/ScrollRect.h"
#include "game/gallery/news/GUINewsItem.h"
#include "game/gallery/pages/VelloraGalleryBase.h"

namespace Game {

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
