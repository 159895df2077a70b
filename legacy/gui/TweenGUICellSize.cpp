#include "legacy/gui/TweenGUICellSize.h"

namespace Modules::Legacy {

DESCRIBED(TweenGUICellSize)

void TweenGUICellSize::SetCurrent(float value) {
    if (!target) return;
    target->SetSizeValue(value);
    SceneObject* above = target->Owner().Parent();
    if (auto layouter = above ? above->GetComponent<GUILayouter>() : Ref<GUILayouter>()) layouter->UpdateLayout();
}

}
