#include "game/play/result/ShareCamera.h"

#include "engine/animation/Tween.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/board/HistoryReplay.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

using Engine::Vector2;

DESCRIBED(ShareCamera)

static constexpr float SecondsPerPiece = 0.05f, ShortestReplay = 0.5f, LongestReplay = 10, LastNumber = -20;

Engine::Ref<ShareCamera> ShareCamera::Create(Engine::Transform& neighbour) {
    return ObjectCreator::CreateObject<ShareCamera>(
        ContentStorage::Instance()->PrefabByType(CommonPrefabType::ShareCamera), neighbour.Owner().Parent());
}

void ShareCamera::Share(const GalleryArtwork& picture, Engine::Action callback) {
    float now = Engine::Time::Realtime();
    if (isReplaying || (shareTime >= 0 && now - shareTime < 1)) return;
    shareTime = now;
    GetTransform().SetLocalPosition({5 * Engine::Application::ScreenSize().x, 0, 0});
    SetUp(picture);
    StartRoutine(Replay(std::move(callback)));
}

void ShareCamera::SetUp(const GalleryArtwork& picture) {
    data = {picture, picture.GetValue<SerializedStateData>()};
    if (!data.ArtworkStateData) data.ArtworkStateData = SerializedStateData::Create(*picture.artwork);
    puzzle->SetMesh(picture.GetValue<MeshData>()->Mesh());
    puzzle->Postprocess(Vector2(Puzzle::RefSize));
    puzzle->ApplyProgress({data.ArtworkStateData, &data.ArtworkStateData->Progress});
    puzzle->Wireframe->MeshRenderer()->SetEnabled(!puzzle->IsFullyPainted());
}

Engine::Routine ShareCamera::Replay(Engine::Action callback) {
    isReplaying = true;
    screenShooter->Take();
    const auto& history = data.ArtworkStateData->History;
    HistoryReplay replay(*puzzle);
    auto renderer = puzzle->MeshRenderer();
    auto usual = renderer->SharedMaterial();
    // Where a picture's history has gaps, only the wave is shown.
    if (replay.ApplyHistoryToNumbers(history)) {
        auto material = ObjectCreator::Create(
            *ContentStorage::Instance()->OriginalObjectByType(MaterialType::Hexels).As<Engine::Material>());
        renderer->SetSharedMaterial(material);
        auto count = static_cast<float>(puzzle->PiecesCount()),
             duration = std::clamp(count * SecondsPerPiece, ShortestReplay, LongestReplay);
        for (float time = 0; time <= duration;) {
            time += Engine::Time::Delta();
            material->SetFloat("_Value",
                Engine::Lerp(
                    count, LastNumber, Engine::Evaluate(Engine::Ease::InOutSine, Engine::Clamp01(time / duration))));
            co_await Engine::NextFrame();
            screenShooter->Take();
        }
        co_await Engine::Seconds(0.5f);
        renderer->SetSharedMaterial(usual);
        Engine::Destroy(material);
        puzzle->SetWaveCenter(history.back());
    }
    co_await puzzle->WaveAnimation({}, 1, 0);
    isReplaying = false;
    replay.RestoreOriginalData();
    if (callback) callback();
}

}
