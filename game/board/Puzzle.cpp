#include "game/board/Puzzle.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Ease.h"
#include "engine/animation/Tween.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/graphics/Mesh.h"
#include "engine/scene/Transform.h"
#include "game/board/GeometryHelper.h"
#include "game/board/NumbersFontManager.h"
#include "game/board/Palette.h"
#include "game/board/WireframeMeshBuilder.h"
#include "game/player/statistics/StatsManager.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

namespace Game {

using Engine::Ref;
using Engine::Vector2;
using Engine::Vector3;

DESCRIBED(PuzzleShiftSettings)
DESCRIBED(BoardLimits)
DESCRIBED(Puzzle)

static constexpr float WireframeLineWidth = 2, LayerFadeDuration = 0.25f, Epsilon = 0.0001f;
static constexpr Engine::Color OutlineColor{0.7f, 0.7f, 0.7f, 1}, EdgeColor{0.431f, 0.42f, 0.62f, 1};

static PieceNumber NumberOf(Vector3 normal) { return PieceNumber(static_cast<int>(normal.x)); }
static int LayerOf(Vector3 normal) { return static_cast<int>(normal.y); }

void Puzzle::OnAwake() {
    SetDefaultMaterial();
    if (MeshRenderer()) MeshRenderer()->SetEnabled(false);
}

void Puzzle::Clear() {
    if (!mesh) return;
    mesh = {};
    if (auto filter = GetComponent<Engine::MeshFilter>()) filter->SetSharedMesh({});
    if (Wireframe) Wireframe->Clear();
}

Ref<Engine::Mesh> Puzzle::Mesh() {
    if (mesh && mesh->VertexCount() > 0) return mesh;
    auto filter = GetComponent<Engine::MeshFilter>();
    mesh = filter ? filter->SharedMesh() : Ref<Engine::Mesh>();
    if (!mesh || mesh->VertexCount() == 0) {
        Engine::Log::Error("Puzzle: Trying to use component without Mesh assigned!");
    } else {
        // Others may show it too.
        mesh = Engine::Duplicate(*mesh);
        filter->SetSharedMesh(mesh);
    }
    return mesh;
}

void Puzzle::SetMesh(Ref<Engine::Mesh> value) {
    Clear();
    mesh = Engine::Duplicate(*value);
    polygonsData.clear();
    metadata.clear();
    incenters.clear();
    progress = {};
    auto stats = StatsManager::Instance();
    if (stats && stats->GameStats().IsPolygonPlaceTutorialCompleted) {
        CorrectTriangleIndices(*mesh);
        if (!polygonsShuffleSettings) polygonsShuffleSettings = Engine::Make<PolygonsShuffleSettings>();
        if (stats->CommonStats().GetInGameAbTestData()->isShuffleTriangles)
            PuzzleShuffler::ShuffleMesh(*mesh, *polygonsShuffleSettings);
    }
    if (auto filter = GetComponent<Engine::MeshFilter>()) filter->SetSharedMesh(mesh);
}

void Puzzle::CorrectTriangleIndices(Engine::Mesh& mesh) {
    std::vector<Vector3> normals = mesh.Normals();
    std::map<int, std::vector<int>> numbersOfLayers;
    for (std::size_t i = 0; i + 2 < normals.size(); i += 3)
        numbersOfLayers[LayerOf(normals[i])].push_back(static_cast<int>(NumberOf(normals[i])));
    bool isCorrect = std::all_of(numbersOfLayers.begin(), numbersOfLayers.end(), [](auto& layer) {
        std::sort(layer.second.begin(), layer.second.end());
        for (std::size_t i = 1; i < layer.second.size(); i++)
            if (layer.second[i] != layer.second[i - 1] + 1) return false;
        return true;
    });
    if (isCorrect) return;
    std::map<int, int> counts;
    for (std::size_t i = 0; i + 2 < normals.size(); i += 3) {
        float number = static_cast<float>(++counts[LayerOf(normals[i])]);
        for (int corner = 0; corner < 3; corner++) normals[i + corner].x = number;
    }
    mesh.SetNormals(std::move(normals));
}

void Puzzle::ForEachPolygon(
    const std::vector<Vector3>& vertices, const std::vector<Vector3>& normals, const PieceVisitor& action) {
    if (!action) return;
    std::vector<Vector3> piece;
    for (std::size_t i = 0; i < vertices.size(); i++) {
        if (i > 0 &&
            (NumberOf(normals[i]) != NumberOf(normals[i - 1]) || LayerOf(normals[i]) != LayerOf(normals[i - 1]))) {
            action(piece, static_cast<int>(i));
            piece.clear();
        }
        piece.push_back(vertices[i]);
    }
    action(piece, static_cast<int>(vertices.size()));
}

// Every piece gets an entry, so that its index is the same in all lists. A piece without an area has its incentre in
// its middle and the smallest number.
void Puzzle::ComputeIncenters(
    const std::vector<Vector3>& vertices, std::vector<Vector2>* uvs, std::vector<float>& fontScales) {
    incenters.clear();
    ForEachPolygon(vertices, metadata, [&](std::vector<Vector3>& piece, int end) {
        Vector2 center = GeometryHelper::ComputeTriangleIncenter(piece);
        PieceNumber number = NumberOf(metadata[end - 1]);
        float scale = 0;
        if (std::isfinite(center.x) && std::isfinite(center.y)) {
            scale = NumbersFontManager::CalculateFontScale(piece, center, number);
        } else {
            Engine::Log::Warning("Found degenerated polygon! [id: " + Digits(number) + "]");
            center = Vector2(piece[0] + piece[1] + piece[2]) / 3.0f;
        }
        incenters.push_back(center);
        fontScales.push_back(std::isfinite(scale) ? scale : 0);
        if (uvs) std::fill(uvs->begin() + end - static_cast<int>(piece.size()), uvs->begin() + end, center);
    });
}

// The smallest number decides how far the player may zoom; among many the mean of the three smallest keeps one sliver
// from deciding alone.
static float FindMinFontScale(const std::vector<float>& fontScales) {
    std::vector<float> usable;
    std::copy_if(
        fontScales.begin(), fontScales.end(), std::back_inserter(usable), [](float scale) { return scale != 0; });
    if (usable.empty()) return -1;
    std::size_t count = usable.size() > 10 ? 3 : 1;
    std::partial_sort(usable.begin(), usable.begin() + count, usable.end());
    float sum = 0;
    for (std::size_t i = 0; i < count; i++) sum += usable[i];
    return std::max(sum / static_cast<float>(count), 0.001f);
}

void Puzzle::CreatePolygonsData(const std::vector<Vector3>& vertices, const std::vector<Engine::Color>& colors,
    const std::vector<float>& fontScales, WireframeMeshBuilder* builder, bool createFrame) {
    polygonsData.clear();
    polygonsData.reserve(incenters.size());
    layersIdx.clear();
    ForEachPolygon(vertices, metadata, [&](std::vector<Vector3>& piece, int end) {
        int index = static_cast<int>(polygonsData.size()), layer = LayerOf(metadata[end - 1]);
        PieceNumber number = NumberOf(metadata[end - 1]);
        Vector3 center(incenters[index], 0);
        float fontScale = std::min(fontScales[index] != 0 ? fontScales[index] : std::max(minFontScale, 0.001f),
            NumbersFontManager::LargestScale);
        layersIdx.insert(layer);
        if (builder && createFrame) builder->AddPolygon(piece, EdgeColor, layer);
        std::vector<Vector3> corners = piece;
        for (Vector3& corner : corners) corner -= center;
        polygonsData.push_back(
            PolygonData::Create(number, index, layer, std::move(corners), {0, 0}, colors[end - 1], fontScale));
        if (builder) builder->AddNumber(center, number, Palette::DarkColor(), fontScale, layer);
    });
}

std::optional<float> Puzzle::Postprocess(Vector2 newSize, bool createFrame) {
    if (!Mesh()) {
        Engine::Log::Error("Trying to postprocess empty mesh!");
        return {};
    }
    if (mesh->VertexCount() == 0) return {};
    mesh->RecalculateBounds();
    Vector2 size = mesh->GetBounds().Size();
    bool isRescaled = newSize.x > 0 && newSize.y > 0 && std::abs(size.x - newSize.x) > Epsilon &&
        std::abs(size.y - newSize.y) > Epsilon;
    if (!isRescaled && !createFrame) return {};

    std::vector<Vector3> vertices = mesh->Vertices();
    std::vector<Engine::Color> colors = mesh->Colors();
    colors.resize(vertices.size(), Engine::Color::White);
    std::vector<Vector2> uvs(vertices.size());
    std::vector<int> triangles = mesh->Triangles();
    metadata = mesh->Normals();
    metadata.resize(vertices.size());
    float scaleFactor = std::min(newSize.x / size.x, newSize.y / size.y);
    if (isRescaled)
        for (Vector3& vertex : vertices) vertex *= scaleFactor;

    std::vector<float> fontScales;
    ComputeIncenters(vertices, &uvs, fontScales);
    if (float smallest = FindMinFontScale(fontScales); smallest > 0) minFontScale = smallest;
    WireframeMeshBuilder builder(static_cast<int>(vertices.size()));
    builder.Color = OutlineColor;
    CreatePolygonsData(vertices, colors, fontScales, &builder, createFrame);
    Scale();

    mesh->Clear();
    mesh->SetVertices(std::move(vertices));
    mesh->SetTriangles(std::move(triangles));
    mesh->SetColors(std::move(colors));
    mesh->SetTexCoords(0, std::move(uvs));
    WriteMetadata();
    mesh->RecalculateBounds();
    if (Wireframe) {
        Wireframe->SetLineWidth(WireframeLineWidth);
        Wireframe->Init(builder, polygonsData, !createFrame);
    }
    return isRescaled ? std::optional(scaleFactor) : std::nullopt;
}

const PolygonsData& Puzzle::GetPolygonsData() {
    if (!polygonsData.empty()) return polygonsData;
    if (!Mesh()) Engine::Log::Error("Trying to postprocess empty mesh!");
    if (!mesh || mesh->VertexCount() == 0) return polygonsData;
    metadata = mesh->Normals();
    metadata.resize(mesh->VertexCount());
    auto colors = mesh->Colors();
    colors.resize(mesh->VertexCount(), Engine::Color::White);
    std::vector<float> fontScales;
    ComputeIncenters(mesh->Vertices(), nullptr, fontScales);
    CreatePolygonsData(mesh->Vertices(), colors, fontScales, nullptr, false);
    return polygonsData;
}

void Puzzle::Scale() {
    if (!Wireframe || !Wireframe->MeshRenderer()) return;
    if (auto shared = Wireframe->MeshRenderer()->SharedMaterial())
        shared->SetFloat("_FontScaleThreshold",
            NumbersFontManager::SmallestShown / NumbersFontManager::FontSize / GetTransform().LocalScale().x);
}

void Puzzle::MarkPolygon(int idx, float filled) {
    std::size_t first = static_cast<std::size_t>(idx) * 3, end = std::min(first + 3, metadata.size());
    for (std::size_t corner = first; corner < end; corner++) metadata[corner].z = filled;
}

void Puzzle::WriteMetadata() {
    if (mesh && !metadata.empty()) mesh->SetNormals(metadata);
}

void Puzzle::ShowProgress() {
    WriteMetadata();
    if (Wireframe && progress) Wireframe->HidePlaced(*progress);
}

void Puzzle::ApplyProgress(ProgressArray value) {
    if (!material || metadata.empty())
        return Engine::Log::Error("Puzzle: Do NOT call ApplyProgress before Postprocess!");
    progress = std::move(value);
    UpdateProgress();
}

void Puzzle::UpdateProgress() {
    if (MeshRenderer()) MeshRenderer()->SetEnabled(FilledPolygonsCount() > 0);
    if (metadata.empty()) return;
    for (int piece = 0; piece < PiecesCount(); piece++) MarkPolygon(piece, (*progress)[piece]);
    ShowProgress();
}

void Puzzle::ShowPolygon(int idx) {
    MarkPolygon(idx, (*progress)[idx]);
    ShowProgress();
}

void Puzzle::FillPolygon(int idx) {
    if (idx < 0 || idx >= PiecesCount()) return;
    (*progress)[idx] = 1;
    ShowPolygon(idx);
}

void Puzzle::HidePolygon(int idx) {
    MarkPolygon(idx, 0);
    WriteMetadata();
}

void Puzzle::Fill() {
    if (!progress) progress = std::make_shared<std::vector<float>>(Mesh() ? mesh->VertexCount() / 3 : 0);
    std::fill(progress->begin(), progress->end(), 1.0f);
    UpdateProgress();
}

static bool IsPlaced(const Puzzle& puzzle, const PolygonData& data) {
    return data.PolygonId < puzzle.PiecesCount() && IsPlaced((*puzzle.Progress())[data.PolygonId]);
}

float Puzzle::GetCurrentFragmentFillRate() const {
    int count = 0, placed = 0;
    for (const auto& data : polygonsData)
        if (data->LayerIndex == currentLayerIndex) {
            count++;
            placed += IsPlaced(*this, *data);
        }
    return count == 0 ? 0 : static_cast<float>(placed) / static_cast<float>(count) * 100;
}

bool Puzzle::IsLayerFilled(int layer) const {
    return std::none_of(polygonsData.begin(), polygonsData.end(),
        [&](const auto& data) { return data->LayerIndex == layer && !IsPlaced(*this, *data); });
}

int Puzzle::GetFilledLayersCount() const {
    return static_cast<int>(
        std::count_if(layersIdx.begin(), layersIdx.end(), [this](int layer) { return IsLayerFilled(layer); }));
}

void Puzzle::SetCurrentLayerIndex(int value) {
    if (value == currentLayerIndex) return;
    currentLayerIndex = value;
    if (!Wireframe) return;
    auto material = Wireframe->Material();
    material->SetFloat("_CurrentLayerIndex", static_cast<float>(value));
    auto appear = [material](float t) { material->SetFloat("_CurrentLayerShown", t); };
    appear(0);
    Engine::Tween::KillTarget(material.Get());
    Engine::Tween::Progress(appear, LayerFadeDuration).SetTarget(material);
}

void Puzzle::SetFontAlphaMultiplier(float value) {
    if (Engine::Approximately(value, fontAlphaMultiplier)) return;
    fontAlphaMultiplier = value;
    if (Wireframe) Wireframe->Material()->SetFloat("_FontAlphaMultiplier", value);
}

float Puzzle::MinFontScale() const {
    if (minFontScale < 0)
        throw Engine::InvalidOperationError(
            "Puzzle.MinFontScale: Trying to use non initialized puzzle. Call Postprocess first!");
    return minFontScale;
}

Ref<Engine::Material> Puzzle::Material() {
    if (!material) SetDefaultMaterial();
    return material;
}

void Puzzle::SetMaterial(Ref<Engine::Material> value) {
    material = value;
    if (MeshRenderer()) MeshRenderer()->SetSharedMaterial(value);
}

Ref<Engine::Material> Puzzle::DefaultMaterial() {
    static Ref<Engine::Material> cachedDefaultMaterial;
    if (!cachedDefaultMaterial) {
        auto storage = ContentStorage::Instance();
        auto original = storage ? storage->OriginalObjectByType(MaterialType::Puzzle).As<Engine::Material>()
                                : Ref<Engine::Material>();
        cachedDefaultMaterial = original ? ObjectCreator::Create(*original) : Engine::Make<Engine::Material>("Puzzle");
    }
    return cachedDefaultMaterial;
}

Ref<Engine::MeshRenderer> Puzzle::MeshRenderer() {
    return meshRenderer ? meshRenderer : meshRenderer = GetComponent<Engine::MeshRenderer>();
}

Vector2 Puzzle::GetIncenter(int idx) const {
    return incenters.empty() ? Vector2(0) : incenters[std::clamp(idx, 0, static_cast<int>(incenters.size()) - 1)];
}

Vector2 Puzzle::GetWorldIncenter(int idx) const {
    if (incenters.empty()) return {0, 0};
    return GetIncenter(idx) * Vector2(GetTransform().Scale()) + Vector2(GetTransform().Position());
}

void Puzzle::InvokeWave(int idx, float speed, float delay, std::function<void()> onEachFrame) {
    SetWaveCenter(idx);
    StopRoutine(wave);
    wave = StartRoutine(WaveAnimation(std::move(onEachFrame), speed, delay));
}

Engine::Routine Puzzle::WaveAnimation(std::function<void()> onEachFrame, float speed, float delay) {
    // All boards share the material, so a ring that is ended halfway must not stay in it.
    struct Ring {
        Ref<Engine::Material> material;
        ~Ring() { material->SetFloat("_Progress", 0); }
    } ring{Material()};
    co_await Engine::Seconds(delay);
    for (float t = 0; t < 1;) {
        ring.material->SetFloat("_Progress", t * WaveMax);
        t += Engine::Time::Delta() * 0.85f / std::max(speed, 1.0f);
        if (onEachFrame) onEachFrame();
        co_await Engine::NextFrame();
    }
}

void Puzzle::Update() {
    if (!GestureTarget || !puzzleShiftSettings) return;
    float speed = puzzleShiftSettings->maxShiftingSpeed, duration = puzzleShiftSettings->shiftAccelerationTime;
    auto accelerate = [&](int axis, float direction, float easeDuration) {
        shiftingTime[axis] = direction == 0 ? 0 : std::min(shiftingTime[axis] + Engine::Time::Delta(), duration);
        shifting[axis] = direction == 0 || easeDuration <= 0
            ? direction * speed
            : Ease::Sine::EaseIn(shiftingTime[axis], 0, direction * speed, easeDuration);
    };
    accelerate(0,
        HorizontaShift == Horizontal::Left        ? 1.0f
            : HorizontaShift == Horizontal::Right ? -1.0f
                                                  : 0.0f,
        duration);
    accelerate(1, VerticalShift == Vertical::Up ? -1.0f : VerticalShift == Vertical::Down ? 1.0f : 0.0f, 1);
    if (HorizontaShift == Horizontal::None && VerticalShift == Vertical::None) return;
    auto& transform = GetTransform();
    Vector3 way(shifting * (Engine::Time::Delta() * BoardLimits::UsualFrameRate), 0);
    transform.SetPosition(transform.Position() + transform.Rotation() * way);
    transform.SetLocalPosition({GestureTarget->GetClampedPosition(), 0});
}

}
