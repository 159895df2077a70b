#include "game/gallery/news/VelloraGalleryNews.h"

#include "engine/scene/Scene.h"
#include "engine/ui/RectTransform.h"
#include "game/gallery/announcer/AnnouncerItem.h"
#include "game/player/statistics/AnalyticsStatistics.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

DESCRIBED(GUINewsItem)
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

void GUINewsItem::Initialize(const News& value) {
    news = value;
    name->SetText(value.name);
    description->SetText(Engine::Text::Replace(value.description, "LINE", "\n"));
    auto shown = value.buttonAction ? value.buttonAction->Picture() : std::nullopt;
    picture->Clear();
    if (shown) PuzzleAnnouncerItem::ShowPicture(*picture, *shown, pictureSize);
    art->SetActive(!shown);
    image->Owner().SetActive(static_cast<bool>(value.sprite));
    image->SetTexture(value.sprite);
    if (value.sprite) Engine::RectOf(*image).SetSizeDelta({value.sprite->Width(), value.sprite->Height()});
}

void GUINewsItem::Button_OnClick() {
    AnalyticsStats().Track("news_click", {{"news_name", news.name}});
    if (auto action = news.buttonAction) action->OnButtonAction();
    if (!news.IsAvailable()) OnHideRequest(*this);
}

}
