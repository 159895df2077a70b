#pragma once

#include "framework/general/pool/ObjectPool.h"
#include "game/gallery/cells/PreviewButtonNew.h"
#include "game/gallery/scroll/DynamicScroll.h"

// Pages of the gallery whose pictures stand wherever their descriptions say.
namespace Game {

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

}
