#include "game/spare/HistoryReplay.h"

#include <algorithm>
#include <numeric>

#include "engine/animation/Tween.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "ui/registry/ContentStorage.h"

namespace Game {

DESCRIBED(HexelsController)

static constexpr float SecondsPerPiece = 0.05f, ShortestReplay = 0.5f, LastNumber = -20;

void HistoryReplay::Write(Data data) {
    mesh->SetNormals(std::move(data.metadata));
    mesh->SetVertices(std::move(data.vertices));
    mesh->SetColors(std::move(data.colors));
    mesh->SetTexCoords(0, std::move(data.uvs));
}

bool HistoryReplay::ApplyHistoryToNumbers(const std::vector<int>& history) {
    if (!puzzle->Mesh() || Film().isPrepared) return false;
    std::vector<int> sorted = history, all(puzzle->Mesh()->VertexCount() / 3);
    std::sort(sorted.begin(), sorted.end());
    std::iota(all.begin(), all.end(), 0);
    if (sorted != all) return false;

    Film().isPrepared = true;
    mesh = puzzle->Mesh();
    original = {mesh->Vertices(), mesh->Normals(), mesh->Colors(), mesh->TexCoords(0)};
    Data ordered;
    auto append = [](auto& to, const auto& from, int piece) {
        if (!from.empty()) to.insert(to.end(), from.begin() + piece * 3, from.begin() + piece * 3 + 3);
    };
    float number = static_cast<float>(history.size());
    for (int piece : history) {
        append(ordered.vertices, original->vertices, piece);
        append(ordered.colors, original->colors, piece);
        append(ordered.uvs, original->uvs, piece);
        append(ordered.metadata, original->metadata, piece);
        for (auto corner = ordered.metadata.end() - 3; corner != ordered.metadata.end(); ++corner) corner->x = number;
        number--;
    }
    Write(std::move(ordered));
    return true;
}

void HistoryReplay::RestoreOriginalData() {
    if (!original) return;
    Write(*std::exchange(original, {}));
    if (puzzle) Film().isPrepared = false;
}

HexelsController& HistoryReplay::Film() { return *puzzle->Owner().NeedComponent<HexelsController>(); }

Engine::Routine HistoryReplay::Play(float longest, std::function<void()> onEachFrame) {
    // A replay that is ended halfway gives the material back too.
    struct Change {
        Engine::Ref<Engine::MeshRenderer> renderer;
        Engine::Ref<Engine::Material> usual = renderer->SharedMaterial();
        ~Change() {
            if (renderer) renderer->SetSharedMaterial(usual);
        }
    } change{puzzle->MeshRenderer()};
    change.renderer->SetSharedMaterial(
        ContentStorage::Instance()->OriginalObjectByType(MaterialType::Hexels).As<Engine::Material>());
    auto count = static_cast<float>(puzzle->PiecesCount()),
         duration = std::clamp(count * SecondsPerPiece, ShortestReplay, longest);
    for (float time = 0; time <= duration;) {
        time += Engine::Time::Delta();
        Film().SetAnimationProgress(Engine::Lerp(
            count, LastNumber, Engine::Evaluate(Engine::Ease::InOutSine, Engine::Clamp01(time / duration))));
        co_await Engine::NextFrame();
        if (onEachFrame) onEachFrame();
    }
}

static Engine::Ref<Engine::Material> MaterialOf(const HexelsController& controller) {
    return controller.GetComponent<Engine::MeshRenderer>()->OwnMaterial();
}
float HexelsController::AnimationProgress() const { return MaterialOf(*this)->GetFloat("_Value"); }
void HexelsController::SetAnimationProgress(float value) { MaterialOf(*this)->SetFloat("_Value", value); }

}
