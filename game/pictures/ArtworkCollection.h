#pragma once

#include "engine/assets/Asset.h"
#include "engine/assets/Resources.h"
#include "game/pictures/Artwork.h"

namespace Game {

// What pictures have in common. A tag is known by its object.
class GalleryTag : public Engine::Asset {
public:
    int Id() const { return InstanceId(); }
    DESCRIBE(GalleryTag, Engine::Asset)
};

class GalleryTagContainer {
public:
    const std::vector<Engine::Ref<GalleryTag>>& Tags() const { return tags; }
    void SetTags(std::vector<Engine::Ref<GalleryTag>> value) { tags = std::move(value); }
    void AddTag(Engine::Ref<GalleryTag> tag) { tags.push_back(tag); }
    // Looked up once; tags that are added later don't take part in the tests below.
    const std::vector<int>& GetIds() const;
    // The first tag's own name, without the "Tag_" before it.
    std::string CollectionId() const;
    bool HasAnyTag(const std::vector<Engine::Ref<GalleryTag>>& wanted) const;
    bool HasAllTags(const std::vector<Engine::Ref<GalleryTag>>& wanted) const;

private:
    std::vector<Engine::Ref<GalleryTag>> tags;
    mutable std::vector<int> tagsIds;
    DESCRIBE(GalleryTagContainer, (), tags)
};

class ArtworkCollection : public Engine::Asset {
public:
    const GalleryTagContainer& Tags() const { return tags; }
    void AddTag(Engine::Ref<GalleryTag> tag) { tags.AddTag(tag); }
    // The pictures, in the order in which they are shown.
    const std::vector<std::shared_ptr<Artwork>>& Artworks() const { return artworks; }
    void SetArtworks(std::vector<std::shared_ptr<Artwork>> value) { artworks = std::move(value); }
    std::shared_ptr<Artwork> GetArtwork(const std::string& artworkName) const;

private:
    GalleryTagContainer tags;
    std::vector<std::shared_ptr<Artwork>> artworks;
    DESCRIBE(ArtworkCollection, Engine::Asset, tags, artworks)
};

// A picture with the tags of the collection through which it was found. Two of the same name are equal.
struct GalleryArtwork {
    std::shared_ptr<Artwork> artwork;
    GalleryTagContainer tags;

    template <class T> std::shared_ptr<T> GetValue() const { return artwork->GetValue<T>(); }
    bool operator==(const GalleryArtwork& other) const { return *artwork == *other.artwork; }
};

// Selects collections by their tags: those with all tags of one list or any tag of another, but none of a third. An
// absent list has no say, so without lists everything matches, but a matcher with "none of" alone matches nothing.
class GalleryMatcher : public Engine::Asset {
public:
    std::optional<std::vector<Engine::Ref<GalleryTag>>> allOf, noneOf, anyOf;
    bool Match(const GalleryTagContainer& container) const;
    DESCRIBE(GalleryMatcher, Engine::Asset, allOf, noneOf, anyOf)
};

ENUMERATION(CollectionType, None = 0, Category = 1, Daily = 2, AllCategories = 3, Tamsel = 4, MyWorks = 5, News = 6,
    Tutorial = 7, Popular = 8)

// A page of the gallery and the collections whose pictures it shows.
struct GalleryTagDescription {
    std::string localizedTagName;
    Engine::Ref<ArtworkCollection> artworkCollection;
    Engine::Ref<GalleryMatcher> galleryMatcher;
    CollectionType collectionType = CollectionType::None;
    Engine::Ref<Engine::TextAsset> descriptionAsset;
    DESCRIBE(GalleryTagDescription, (), localizedTagName, artworkCollection, galleryMatcher, collectionType,
        descriptionAsset)
};

class GallerySettings : public Engine::Asset {
public:
    const std::vector<GalleryTagDescription>& GalleryTagDescriptions() const { return galleryTagDescriptions; }
    // Borne by the collections that hold a month's pictures of the day.
    Engine::Ref<GalleryTag> DailyTag() const { return dailyTag; }

private:
    std::vector<GalleryTagDescription> galleryTagDescriptions;
    Engine::Ref<GalleryTag> dailyTag;
    DESCRIBE(GallerySettings, Engine::Asset, galleryTagDescriptions, dailyTag)
};

}

template <> struct std::hash<Game::Artwork> {
    std::size_t operator()(const Game::Artwork& artwork) const { return artwork.Hash(); }
};
template <> struct std::hash<Game::GalleryArtwork> {
    std::size_t operator()(const Game::GalleryArtwork& artwork) const { return artwork.artwork->Hash(); }
};
