#pragma once

#include "engine/scene/SceneObject.h"
#include "legacy/Legacy.h"

namespace Modules::Legacy {

enum class Arrangement { Horizontal, Vertical };
DESCRIBE_ENUM(Arrangement, Horizontal, Vertical)

// Lays the objects below it out in rows from the left, or in columns from above.
class Grid : public Component {
public:
    Event<> OnRepositionEnded;
    Arrangement arrangement = Arrangement::Horizontal;
    int maxPerLine = 0; // 0 is endless
    float cellWidth = 200, cellHeight = 200;
    bool repositionNow = false; // in the next frame
    bool sorted = false;        // by name

    void Reposition();
    // These two move nothing by themselves.
    void Add(SceneObject& child) { child.SetParent(&Owner()); }
    void Remove(SceneObject& child) { child.SetParent({}); }

protected:
    void OnStart() override { Reposition(); }
    void Update() override;

private:
    DESCRIBE(Grid, Component, arrangement, maxPerLine, cellWidth, cellHeight, repositionNow, sorted)
};

}
