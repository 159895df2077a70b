#include "game/gallery/news/VelloraGalleryNews.h"

#include "engine/scene/Scene.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

DESCRIBED(VelloraGalleryNews)

void VelloraGalleryNews::PrepareToShow(const VelloraGalleryBase&) { ReloadNews(); }

void VelloraGalleryNews::Hide() {
    DestroyAllNews();
    isActive = false;
    Frame().Owner().SetActive(false);
}

const GalleryTagDescription& VelloraGalleryNews::GetDefaultDescription() const {
    static const Entry none;
    return none;
}

void VelloraGalleryNews::ReloadNews() {
    DestroyAllNews();
    for (const News& news : allNews->GetAllNews()) {
        if (!news.IsAvailable()) continue;
        auto item = ObjectCreator::CreateObject<GUINewsItem>(
            ContentStorage::Instance()->PrefabByType(CommonPrefabType::NewsItem), &newsScroll->Content()->Owner());
        item->Initialize(news);
        item->OnHideRequest += Engine::Bind(this, &VelloraGalleryNews::HideNewsItem);
        gUINewsItems.push_back(item);
    }
}

void VelloraGalleryNews::HideNewsItem(GUINewsItem& item) {
    std::erase_if(gUINewsItems, [&](const auto& each) { return each.Get() == &item; });
    Engine::Destroy(&item.Owner());
}

void VelloraGalleryNews::DestroyAllNews() {
    for (const auto& item : std::exchange(gUINewsItems, {}))
        if (item) Engine::Destroy(&item->Owner());
}

}
