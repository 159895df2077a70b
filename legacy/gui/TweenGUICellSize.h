#pragma once

#include "legacy/gui/GUILayouter.h"
#include "legacy/tweens/TweenComponents.h"

namespace Modules::Legacy {

// Changes a layout cell and lays its neighbours out anew.
class TweenGUICellSize : public ValueTween<float> {
public:
    Ref<GUILayoutCell> target;
    float Current() override { return target ? target->SizeValue() : 0; }
    void SetCurrent(float value) override;
    DESCRIBE(TweenGUICellSize, ValueTween<float>, target)
};

}
