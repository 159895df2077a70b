#pragma once

#include "engine/animation/Tween.h"
#include "game/gallery/tags/TagButton.h"
#include "game/pictures/GalleryManager.h"

namespace Game {

// Lets the tags of one page make room for those of the other: copies of both run past in one strip.
class GalleryCategoriesSwitcher : public Engine::Component {
public:
    // The pages hide their own tags between these two. The first names the page that is left and the one that comes.
    static inline Engine::EventOf<GalleryCategoriesSwitcher, GalleryType, GalleryType> OnCategoriesSwitchStart;
    static inline Engine::EventOf<GalleryCategoriesSwitcher> OnCategoriesSwitched;

    using Tags = std::vector<Engine::Ref<TagButton>>;
    // The left page's tags leave to the left, or come back from there. Pages stand in the order of their types.
    void SwitchCategories(const Tags& left, const Tags& right, GalleryType from, GalleryType to, float duration,
        const Engine::Curve& curve);

protected:
    void OnDisable() override { Finish(); }

private:
    void Copy(const Tags& tags, float screens);
    void Finish();

    Engine::Ref<Engine::RectTransform> switcherRect;
    std::vector<Engine::Ref<Engine::SceneObject>> copies;
    Engine::Tween movement;
    DESCRIBE(GalleryCategoriesSwitcher, Engine::Component, switcherRect)
};

}
