#include "game/spare/ContentFilter.h"

#include "framework/general/storage/CustomPreferences.h"

namespace Game {

namespace Preferences = Modules::General::CustomPreferences;

DESCRIBED(FilterDescription)
DESCRIBED(PiecesCountFilterDescription)
DESCRIBED(CompleteFilterDescription)
DESCRIBED(ContentFilter)

bool FilterDescription::IsActive() const { return Preferences::GetBool(id, true); }
void FilterDescription::SetActive(bool value) { Preferences::SetBool(id, value); }

void FilterDescription::Filter(std::vector<GalleryArtwork>& artworks) const {
    if (!IsActive()) std::erase_if(artworks, [this](const GalleryArtwork& artwork) { return Matches(artwork); });
}

bool PiecesCountFilterDescription::Matches(const GalleryArtwork& artwork) const {
    auto state = artwork.GetValue<StateData>();
    return state && state->polygonsCount > minPiecesCount && state->polygonsCount < maxPiecesCount;
}

bool CompleteFilterDescription::Matches(const GalleryArtwork& artwork) const {
    auto state = artwork.GetValue<SerializedStateData>();
    return state && state->isCompleted;
}

void ContentFilter::Filter(std::vector<GalleryArtwork>& artworks) const {
    for (const auto& description : filterDescriptions) description->Filter(artworks);
}

Engine::Ref<FilterDescription> ContentFilter::Find(const std::string& id) const {
    for (const auto& description : filterDescriptions)
        if (description->Id() == id) return description;
    return {};
}

bool ContentFilter::IsFilterActive(const std::string& id) const {
    auto description = Find(id);
    return !description || description->IsActive();
}

void ContentFilter::SetFilterActive(const std::string& id, bool value) {
    if (auto description = Find(id)) description->SetActive(value);
}

}
