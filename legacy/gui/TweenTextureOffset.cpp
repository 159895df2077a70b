#include "legacy/gui/TweenTextureOffset.h"

#include "legacy/gui/ShapeMeshes.h"

namespace Modules::Legacy {

DESCRIBED(TweenTextureOffset)

Vector2 TweenTextureOffset::Current() {
    auto quad = GetComponent<QuadMesh>();
    return quad ? quad->Offset() : Vector2(-1);
}
void TweenTextureOffset::SetCurrent(Vector2 value) {
    if (auto quad = GetComponent<QuadMesh>()) quad->SetOffset(value);
}

}
