#include "game/gallery/tags/GalleryCategoriesSwitcher.h"

#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"

namespace Game {

DESCRIBED(GalleryCategoriesSwitcher)

// Each copy lies over its tag, or so many screens to its right.
void GalleryCategoriesSwitcher::Copy(const Tags& tags, float screens) {
    for (const auto& tag : tags) {
        Engine::Vector3 place = tag->GetTransform().Position();
        auto copy = Engine::Instantiate(tag->Owner(), &switcherRect->Owner());
        auto& rect = Engine::RectOf(*copy);
        rect.SetAnchors({0.5f + screens, 0.5f}, {0.5f + screens, 0.5f});
        rect.SetPosition({place.x + screens * switcherRect->Size().x, place.y, place.z});
        copies.push_back(copy);
    }
}

void GalleryCategoriesSwitcher::SwitchCategories(
    const Tags& left, const Tags& right, GalleryType from, GalleryType to, float duration, const Engine::Curve& curve) {
    bool isToTheRight = to > from;
    Finish();
    switcherRect->Owner().SetActive(true);
    switcherRect->SetAnchoredPosition({0, switcherRect->AnchoredPosition().y});
    Copy(left, isToTheRight ? 0 : -1);
    Copy(right, isToTheRight ? 1 : 0);
    OnCategoriesSwitchStart(from, to);
    movement = Engine::Tween::Progress(
        [=, this](float t) {
            float way = switcherRect->Size().x * (isToTheRight ? -1 : 1);
            switcherRect->SetAnchoredPosition({way * t, switcherRect->AnchoredPosition().y});
        },
        duration)
                   .SetEase(curve)
                   .SetTarget(this)
                   .OnComplete(Engine::Bind(this, &GalleryCategoriesSwitcher::Finish));
}

void GalleryCategoriesSwitcher::Finish() {
    if (copies.empty()) return;
    movement.Kill();
    for (const auto& copy : std::exchange(copies, {})) Engine::Destroy(copy);
    switcherRect->Owner().SetActive(false);
    OnCategoriesSwitched();
}

}
