#include "game/spare/NewsParts.h"

#include <algorithm>

#include "engine/device/Application.h"
#include "framework/foundation/HalvexFoundation.h"

namespace Game {

DESCRIBED(ButtonActionURL)
DESCRIBED(ButtonActionApplicationSettings)

void ButtonActionURL::OnButtonAction() { Engine::Application::OpenAddress(AndroidURL); }

void ButtonActionApplicationSettings::OnButtonAction() { ::Halvex::HalvexFoundation::ShowApplicationSettings(); }

const News* GetNewsById(const NewsScriptable& all, NewsId id) {
    const auto& news = all.GetAllNews();
    auto found = std::find_if(news.begin(), news.end(), [&](const News& each) { return each.id == id; });
    return found == news.end() ? nullptr : &*found;
}

}
