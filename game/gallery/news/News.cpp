#include "game/gallery/news/News.h"

#include <algorithm>

#include "engine/device/Application.h"
#include "framework/foundation/HalvexFoundation.h"
#include "framework/general/storage/CustomPreferences.h"
#include "game/player/RateUs.h"

namespace Game {

DESCRIBED(ButtonActionBase)
DESCRIBED(ButtonActionURL)
DESCRIBED(ButtonActionRateUs)
DESCRIBED(ButtonActionApplicationSettings)
DESCRIBED(ButtonsActionGallery)
DESCRIBED(ButtonActionEditorArtwork)
DESCRIBED(News)
DESCRIBED(NewsScriptable)

void ButtonActionURL::OnButtonAction() { Engine::Application::OpenAddress(AndroidURL); }

void ButtonActionRateUs::OnButtonAction() { RateUs::Rate(); }

void ButtonActionApplicationSettings::OnButtonAction() { ::Halvex::HalvexFoundation::ShowApplicationSettings(); }

std::optional<GalleryArtwork> ButtonsActionGallery::Picture() const {
    return galleryType == GalleryType::Daily ? GalleryManager::Instance()->CurrentDayArtwork() : std::nullopt;
}

std::optional<GalleryArtwork> ButtonActionEditorArtwork::Picture() const {
    std::string name = Modules::General::CustomPreferences::GetString("current_editors_artwork_name");
    if (const auto* pictures = GalleryManager::Instance()->GetArtworksByType(CollectionType::AllCategories))
        for (const GalleryArtwork& picture : *pictures)
            if (picture.artwork->Name() == name) return picture;
    return {};
}

const News* NewsScriptable::GetNewsById(NewsId id) const {
    auto found = std::find_if(news.begin(), news.end(), [&](const News& each) { return each.id == id; });
    return found == news.end() ? nullptr : &*found;
}

}
