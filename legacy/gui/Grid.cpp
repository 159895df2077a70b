#include "legacy/gui/Grid.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/scene/Transform.h"

namespace Modules::Legacy {

DESCRIBED(Grid)

void Grid::LateUpdate() {
    if (std::exchange(repositionNow, false)) Reposition();
}

void Grid::Reposition() {
    std::vector<SceneObject*> children = Owner().Children();
    std::erase_if(children, [](const SceneObject* child) { return !child->IsAlive(); });
    // People sort names so: capitals only decide between those that are equal otherwise.
    auto key = [](const SceneObject* child) { return std::pair(Text::ToLower(child->Name()), child->Name()); };
    if (sorted) std::stable_sort(children.begin(), children.end(), [&](auto* a, auto* b) { return key(a) < key(b); });
    for (int i = 0; i < static_cast<int>(children.size()); i++) {
        int line = maxPerLine > 0 ? i / maxPerLine : 0, place = maxPerLine > 0 ? i % maxPerLine : i;
        if (arrangement == Arrangement::Vertical) std::swap(line, place);
        children[i]->GetTransform().SetLocalPosition({cellWidth * float(place), -cellHeight * float(line), 0});
    }
    OnRepositionEnded();
}

}
