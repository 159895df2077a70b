#pragma once

#include "engine/scene/Component.h"

namespace Game {

// Tells the player, once, that the disk keeps his progress from being saved, and whether he can play on. When he leaves
// while something still waits for the disk, he is warned of what he would lose.
class DiskTrouble : public Engine::Component {
protected:
    void OnEnable() override;
    void Update() override;

private:
    void WarnBeforeQuitting(bool& mayQuit);
    bool hasToldOfWriting = false, hasToldOfReading = false, isWarning = false;
    DESCRIBE(DiskTrouble, Engine::Component)
};

}
