#include "game/player/statistics/StatsManager.h"

#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "ui/screens/ApplicationEvents.h"

namespace Game {

DESCRIBED(StatsManager)

void StatsManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    commonStats.CustomAwake();
}

void StatsManager::OnEnable() {
    Listen(ApplicationEvents::OnApplicationVersionChanged, &StatsManager::OnApplicationVersionChanged);
    commonStats.CustomOnEnable();
}

void StatsManager::OnDisable() { commonStats.CustomOnDisable(); }

void StatsManager::Update() { commonStats.CustomUpdate(Engine::Time::Delta()); }

void StatsManager::OnApplicationVersionChanged() {
    gameStats.WasGameRated = false;
    commonStats.LastApplicationVersion = Engine::Application::Version;
}

}
