#pragma once

#include "engine/scene/Component.h"

namespace Game {

// Tells the player, once, that the disk keeps his progress from being saved, and whether he can play on.
class DiskTrouble : public Engine::Component {
protected:
    void Update() override;

private:
    bool hasToldOfWriting = false, hasToldOfReading = false;
    DESCRIBE(DiskTrouble, Engine::Component)
};

}
