#pragma once

#include "engine/ui/Button.h"
#include "game/spare/GalleryElement.h"
#include "game/spare/PictureExtras.h"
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

// Makes a cell for every picture that its matcher accepts, in the frame after it has woken and whenever the matcher
// changes. Without a matcher it accepts all.
class GalleryFillerBase : public Engine::Component {
public:
    Engine::Ref<GalleryMatcher> Matcher() const { return matcher; }
    void SetMatcher(Engine::Ref<GalleryMatcher> value);
    void Fill(const std::vector<GalleryArtwork>& artworks);

protected:
    void OnStart() override { FillFromGallery(); }
    virtual void ClearPrefabs() = 0;
    virtual void SpawnPrefabForElement(const GalleryArtwork& artwork) = 0;

private:
    void FillFromGallery();
    Engine::Ref<GalleryMatcher> matcher;
    DESCRIBE(GalleryFillerBase, Engine::Component, matcher)
};

// Puts its cells below itself.
class GalleryFillerEngineUI : public GalleryFillerBase {
protected:
    void ClearPrefabs() override;
    void SpawnPrefabForElement(const GalleryArtwork& artwork) override;

private:
    Engine::Ref<Engine::SceneObject> elementPrefab; // a gallery element
    std::vector<Engine::Ref<GalleryElement>> spawnedElements;
    DESCRIBE(GalleryFillerEngineUI, GalleryFillerBase, elementPrefab)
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

// Stands above another game's pictures and leads to its page in the store.
class TamselGalleryHeader : public GalleryElement {
protected:
    void UpdateElement(const GalleryArtwork&) override {}
    void OnEnable() override;

private:
    void OpenStore();
    std::string storeAddress;
    Engine::Ref<Engine::Button> button;
    DESCRIBE(TamselGalleryHeader, GalleryElement, storeAddress, button)
};

// Stands below another game's pictures.
class TamselGalleryFooter : public GalleryElement {
protected:
    void UpdateElement(const GalleryArtwork&) override {}

private:
    DESCRIBE(TamselGalleryFooter, GalleryElement)
};

}
