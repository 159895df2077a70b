#pragma once

#include "game/pictures/ArtworkCollection.h"

namespace Game {

// A kind of pictures that the player may switch off. Everything is on at first.
class FilterDescription : public Engine::Asset {
public:
    const std::string& Id() const { return id; }
    bool IsActive() const;
    void SetActive(bool value);
    // Takes pictures of this kind out of the list while the kind is switched off.
    void Filter(std::vector<GalleryArtwork>& artworks) const;

protected:
    virtual bool Matches(const GalleryArtwork&) const { return false; }

private:
    std::string id; // also the switch's key in the preferences
    DESCRIBE(FilterDescription, Engine::Asset, id)
};

// Pictures with more pieces than the one number and fewer than the other.
class PiecesCountFilterDescription : public FilterDescription {
protected:
    bool Matches(const GalleryArtwork& artwork) const override;

private:
    int minPiecesCount = 0, maxPiecesCount = 0;
    DESCRIBE(PiecesCountFilterDescription, FilterDescription, minPiecesCount, maxPiecesCount)
};

class CompleteFilterDescription : public FilterDescription {
protected:
    bool Matches(const GalleryArtwork& artwork) const override;
    DESCRIBE(CompleteFilterDescription, FilterDescription)
};

class ContentFilter : public Engine::Asset {
public:
    void Filter(std::vector<GalleryArtwork>& artworks) const;
    // A filter that doesn't exist is on and can't be switched off.
    bool IsFilterActive(const std::string& id) const;
    void SetFilterActive(const std::string& id, bool value);

private:
    Engine::Ref<FilterDescription> Find(const std::string& id) const;
    std::vector<Engine::Ref<FilterDescription>> filterDescriptions;
    DESCRIBE(ContentFilter, Engine::Asset, filterDescriptions)
};

}
