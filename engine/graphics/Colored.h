#pragma once

#include "engine/core/Math.h"

namespace Engine {

// Something that is shown in a colour of its own, whatever it is.
class IColored {
public:
    virtual ~IColored() = default;
    virtual Color GetColor() const = 0;
    virtual void SetColor(Color value) = 0;
};

}
