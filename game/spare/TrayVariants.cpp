#include "game/spare/TrayVariants.h"

#include "engine/ui/Layout.h"

namespace Game {

DESCRIBED(PolygonsDragAndDropCallback)
DESCRIBED(PolygonsScrollViewCategories)
DESCRIBED(PolygonsScrollViewCategoriesDrag)

void PolygonsDragAndDropCallback::ScrollCellIndex(int index) {
    Owner().SetName(std::to_string(index));
    polygonScrollItem->RemovePolygon();
    const PolygonsData& pieces = PolygonsScrollView::ShownPieces();
    int count = static_cast<int>(pieces.size());
    if (count == 0) return;
    polygonScrollItem->SetData(pieces[(index % count + count) % count]);
    OnItemCreated(*polygonScrollItem);
}

void PolygonsDragAndDropCallback::ScrollCellReturn() {
    if (auto element = GetComponent<Engine::LayoutElement>())
        element->SetPreferredSize(0, PolygonsScrollView::ElementSize);
    OnItemRemoved(*polygonScrollItem);
}

std::shared_ptr<PolygonData> PolygonsScrollViewCategories::CreateNextPolygon(int layer) {
    auto found = polygonDatasByLayers.find(layer);
    if (found == polygonDatasByLayers.end() || found->second.empty()) return {};
    auto piece = found->second.front();
    found->second.erase(found->second.begin());
    return piece;
}

}
