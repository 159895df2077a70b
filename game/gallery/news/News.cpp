#include "game/gallery/news/News.h"

#include "framework/general/storage/CustomPreferences.h"
#include "game/player/RateUs.h"

namespace Game {

DESCRIBED(ButtonActionBase)
DESCRIBED(ButtonActionRateUs)
DESCRIBED(ButtonsActionGallery)
DESCRIBED(ButtonActionEditorArtwork)
DESCRIBED(News)
DESCRIBED(NewsScriptable)

void ButtonActionRateUs::OnButtonAction() { RateUs::Rate(); }

std::optional<GalleryArtwork> ButtonsActionGallery::Picture() const {
    return galleryType == GalleryType::Daily ? GalleryManager::Instance()->CurrentDayArtwork() : std::nullopt;
}

std::optional<GalleryArtwork> ButtonActionEditorArtwork::Picture() const {
    std::string name = Modules::General::CustomPreferences::GetString("current_editors_artwork_name");
    for (const GalleryArtwork& picture : GalleryManager::Instance()->KnownPictures())
        if (picture.artwork->Name() == name) return picture;
    return {};
}

}
