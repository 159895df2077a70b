#pragma once

#include <optional>

#include "engine/animation/Tween.h"
#include "framework/general/helpers/SingletonBehaviour.h"
#include "ui/registry/ContentTypes.h"
#include "ui/screens/ApplicationEvents.h"

namespace Game {

class ServiceInitialization;

// Starts the game: first its services, then its managers. From then on it tells every other part of the game what
// happens to the application.
class ApplicationManager : public Modules::General::SingletonBehaviour<ApplicationManager>, public ApplicationEvents {
public:
    static bool IsInternetAvailable();
    // For the game's makers: a player begins as if he had had his lessons.
    bool ShouldSkipTutorial() const { return skipTutorial; }
    // When the application last started, left or came back; now, when that was never noted.
    static Engine::DateTime LastBackgroundStateChangeTime();
    static void SetLastBackgroundStateChangeTime(Engine::DateTime value);
    // Forgets the player.
    static void ResetPreferences();

protected:
    void OnAwake() override;
    void OnEnable() override;
    void LateUpdate() override;
    void OnApplicationPause(bool isPaused) override { Raise(OnApplicationPaused, isPaused); }
    void OnApplicationFocus(bool isFocused) override;
    void OnApplicationQuit() override;

private:
    using Managers = std::vector<Engine::Ref<Engine::SceneObject>>;
    void CreateManagers(const Managers& prefabs);
    void TryToStart(void (ApplicationManager::*part)());
    void GiveUp(const std::string& reason);
    void StartServices();
    void StartApplication();
    void CheckVersion();
    static void RaiseStart();
    void StartWithGroup();
    enum class Change { Started, CameBack, Left };
    void TellBackground(bool isEntered) { TellChange(isEntered ? Change::Left : Change::CameBack); }
    // Tells everybody, and for how long the application had been in the state before.
    void TellChange(Change change);
    void PressBack();
    void HideExitQuestion();
    void StopMusic();

    Managers preLoadedManagersPrefabs, postLoadedManagersPrefabs;
    bool skipTutorial = false;
    float exitQuestionEnd = 0; // until then a second press of the back key quits; 0 without a question
    float lastBackPress = 0;
    std::optional<Engine::Tween> startGameSequence; // on the first run, until the player's group is known
    std::shared_ptr<ServiceInitialization> serviceInitialization;

    DESCRIBE(ApplicationManager, SingletonBehaviour<ApplicationManager>, preLoadedManagersPrefabs,
        postLoadedManagersPrefabs, skipTutorial)
};

}
