#pragma once

#include "engine/scene/SceneObject.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

ENUMERATION(Arrangement, Horizontal, Vertical)

// Lays the objects below it out in rows from the left, or in columns from above.
class Grid : public Component {
public:
    EventOf<Grid> OnRepositionEnded;
    Arrangement arrangement = Arrangement::Horizontal;
    int maxPerLine = 0; // 0 is endless
    float cellWidth = 200, cellHeight = 200;
    bool repositionNow = false; // before the next frame is drawn
    bool sorted = false;        // by name

    void Reposition();
    // A child that comes or goes moves when the others are next laid out. It comes in its own size, however far the
    // popup around the grid has grown.
    void Add(SceneObject& child) { child.SetParent(&Owner(), false); }
    void Remove(SceneObject& child) { child.SetParent({}); }

protected:
    void OnStart() override { Reposition(); }
    void LateUpdate() override;
    DESCRIBE(Grid, Component, arrangement, maxPerLine, cellWidth, cellHeight, repositionNow, sorted)
    static void DescribeAttributes(Type& type) { type.AddMethod("Reposition", &Grid::Reposition); }
};

}
