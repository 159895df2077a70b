#include "game/player/statistics/StatsManager.h"

#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "game/app/ApplicationManager.h"

namespace Game {

void StatsManager::OnAwake() {
    SingletonBehaviour::OnAwake();
    commonStats.CustomAwake();
}

void StatsManager::OnEnable() {
    ApplicationManager::OnApplicationVersionChanged += Engine::Bind(this, &StatsManager::OnApplicationVersionChanged);
    commonStats.CustomOnEnable();
}

void StatsManager::OnDisable() {
    ApplicationManager::OnApplicationVersionChanged -= Engine::Bind(this, &StatsManager::OnApplicationVersionChanged);
    commonStats.CustomOnDisable();
}

void StatsManager::Update() { commonStats.CustomUpdate(Engine::Time::Delta()); }

void StatsManager::OnApplicationVersionChanged() {
    gameStats.WasGameRated = false;
    commonStats.LastApplicationVersion = Engine::Application::Version;
}

}
