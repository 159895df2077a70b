#include "game/spare/ShareCamera.h"

#include "engine/animation/Tween.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/scene/Transform.h"
#include "game/spare/HistoryReplay.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

using Engine::Vector2;

DESCRIBED(ShareCamera)

static constexpr float LongestReplay = 10;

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
    screenShooter->Take();
    {
        isReplaying = true;
        struct Turn { // one that is hidden halfway ends, too
            bool& isRunning;
            ~Turn() { isRunning = false; }
        } turn{isReplaying};
        const auto& history = data.ArtworkStateData->History;
        HistoryReplay replay(*puzzle);
        // Where a picture's history has gaps, only the wave is shown.
        if (replay.ApplyHistoryToNumbers(history)) {
            co_await replay.Play(LongestReplay, [this] { screenShooter->Take(); });
            co_await Engine::Seconds(0.5f);
            puzzle->SetWaveCenter(history.back());
        }
        co_await puzzle->WaveAnimation({}, 1, 0);
    }
    if (callback) callback();
}

}
