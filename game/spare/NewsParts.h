#pragma once

#include "game/gallery/news/News.h"

// What other games' news can do besides.
namespace Game {

class ButtonActionURL : public ButtonActionBase {
public:
    void OnButtonAction() override;

private:
    std::string AndroidURL, IosURL; // the second is for the other phones' build
    DESCRIBE(ButtonActionURL, (ButtonActionBase), AndroidURL, IosURL)
};

class ButtonActionApplicationSettings : public ButtonActionBase {
public:
    void OnButtonAction() override;
    DESCRIBE(ButtonActionApplicationSettings, (ButtonActionBase))
};

// What is remembered of a news item while the program runs.
struct NewsData {
    NewsId id{};
};
inline NewsData CachedData(const News& news) { return {news.id}; }

const News* GetNewsById(const NewsScriptable& all, NewsId id);

}
