#include "game/app/ApplicationManager.h"

#include "engine/device/Reachability.h"

namespace Game {

bool ApplicationManager::IsInternetAvailable() { return Engine::Reachability::Current() != Engine::NetworkKind::None; }

}
