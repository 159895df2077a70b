#include "engine/ui/Canvas.h"

#include <algorithm>
#include <bit>

#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Layout.h"

namespace Engine {

DESCRIBED(CanvasGroup)
DESCRIBED(RectMask)
DESCRIBED(Canvas)

namespace {

std::vector<Canvas*>& Enabled() {
    static auto& enabled = *new std::vector<Canvas*>;
    return enabled;
}

// Numbers what the elements look like; two equal ones need no new meshes.
class Fingerprint {
public:
    void Add(std::uint64_t value) {
        sum = (sum ^ value) * 0x9E3779B97F4A7C15;
        sum ^= sum >> 29;
    }
    void Add(float value) { Add(std::uint64_t(std::bit_cast<std::uint32_t>(value))); }
    std::uint64_t Sum() const { return sum; }

private:
    std::uint64_t sum = 0x243F6A8885A308D3;
};

Rect Intersection(const Rect& a, const Rect& b) {
    float left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
    return {left, bottom, std::max(0.0f, std::min(a.XMax(), b.XMax()) - left),
        std::max(0.0f, std::min(a.YMax(), b.YMax()) - bottom)};
}

}

const std::vector<Canvas*>& Canvas::All() { return Enabled(); }

void Canvas::OnEnable() {
    Renderer::OnEnable();
    static const bool isHooked = [] {
        Scene::OnLayout += [] { UpdateAll(); };
        return true;
    }();
    (void)isHooked;
    Enabled().push_back(this);
    builtState = 0;
    if (fitsScreen && !(Owner().Parent() && Owner().Parent()->GetComponentAbove<Canvas>())) {
        Listen(Application::OnScreenSizeChanged, &Canvas::FitScreen);
        FitScreen();
    }
}

void Canvas::OnDisable() {
    Renderer::OnDisable();
    std::erase(Enabled(), this);
}

void Canvas::OnDestroy() {
    for (const Batch& batch : std::exchange(batches, {})) Destroy(batch.mesh), Destroy(batch.plain);
    usedBatches = 0;
}

void Canvas::FitScreen() {
    RectTransform& rect = RectOf(*this);
    rect.SetPivot({0.5f, 0.5f});
    rect.SetSizeDelta(Application::ScreenSize());
}

void Canvas::UpdateAll() {
    RectTransform::TellChanges();
    Layout::RebuildMarked();
    RectTransform::TellChanges();
}

bool Canvas::IsOnItsOwn() const {
    if (hasOwnOrder || !Owner().Parent()) return true;
    return !Owner().Parent()->GetComponentAbove<Canvas>();
}

const std::vector<Canvas::Element>& Canvas::Elements() {
    elements.clear();
    Element inherited{nullptr, 1, true, {}};
    for (const auto& group :
        Owner().Parent() ? Owner().Parent()->GetComponentsAbove<CanvasGroup>() : std::vector<Ref<CanvasGroup>>()) {
        inherited.alpha *= group->Alpha();
        inherited.isTouchable &= group->BlocksTouches();
    }
    CollectElements(Owner(), inherited);
    return elements;
}

void Canvas::CollectElements(SceneObject& object, Element inherited) {
    if (!object.IsActive() || !object.IsAlive()) return;
    Graphic* graphic = nullptr;
    bool isMask = false;
    for (const auto& component : object.Components()) {
        if (!component->IsActiveAndEnabled() || !component->IsAlive()) continue;
        if (auto* found = dynamic_cast<Graphic*>(component.get())) {
            graphic = found;
        } else if (auto* group = dynamic_cast<CanvasGroup*>(component.get())) {
            inherited.alpha *= group->Alpha();
            inherited.isTouchable &= group->BlocksTouches();
        } else if (auto* canvas = dynamic_cast<Canvas*>(component.get())) {
            if (canvas != this && canvas->IsOnItsOwn()) return;
        } else if (dynamic_cast<RectMask*>(component.get())) {
            isMask = true;
        }
    }
    if (graphic) elements.push_back({graphic, inherited.alpha, inherited.isTouchable, inherited.clip});
    if (isMask) {
        auto corners = RectOf(object).WorldCorners();
        Vector2 low = glm::min(Vector2(corners[0]), Vector2(corners[2])),
                high = glm::max(Vector2(corners[0]), Vector2(corners[2]));
        Rect area{low.x, low.y, high.x - low.x, high.y - low.y};
        inherited.clip = inherited.clip ? Intersection(*inherited.clip, area) : area;
    }
    for (SceneObject* child : object.Children()) CollectElements(*child, inherited);
}

Bounds Canvas::WorldBounds() const {
    // Elements may stand anywhere; a canvas is always looked at.
    constexpr float far = 1e6f;
    return {{-far, -far, Owner().GetTransform().Position().z}, {far, far, Owner().GetTransform().Position().z}};
}

void Canvas::Collect(DrawList& list, const Camera&) {
    if (!IsOnItsOwn()) return;
    if (collectedFrame != Time::Frame()) {
        collectedFrame = Time::Frame();
        Elements();
        Fingerprint state;
        for (const Element& element : elements) {
            element.graphic->GetMesh(); // may change the version
            state.Add(std::uint64_t(element.graphic->InstanceId()));
            state.Add(std::uint64_t(element.graphic->Version()));
            state.Add(std::uint64_t(element.graphic->GetTransform().Version()));
            state.Add(element.alpha);
            if (element.clip)
                state.Add(element.clip->x), state.Add(element.clip->y), state.Add(element.clip->width),
                    state.Add(element.clip->height);
        }
        if (std::exchange(builtState, state.Sum()) != state.Sum()) BuildBatches();
    }
    for (std::size_t i = 0; i < usedBatches; i++) {
        const Batch& batch = batches[i];
        if (batch.material) list.Add({batch.mesh.Get(), batch.material.Get(), nullptr, Matrix(1), batch.clip}, *this);
    }
}

void Canvas::BuildBatches() {
    usedBatches = 0;
    std::vector<Vector3> positions;
    std::vector<Color> colors;
    std::vector<Vector2> places, kinds, sizes;
    std::vector<Vector4> edges;
    std::vector<int> triangles;
    Ref<Material> custom;
    Ref<Texture> picture, letters;
    std::optional<Rect> clip;

    auto finish = [&] {
        if (triangles.empty()) return;
        if (usedBatches == batches.size()) batches.push_back({Make<Mesh>(), {}, {}, {}});
        Batch& batch = batches[usedBatches++];
        batch.clip = clip;
        if (custom) {
            batch.material = custom;
            if (picture) custom->SetMainTexture(picture);
        } else {
            if (!batch.plain) batch.plain = Make<Material>("Interface");
            batch.material = batch.plain;
            batch.material->SetMainTexture(picture);
            batch.material->SetTexture("_FontTex", letters);
        }
        batch.mesh->SetVertices(std::exchange(positions, {}));
        batch.mesh->SetColors(std::exchange(colors, {}));
        batch.mesh->SetTexCoords(0, std::exchange(places, {}));
        batch.mesh->SetTexCoords(1, std::exchange(kinds, {}));
        batch.mesh->SetTexCoords(2, std::exchange(sizes, {}));
        batch.mesh->SetTangents(std::exchange(edges, {}));
        batch.mesh->SetTriangles(std::exchange(triangles, {}));
        picture = letters = {};
    };

    for (const Element& element : elements) {
        const GraphicMesh& mesh = element.graphic->GetMesh();
        if (mesh.triangles.empty() || element.alpha <= 0 ||
            (element.clip && (element.clip->width <= 0 || element.clip->height <= 0)))
            continue;
        Ref<Material> material = element.graphic->GetMaterial();
        Ref<Texture> newPicture = element.graphic->MainTexture();
        Ref<Font> font = element.graphic->GetFont();
        Ref<Texture> newLetters = font ? font->GetTexture() : Ref<Texture>();
        bool fits = !material && !custom && clip == element.clip &&
            (!newPicture || !picture || newPicture == picture) && (!newLetters || !letters || newLetters == letters);
        if (!fits) finish();
        custom = material;
        clip = element.clip;
        if (newPicture) picture = newPicture;
        if (newLetters) letters = newLetters;

        const Matrix& toWorld = element.graphic->GetTransform().LocalToWorld();
        int first = static_cast<int>(positions.size());
        for (const GraphicCorner& corner : mesh.corners) {
            positions.push_back(Vector3(toWorld * Vector4(corner.position, 1)));
            colors.push_back({corner.color.r, corner.color.g, corner.color.b, corner.color.a * element.alpha});
            places.push_back(corner.place);
            kinds.push_back(corner.kind);
            sizes.push_back(corner.halfSize);
            edges.push_back(corner.edge);
        }
        for (int index : mesh.triangles) triangles.push_back(first + index);
    }
    finish();
}

}
