#pragma once

#include "engine/core/Type.h"

namespace Game {

// Whether an entry of the gallery is still offered.
class AvailabilityCheckerBase {
public:
    virtual ~AvailabilityCheckerBase() = default;
    virtual bool IsAvailable() const { return true; }
    DESCRIBE(AvailabilityCheckerBase, ())
};

// An entry that is offered until this version of the game has been rated, if it can be.
class AvailabilityCheckerRateUs : public AvailabilityCheckerBase {
public:
    bool IsAvailable() const override;
    DESCRIBE(AvailabilityCheckerRateUs, AvailabilityCheckerBase)
};

// The picture that is recommended, until the player has finished it.
class AvailabilityCheckerEditorArtwork : public AvailabilityCheckerBase {
public:
    bool IsAvailable() const override;
    DESCRIBE(AvailabilityCheckerEditorArtwork, AvailabilityCheckerBase)
};

}
