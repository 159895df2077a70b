#include "game/play/view/Celebration.h"

#include <algorithm>

#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "framework/general/pool/PoolableObjectInfo.h"
#include "game/common/GameNames.h"
#include "game/common/TapticManager.h"
#include "platform/device/sound/SoundManager.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Engine::Seconds;
using Modules::General::SoundManager;

DESCRIBED(Celebration)

static constexpr float WaveSoundDelay = 0.15f;

void Celebration::CelebrateLayer(PolygonsData pieces, Engine::Action whenOver) {
    Stop();
    StartRoutine(Layer(std::move(pieces), std::move(whenOver)));
}

void Celebration::CelebratePicture(PolygonsData pieces, Engine::Action whenWaveIsOver) {
    Stop();
    StartRoutine(Picture(std::move(pieces), std::move(whenWaveIsOver)));
}

void Celebration::Stop() {
    StopAllRoutines();
    gameplayWaveGenerator->Clear();
    if (resultEffect) Engine::Destroy(std::exchange(resultEffect, {}));
    if (confettiEffect) Modules::General::ObjectPoolHelper::ReturnToPool(std::exchange(confettiEffect, {}));
    gestureTarget->SetLocked(BoardLock::Celebration, false);
}

// Each finished layer leads a step higher.
static std::string LayerMusic(int finishedLayers) {
    constexpr int highest = 6;
    std::string first = AudioKeys::Gameplay::LAYER_WAVE;
    return finishedLayers < 2 ? first : first + "_" + std::to_string(std::min(finishedLayers, highest));
}

Engine::Routine Celebration::Layer(PolygonsData pieces, Engine::Action whenOver) {
    gestureTarget->SetLocked(BoardLock::Celebration, true);
    gestureTarget->UnZoomToPosition();
    auto isInView = Engine::Until([board = gestureTarget] { return !board->IsMovingByItself(); });
    co_await isInView;
    co_await PlayPolygonsWave(std::move(pieces), LayerMusic(puzzle->GetFilledLayersCount()));
    gestureTarget->SetLocked(BoardLock::Celebration, false);
    if (whenOver) whenOver();
}

Engine::Routine Celebration::Picture(PolygonsData pieces, Engine::Action whenWaveIsOver) {
    gestureTarget->SetLocked(BoardLock::Celebration, true);
    auto screens = GuiScreenManager::Instance();
    screens->Hide(GuiScreenType::VellorGameplay);
    auto isHidden = Engine::Until(
        [screens] { return !screens->IsActiveScreensContainsScreenWithType(GuiScreenType::VellorGameplay); });
    co_await isHidden;
    GuiScreenManager::SetBannerLocked(GuiScreenType::VellorGameplay, true);
    screens->Show(GuiScreenType::VellorResult);
    co_await Seconds(resultSequenceSettings->DelayBeforePolygonsWave());

    ShowWaveEffect();
    puzzle->Wireframe->MeshRenderer()->SetEnabled(false);
    TapticManager::Instance()->PlayTaptic(TapticEventType::CompletedArt);
    StartRoutine(Confetti());
    co_await PlayPolygonsWave(std::move(pieces), AudioKeys::Gameplay::END_COLLECT);
    if (whenWaveIsOver) whenWaveIsOver();
}

Engine::Routine Celebration::PlayPolygonsWave(PolygonsData pieces, std::string music) {
    gameplayWaveGenerator->Initialize(std::move(pieces));
    gameplayWaveGenerator->PlayResultAnimation();
    gameplayWaveGenerator->PlayWave(puzzle->Mesh()->GetBounds().Size(), {});
    co_await Seconds(WaveSoundDelay);
    SoundManager::Instance()->PlaySound(music);
    auto isOver = Engine::Until([wave = gameplayWaveGenerator] { return !wave->IsWaveStarted(); });
    co_await isOver;
}

Engine::Routine Celebration::Confetti() {
    co_await Seconds(confettiPlayDelay);
    SoundManager::Instance()->PlaySound(AudioKeys::Gameplay::FIREWORKS);
    if (auto prefab = ContentStorage::Instance()->PrefabByType(EffectType::Confetti)) {
        confettiEffect = ObjectCreator::TakeFromPool(prefab, &Owner());
        // It is thrown from beside the picture, however large the window shows that.
        confettiEffect->GetTransform().SetPosition({0, 0, 0});
        confettiEffect->GetTransform().SetLocalScale(puzzle->GetTransform().ParentTransform()->Scale().x);
    }
    co_await Seconds(confettiDuration);
    gestureTarget->SetLocked(BoardLock::Celebration, false);
}

void Celebration::ShowWaveEffect() {
    auto prefab = ContentStorage::Instance()->PrefabByType(EffectType::CompletePuzzleWave);
    if (!prefab) return;
    resultEffect = ObjectCreator::CreateObject(prefab, &puzzle->Owner());
    float duration = resultSequenceSettings->WaveParticleEffectDuration();
    for (auto& system : resultEffect->GetComponentsBelow<Engine::ParticleSystem>()) {
        system->SetStartDelay(system->StartDelay() * duration);
        system->SetLifetimeMultiplier(duration);
        system->SetShapeMesh(gameplayWaveGenerator->Risen());
        system->Play();
    }
}

}
