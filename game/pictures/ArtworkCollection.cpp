/*
 * Tests collections' tags against a matcher's lists and finds pictures in a collection by name.
 * Match builds on HasAnyTag and HasAllTags, which compare tag ids from the list that GetIds keeps.
 */
#include "game/pictures/ArtworkCollection.h"

#include <algorithm>

namespace Game {

using Engine::Ref;

DESCRIBED(GalleryTag)
DESCRIBED(GalleryTagContainer)
DESCRIBED(ArtworkCollection)
DESCRIBED(GalleryMatcher)
DESCRIBED(GalleryTagDescription)
DESCRIBED(GallerySettings)

const std::vector<int>& GalleryTagContainer::GetIds() const {
    // An empty list means not looked up yet, so a container without tags looks again at each call.
    // Null tags are left out.
    if (tagsIds.empty())
        for (const auto& tag : tags)
            if (tag) tagsIds.push_back(tag->Id());
    return tagsIds;
}

std::string GalleryTagContainer::CollectionId() const {
    std::string name = tags.empty() || !tags.front() ? std::string() : tags.front()->Name();
    // Cuts four characters whatever they are; the limit keeps substr from throwing on a shorter
    // name, which gives an empty id.
    return name.substr(std::min<std::size_t>(name.size(), 4));
}

static bool Contains(const std::vector<int>& ids, const Ref<GalleryTag>& tag) {
    return tag && std::find(ids.begin(), ids.end(), tag->Id()) != ids.end();
}

bool GalleryTagContainer::HasAnyTag(const std::vector<Ref<GalleryTag>>& wanted) const {
    return std::any_of(wanted.begin(), wanted.end(), [&](const auto& tag) { return Contains(GetIds(), tag); });
}

bool GalleryTagContainer::HasAllTags(const std::vector<Ref<GalleryTag>>& wanted) const {
    // An empty list of wanted tags is always fulfilled here but never in HasAnyTag. A null tag
    // among them makes this false.
    return std::all_of(wanted.begin(), wanted.end(), [&](const auto& tag) { return Contains(GetIds(), tag); });
}

std::shared_ptr<Artwork> ArtworkCollection::GetArtwork(const std::string& artworkName) const {
    auto found = std::find_if(
        artworks.begin(), artworks.end(), [&](const auto& artwork) { return artwork->Name() == artworkName; });
    return found == artworks.end() ? nullptr : *found;
}

bool GalleryMatcher::Match(const GalleryTagContainer& container) const {
    // The ban goes first and overrides both other lists. With tags A and B, allOf {A, C} fails,
    // yet anyOf {B} still matches.
    if (noneOf && container.HasAnyTag(*noneOf)) return false;
    if (allOf && container.HasAllTags(*allOf)) return true;
    if (!allOf && !noneOf && !anyOf) return true;
    return anyOf && container.HasAnyTag(*anyOf);
}

}
