#pragma once

#include "engine/ui/Button.h"
#include "game/pictures/ArtworkCollection.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// The pictures of some collections, for the fillers below it.
class GalleryBase : public Engine::Component {
public:
    const std::vector<GalleryArtwork>& Elements() const { return elements; }

protected:
    void OnAwake() override;

private:
    bool autoInitialize = true; // otherwise the gallery stays empty
    std::vector<Engine::Ref<ArtworkCollection>> collections;
    std::vector<GalleryArtwork> elements;
    DESCRIBE(GalleryBase, Engine::Component, autoInitialize, collections)
};

// Shows one picture of a gallery made of components.
class IGalleryElement {
public:
    virtual ~IGalleryElement() = default;
    virtual void UpdateElement(const GalleryArtwork& artwork) = 0;
};

// Makes a cell for every picture that its matcher accepts, in the frame after it has woken and whenever the matcher
// changes.
class GalleryFillerEngineUI : public Engine::Component {
public:
    void SetMatcher(Engine::Ref<GalleryMatcher> value);
    void Fill(const std::vector<GalleryArtwork>& artworks);

protected:
    void OnStart() override { FillFromGallery(); }

private:
    void FillFromGallery();
    Engine::Ref<GalleryMatcher> matcher;
    Engine::Ref<Engine::SceneObject> elementPrefab;
    std::vector<Engine::Ref<Engine::SceneObject>> spawnedElements;
    DESCRIBE(GalleryFillerEngineUI, Engine::Component, matcher, elementPrefab)
};

// What is known of another game's collection: whether it is shown, and what must be done to open it.
struct TamselData {
    bool isUnlocked = false, isShown = false;
    std::vector<std::shared_ptr<ArtworkUnlockCondition>> conditions;
};

// What one place of the gallery holds, and which template makes it.
struct GalleryElementInfo {
    int elementType = 0;
    CommonPrefabType prefabType = CommonPrefabType::None;
};

// Above another game's pictures: leads to its page in the store.
class TamselGalleryHeader : public Engine::Component, public IGalleryElement {
public:
    void UpdateElement(const GalleryArtwork&) override {}

protected:
    void OnEnable() override;

private:
    void OpenStore();
    std::string storeAddress;
    Engine::Ref<Engine::Button> button;
    DESCRIBE(TamselGalleryHeader, Engine::Component, storeAddress, button)
};

// Below another game's pictures.
class TamselGalleryFooter : public Engine::Component, public IGalleryElement {
public:
    void UpdateElement(const GalleryArtwork&) override {}

private:
    DESCRIBE(TamselGalleryFooter, Engine::Component)
};

}
