#include "game/spare/TrayVariants.h"

#include "engine/scene/Scene.h"
#include "engine/ui/Layout.h"

namespace Game {

DESCRIBED(PolygonsDragAndDropCallback)
DESCRIBED(PolygonScrollItemHiding)
DESCRIBED(PolygonsScrollViewCategories)
DESCRIBED(PolygonsScrollViewCategoriesDrag)

void PolygonsDragAndDropCallback::ScrollCellIndex(int index) {
    Owner().SetName(std::to_string(index));
    polygonScrollItem->RemovePolygon();
    auto tray = Owner().GetComponentAbove<PolygonsScrollView>();
    if (auto all = Engine::Scene::FindAll<PolygonsScrollView>(); !tray && !all.empty()) tray = all.front();
    int count = tray ? tray->CurrentScrollElementsCount() : 0;
    if (count == 0) return;
    polygonScrollItem->SetData(tray->Pieces()[(index % count + count) % count]);
    OnItemCreated(*polygonScrollItem);
}

void PolygonsDragAndDropCallback::ScrollCellReturn() {
    if (auto element = GetComponent<Engine::LayoutElement>())
        element->SetPreferredSize(0, PolygonsScrollView::ElementSize);
    OnItemRemoved(*polygonScrollItem);
}

void PolygonScrollItemHiding::ScaleContent(float scale, float duration, Engine::Action whenDone) {
    auto& content = polygonScrollItem->ContentRoot();
    Engine::Tween::KillTarget(&content);
    Engine::Tween::Scale(&content, Engine::Vector3(scale), duration)
        .SetDelay(hidingStartDelay)
        .SetEase(hidingCurve)
        .OnComplete(std::move(whenDone));
}

void PolygonScrollItemHiding::Hide(Engine::Action whenHidden, float duration) {
    ScaleContent(0, duration, [this, whenHidden] {
        polygonScrollItem->ContentRoot().Owner().SetActive(false);
        if (whenHidden) whenHidden();
    });
}

void PolygonScrollItemHiding::Show(Engine::Action whenShown) {
    polygonScrollItem->ContentRoot().Owner().SetActive(true);
    ScaleContent(1, hidingDuration, std::move(whenShown));
}

void PolygonScrollItemHiding::OnDisable() {
    if (!polygonScrollItem) return;
    auto& content = polygonScrollItem->ContentRoot();
    Engine::Tween::KillTarget(&content);
    content.Owner().SetActive(true);
    content.SetLocalScale(1);
}

std::shared_ptr<PolygonData> PolygonsScrollViewCategories::CreateNextPolygon(int layer) {
    auto found = polygonDatasByLayers.find(layer);
    if (found == polygonDatasByLayers.end() || found->second.empty()) return {};
    auto piece = found->second.front();
    found->second.erase(found->second.begin());
    return piece;
}

}
