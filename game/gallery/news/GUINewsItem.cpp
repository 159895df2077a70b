#include "game/gallery/news/GUINewsItem.h"

#include "engine/ui/RectTransform.h"
#include "game/gallery/announcer/AnnouncerItem.h"
#include "game/player/statistics/AnalyticsStatistics.h"

namespace Game {

DESCRIBED(GUINewsItem)

void GUINewsItem::OnEnable() { Listen(button->OnClick, &GUINewsItem::Button_OnClick); }

void GUINewsItem::Initialize(const News& value) {
    news = &value;
    name->SetText(value.name);
    description->SetText(Engine::Text::Replace(value.description, "LINE", "\n"));
    auto shown = value.buttonAction ? value.buttonAction->Picture() : std::nullopt;
    if (shown) PuzzleAnnouncerItem::ShowPicture(*picture, *shown, pictureSize);
    art->SetActive(!shown);
    image->Owner().SetActive(static_cast<bool>(value.sprite));
    image->SetTexture(value.sprite);
    if (value.sprite) Engine::RectOf(*image).SetSizeDelta({value.sprite->Width(), value.sprite->Height()});
}

void GUINewsItem::Button_OnClick() {
    AnalyticsStats().Track("news_click", {{"news_name", news->name}});
    if (news->buttonAction) news->buttonAction->OnButtonAction();
    if (!news->IsAvailable()) OnHideRequest(*this);
}

}
