#pragma once

#include "legacy/Legacy.h"

namespace Modules::Legacy {

// Something whose colour can be changed by a tween.
class ITweenColor {
public:
    virtual ~ITweenColor() = default;
    virtual Color GetColor() const = 0;
    virtual void SetColor(Color value) = 0;
};

}
