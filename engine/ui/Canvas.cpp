/*
 * Gathers the graphics below a canvas in drawing order and joins neighbours into shared meshes
 * where their textures, materials, clips and edges allow it. UpdateAll, hooked to the scene's
 * layout event, settles rectangles and layout and clears the collected mark of the enabled
 * canvases. The first Collect after that walks the objects, puts what it finds into one number and
 * rebuilds the batches when that number has changed; further calls reuse them. Elements, batches
 * and the number belong to the canvas, while the list of enabled canvases is shared.
 */
#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/device/Application.h"
#include "engine/graphics/Look.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Layout.h"

namespace Engine {

DESCRIBED(CanvasGroup)
DESCRIBED(RectMask)
DESCRIBED(Canvas)

namespace {

std::vector<Canvas*>& Enabled() {
    // Allocated once and never freed, so a canvas that is disabled while statics are being
    // destroyed still finds the list.
    static auto& enabled = *new std::vector<Canvas*>;
    return enabled;
}

std::uint64_t LookOf(const Canvas::Element& element) {
    element.graphic->GetMesh(); // may change the version
    return LookNumber()
        .Add(element.graphic->InstanceId())
        .Add(element.graphic->Version())
        .Add(element.graphic->GetTransform().Version())
        .Add(element.alpha)
        .Get();
}

// Tells the inside of a plain shape or a picture, if nothing can be seen through its colour.
void FindOpaque(DrawItem::Part& part, const Canvas::Element& element, const GraphicMesh& mesh, const Matrix& toWorld) {
    // The result is an axis-aligned rectangle, so a matrix that turns or shears in the plane is
    // refused.
    if (mesh.corners.size() != 4 || element.graphic->GetMaterial() || toWorld[0][1] != 0 || toWorld[1][0] != 0) return;
    const GraphicCorner& first = mesh.corners[0];
    bool isPicture{element.graphic->MainTexture()};
    for (const GraphicCorner& corner : mesh.corners)
        if (corner.kind.x != (isPicture ? 0 : 2) || corner.edge != Vector4(0) || corner.color.a * element.alpha < 1)
            return;
    float radius = isPicture ? 0 : first.kind.y;
    // Corners 0 and 2 lie opposite each other. A shape loses its radius on each side: a half size
    // of 50 by 20 with radius 8 leaves 42 by 12, which the rounding doesn't touch.
    Vector2 half = isPicture ? Vector2(mesh.corners[2].position - first.position) * 0.5f : first.halfSize - radius;
    if (half.x <= 0 || half.y <= 0) return;
    Vector3 middle = (first.position + mesh.corners[2].position) * 0.5f;
    Vector2 a(toWorld * Vector4(middle - Vector3(half, 0), 1)), b(toWorld * Vector4(middle + Vector3(half, 0), 1));
    // A negative scale swaps the two corners, hence the sorting.
    Vector2 low = glm::min(a, b), high = glm::max(a, b);
    part.opaque = {low.x, low.y, high.x - low.x, high.y - low.y};
    // The radius in world units: with half 42, radius 8 and scale 2 the width is 168, and 168 / 42
    // * 4 gives 16.
    part.arms = (high - low) / half * (0.5f * radius);
}

// Touch areas have no colour.
bool IsInvisible(const GraphicMesh& mesh) {
    // Also true for a mesh without corners. BuildBatches skips those, so OnlyColor can read the
    // first corner.
    return std::all_of(
        mesh.corners.begin(), mesh.corners.end(), [](const auto& corner) { return corner.color.a <= 0; });
}

// The colour of the whole mesh; invisible when there are several.
Color OnlyColor(const GraphicMesh& mesh) {
    for (const GraphicCorner& corner : mesh.corners)
        if (corner.color != mesh.corners[0].color) return {0, 0, 0, 0};
    return mesh.corners[0].color;
}

bool Covers(const Rect& outer, const Rect& inner) {
    return outer.x <= inner.x && outer.y <= inner.y && outer.XMax() >= inner.XMax() && outer.YMax() >= inner.YMax();
}

// Of the kind that fonts have, for the same reason as white's.
Ref<Texture> NoLetters() {
    static Ref<Texture> none = Make<Texture>(4, 4, TextureFormat::Alpha8);
    return none;
}

// A mesh in the making, put together from several elements.
struct JoinedMesh {
    std::vector<Vector3> positions;
    std::vector<Color> colors;
    std::vector<Vector2> places, kinds, sizes;
    std::vector<Vector4> edges;
    std::vector<int> triangles;

    // Answers the part of the world that the element covers.
    Rect Add(const GraphicMesh& mesh, const Matrix& toWorld, float alpha) {
        int first = static_cast<int>(positions.size());
        Vector2 low(1e30f), high(-1e30f);
        for (const GraphicCorner& corner : mesh.corners) {
            // Corners are stored in world space, which is why Collect hands the batch over with an
            // identity matrix.
            positions.push_back(Vector3(toWorld * Vector4(corner.position, 1)));
            low = glm::min(low, Vector2(positions.back()));
            high = glm::max(high, Vector2(positions.back()));
            colors.push_back({corner.color.r, corner.color.g, corner.color.b, corner.color.a * alpha});
            places.push_back(corner.place);
            kinds.push_back(corner.kind);
            sizes.push_back(corner.halfSize);
            edges.push_back(corner.edge);
        }
        // An element's indices count from its own first corner. With 4 corners already stored, its
        // triangle 0, 1, 2 becomes 4, 5, 6.
        for (int index : mesh.triangles) triangles.push_back(first + index);
        constexpr float smoothing = 2; // which reaches a little further
        low -= smoothing;
        high += smoothing;
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }

    // Callable on a temporary alone, because it empties the vectors.
    void MoveTo(Mesh& mesh) && {
        mesh.SetVertices(std::move(positions));
        mesh.SetColors(std::move(colors));
        mesh.SetTexCoords(0, std::move(places));
        mesh.SetTexCoords(1, std::move(kinds));
        mesh.SetTexCoords(2, std::move(sizes));
        mesh.SetTangents(std::move(edges));
        mesh.SetTriangles(std::move(triangles));
    }
};

Rect Intersection(const Rect& a, const Rect& b) {
    float left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
    // Rectangles that don't meet give a size of 0 instead of a negative one: spans 0 to 10 and 20
    // to 30 give max(0, 10 - 20). BuildBatches leaves out elements with such a clip.
    return {left, bottom, std::max(0.0f, std::min(a.XMax(), b.XMax()) - left),
        std::max(0.0f, std::min(a.YMax(), b.YMax()) - bottom)};
}

}

const std::vector<Canvas*>& Canvas::All() { return Enabled(); }

void Canvas::OnEnable() {
    Renderer::OnEnable();
    // The static runs its initializer once, so UpdateAll is hooked a single time however many
    // canvases are enabled.
    static const bool isHooked = [] {
        Scene::OnLayout += [] { UpdateAll(); };
        return true;
    }();
    (void)isHooked;
    Enabled().push_back(this);
    // OnDisable drops the batches, so the remembered state must go too, or an unchanged look would
    // leave the canvas without them.
    builtState = 0;
    isCollected = false;
    // A canvas below another one keeps its own rectangle, even when it has an order of its own.
    if (fitsScreen && !(Owner().Parent() && Owner().Parent()->GetComponentAbove<Canvas>())) {
        Listen(Application::OnScreenSizeChanged, &Canvas::FitScreen);
        FitScreen();
    }
}

void Canvas::OnDisable() {
    Renderer::OnDisable();
    std::erase(Enabled(), this);
    batches.clear();
    usedBatches = 0;
}

void Canvas::FitScreen() {
    RectTransform& rect = RectOf(*this);
    rect.SetPivot({0.5f, 0.5f});
    rect.SetSizeDelta(Application::ScreenSize());
}

void Canvas::UpdateAll() {
    for (Canvas* canvas : Enabled()) canvas->isCollected = false;
    RectTransform::TellChanges();
    Layout::RebuildMarked();
    // Told a second time, so that what the layout changed is known within the same update.
    RectTransform::TellChanges();
}

bool Canvas::IsOnItsOwn() const {
    if (hasOwnOrder || !Owner().Parent()) return true;
    return !Owner().Parent()->GetComponentAbove<Canvas>();
}

const std::vector<Canvas::Element>& Canvas::Elements() {
    // The member list is refilled on each call, so a reference from an earlier call shows the new
    // contents.
    elements.clear();
    Element inherited{nullptr, 1, true, {}};
    // Starts at the parent because CollectElements takes in the groups on the canvas's own object;
    // starting there would count them twice.
    for (const auto& group :
        Owner().Parent() ? Owner().Parent()->GetComponentsAbove<CanvasGroup>() : std::vector<Ref<CanvasGroup>>()) {
        if (!group->IsEnabled()) continue;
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
        if (auto* found = component->As<Graphic>()) {
            graphic = found;
        } else if (auto* group = component->As<CanvasGroup>()) {
            inherited.alpha *= group->Alpha();
            inherited.isTouchable &= group->BlocksTouches();
        } else if (auto* canvas = component->As<Canvas>()) {
            // A canvas that is on its own collects this branch itself. One that isn't is walked
            // through like a plain object.
            if (canvas != this && canvas->IsOnItsOwn()) return;
        } else if (component->As<RectMask>()) {
            isMask = true;
        }
    }
    // Added after the loop, so a group on the same object counts whatever the order of the
    // components, and before the mask is applied, so a mask clips the children but not the graphic
    // beside it.
    if (graphic) elements.push_back({graphic, inherited.alpha, inherited.isTouchable, inherited.clip});
    if (isMask) {
        auto corners = RectOf(object).WorldCorners();
        Vector2 low = glm::min(Vector2(corners[0]), Vector2(corners[2])),
                high = glm::max(Vector2(corners[0]), Vector2(corners[2]));
        Rect area{low.x, low.y, high.x - low.x, high.y - low.y};
        // Nested masks narrow each other. As `inherited` is a copy, neither clip nor alpha reaches
        // the object's siblings.
        inherited.clip = inherited.clip ? Intersection(*inherited.clip, area) : area;
    }
    // Parents come before their children and siblings keep their order, which makes this the order
    // of drawing.
    for (SceneObject* child : object.Children()) CollectElements(*child, inherited);
}

Bounds Canvas::WorldBounds() const {
    // Elements may stand anywhere; a canvas is always looked at.
    constexpr float far = 1e6f;
    return {{-far, -far, Owner().GetTransform().Position().z}, {far, far, Owner().GetTransform().Position().z}};
}

void Canvas::Collect(DrawList& list, const Camera&) {
    if (!IsOnItsOwn()) return;
    // With several cameras the walk is done for the first one; UpdateAll clears the mark again.
    if (!std::exchange(isCollected, true)) {
        Elements();
        LookNumber look;
        for (const Element& element : elements) {
            look.Add(LookOf(element));
            // LookOf leaves the clip out, so it is added here; otherwise a moved mask would keep
            // the old batches.
            if (element.clip) look.Add(*element.clip);
        }
        if (std::exchange(builtState, look.Get()) != look.Get()) BuildBatches();
    }
    for (std::size_t i = 0; i < usedBatches; i++) {
        const Batch& batch = batches[i];
        if (batch.material)
            list.Add(
                {batch.mesh.Get(), batch.material.Get(), &batch.values, Matrix(1), batch.clip, batch.parts}, *this);
    }
}

void Canvas::BuildBatches() {
    usedBatches = 0;
    JoinedMesh joined;
    std::vector<DrawItem::Part> parts;
    Ref<Material> custom;
    Ref<Texture> picture, letters;
    std::optional<Rect> clip;
    bool isHard = false;
    float shapes = 0; // how much the elements without a texture cover

    // Closes the batch under way, reusing a mesh from an earlier build when there is one. With
    // nothing gathered it does nothing, so it may be called before the first element.
    auto finish = [&] {
        if (joined.triangles.empty()) return;
        if (usedBatches == batches.size()) batches.push_back({Make<Mesh>()});
        Batch& batch = batches[usedBatches++];
        batch.clip = clip;
        batch.values.Clear();
        batch.parts = std::exchange(parts, {});
        if (custom) {
            batch.material = custom;
            batch.plain = {};
            if (picture) batch.values.Set("_MainTex", picture);
        } else {
            if (!batch.plain) batch.plain = Make<Material>("Interface");
            batch.material = batch.plain;
            batch.material->SetMainTexture(picture);
            batch.material->SetTexture("_FontTex", letters ? letters : NoLetters());
            batch.material->SetKeyword("SHAPES", !picture && !letters);
            batch.material->SetKeyword("HARD", isHard);
        }
        std::exchange(joined, {}).MoveTo(*batch.mesh);
        picture = letters = {};
        shapes = 0;
    };

    for (const Element& element : elements) {
        const GraphicMesh& mesh = element.graphic->GetMesh();
        if (mesh.triangles.empty() || element.alpha <= 0 || IsInvisible(mesh) ||
            (element.clip && (element.clip->width <= 0 || element.clip->height <= 0)))
            continue;
        Ref<Material> material = element.graphic->GetMaterial();
        Ref<Texture> newPicture = element.graphic->MainTexture();
        Ref<Font> font = element.graphic->GetFont();
        Ref<Texture> newLetters = font ? font->GetTexture() : Ref<Texture>();
        // A batch has room for one picture and one font texture, and an element that lacks either
        // fits beside them: a plate, an icon and its words go together, while an icon from another
        // texture starts anew. An element with a material of its own gets a batch to itself.
        bool fits = !material && !custom && clip == element.clip &&
            (!newPicture || !picture || newPicture == picture) && (!newLetters || !letters || newLetters == letters);
        // Shapes alone are drawn at half the cost, which pays for a batch of their own when they are large.
        constexpr float large = 100000;
        // The area includes the smoothing: a shape of 400 by 300 counts as 404 by 304, or 122816,
        // so words that follow it start a new batch.
        bool hasTexture = newPicture || newLetters, endsShapes = hasTexture && !picture && !letters && shapes > large;
        bool wantsSmoothing = element.graphic->HasHardEdges();
        // Must come before the assignments below, since finish still reads the values of the batch
        // it closes.
        if (!fits || endsShapes || wantsSmoothing != isHard) finish();
        isHard = wantsSmoothing;
        custom = material;
        clip = element.clip;
        if (newPicture) picture = newPicture;
        if (newLetters) letters = newLetters;

        const Matrix& toWorld = element.graphic->GetTransform().LocalToWorld();
        DrawItem::Part part{.look = LookOf(element), .isPicture = bool(newPicture)};
        FindOpaque(part, element, mesh, toWorld);
        // An opaque shape that covers all that the batch holds so far hides it, so the batch
        // starts again from this shape. Lower areas include the 2 units of smoothing, so a shape
        // of exactly the same size doesn't replace them.
        if (!parts.empty() && part.opaque.width > 0 && !newPicture &&
            std::all_of(
                parts.begin(), parts.end(), [&](const auto& lower) { return Covers(part.opaque, lower.area); })) {
            joined = {};
            parts.clear();
        }
        part.area = joined.Add(mesh, toWorld, element.alpha);
        if (!hasTexture) shapes += part.area.width * part.area.height;
        if (!newPicture) part.color = OnlyColor(mesh);
        // Taken after Add, so it is the end of the part's indices: two elements of 6 indices each
        // give 6 and 12.
        part.lastIndex = int(joined.triangles.size());
        parts.push_back(part);
    }
    // No further element comes to close the last batch.
    finish();
    // Those left over hold no textures.
    for (std::size_t i = usedBatches; i < batches.size(); i++) batches[i] = {batches[i].mesh};
}

}
