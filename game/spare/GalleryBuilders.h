#pragma once

#include "engine/ui/Button.h"
#include "framework/general/pool/ObjectPool.h"
#include "game/gallery/cells/PreviewButtonNew.h"
#include "game/gallery/scroll/DynamicScroll.h"
#include "game/pictures/GalleryManager.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// Pages of the gallery whose pictures stand wherever their descriptions say.
enum class ElementType { None, Element, Header, TessamirPromo, TessamirFooter };
enum class AppearType { None, Right, Left };

// One thing on a page.
struct BaseDynamicScrollElementDescription {
    virtual ~BaseDynamicScrollElementDescription() = default;
    Engine::Vector2 TargetPosition{0};
    GalleryArtwork CurrentArtwork;
    bool IsCreated = false;
    Game::ElementType ElementType{};
    Game::AppearType AppearType{};
    bool IsNeedAnimation = false, IsInScreen = false;
};

// A picture on its place of the page.
struct GalleryDynamicScrollElementDescription : BaseDynamicScrollElementDescription {
    GalleryDynamicScrollElementDescription(Engine::Vector2 targetPosition, GalleryArtwork artwork) {
        TargetPosition = targetPosition;
        CurrentArtwork = std::move(artwork);
    }
};

// The name of a month, above its pictures.
struct GalleryHeaderScrollElementDescription : BaseDynamicScrollElementDescription {
    explicit GalleryHeaderScrollElementDescription(std::string month) : month(std::move(month)) {}
    std::string month;
};

// Tells one list from another by its first and its last picture.
int HashOf(const DynamicScrollInfo& info);
inline bool operator==(const DynamicScrollInfo& a, const DynamicScrollInfo& b) { return HashOf(a) == HashOf(b); }

// Anything that shows a picture on a page.
class GalleryElement : public Engine::Component {
public:
    using Description = std::shared_ptr<BaseDynamicScrollElementDescription>;

    // Pools keep elements of one type together.
    int ElementType() const { return elementType; }
    const Description& CurrentDescription() const { return currentDescription; }
    const GalleryArtwork& ShownArtwork() const { return cachedArtwork; }
    void SetArtwork(GalleryArtwork artwork, Description description = {});

    // Tells the element that the player sees it.
    virtual void ShowInCamera() {}
    // Calls back when the element has appeared, which is at once unless it comes with an effect.
    virtual void Show(const Engine::Action& whenShown);

protected:
    virtual void UpdateElement(const GalleryArtwork& artwork) = 0;

private:
    int elementType = 0;
    Description currentDescription;
    GalleryArtwork cachedArtwork;
    DESCRIBE(GalleryElement, Engine::Component, elementType)
};

// Stands beside a cell of the gallery's grid and makes it such an element.
class GalleryPicture : public GalleryElement, public Modules::General::IPoolCallback {
public:
    // Raised when the player has seen that a picture is new.
    static inline Engine::EventOf<GalleryPicture, Artwork&> OnNewArtworkShown;

    // A moment later its picture isn't new any more.
    void ShowInCamera() override;
    void OnReturnToPool() override;

protected:
    void UpdateElement(const GalleryArtwork& artwork) override;

private:
    Engine::Routine RemoveNew();
    float timeForRemoveNew = 1; // seconds
    DESCRIBE(GalleryPicture, (GalleryElement, Modules::General::IPoolCallback), timeForRemoveNew)
};

// An outline drawn beforehand.
struct WireframeData : IArtworkValue {
    Engine::Ref<Engine::Mesh> wireframeMesh;
    DESCRIBE(WireframeData, (IArtworkValue), wireframeMesh)
};

// Whether these are the tags of a category's own collection.
bool IsCategoryCollectionCollection(const GalleryTagContainer& tags);

// Whether a picture may be opened.
class ArtworkUnlockCondition {
public:
    virtual ~ArtworkUnlockCondition() = default;
    virtual bool IsUnlocked() const = 0;
    DESCRIBE(ArtworkUnlockCondition, ())
};

struct ArtworkUnlockConditionCompleted : ArtworkUnlockCondition {
    std::string artworkName;
    Engine::Ref<ArtworkCollection> artworkCollection;
    bool IsUnlocked() const override;
    DESCRIBE(ArtworkUnlockConditionCompleted, (ArtworkUnlockCondition), artworkName, artworkCollection)
};

struct ArtworkUnlockConditionAchievement : ArtworkUnlockCondition {
    std::string achievementId;
    bool IsUnlocked() const override { return false; }
    DESCRIBE(ArtworkUnlockConditionAchievement, (ArtworkUnlockCondition), achievementId)
};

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
    Engine::Ref<Engine::SceneObject> elementPrefab;           // a gallery element
    std::vector<Engine::Ref<GalleryElement>> spawnedElements; // a copy has its own, and clears them
    DESCRIBE(GalleryFillerEngineUI, GalleryFillerBase, elementPrefab, spawnedElements)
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
    void OnEnable() override { Listen(button->OnClick, &TamselGalleryHeader::OpenStore); }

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
    DESCRIBE(TamselGalleryFooter, GalleryElement)
};

// Keeps the elements that have left a page for those that come next, each type in a pool of its own.
class DynamicScrollPoolHelper : public Engine::Component {
public:
    // Types that are known already keep their pools.
    void Init(const std::vector<GalleryElementInfo>& elementInfos);
    // Empty for an unknown type.
    Engine::Ref<GalleryElement> GetElementFromPool(int elementType);
    // An element of an unknown type is destroyed.
    void ReturnToPool(GalleryElement& element);

private:
    std::map<int, Engine::Ref<Modules::General::ObjectPool>> pools;
    DESCRIBE(DynamicScrollPoolHelper, Engine::Component)
};

}
