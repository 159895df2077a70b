#include "engine/graphics/Graphics.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <optional>
#include <span>
#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Device.h"
#include "engine/graphics/KeptPictures.h"
#include "engine/graphics/Look.h"
#include "engine/graphics/MeshMemory.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/SmoothLayer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace Engine {

namespace Device {
bool isRunning = false;
int targetWidth = 0, targetHeight = 0;
int meshUploads = 0, textureUploads = 0;
}

namespace {

struct Place {
    int queue, layer, order;
    float distance;
    auto operator<=>(const Place&) const = default;
};

// Pixels of a target.
struct Area {
    int left = 0, bottom = 0, right = 0, top = 0;
    bool IsEmpty() const { return left >= right || bottom >= top; }
    bool Meets(const Area& other) const { return !Common(other).IsEmpty(); }
    Area Common(const Area& other) const {
        return {std::max(left, other.left), std::max(bottom, other.bottom), std::min(right, other.right),
            std::min(top, other.top)};
    }
    bool Contains(const Area& other) const {
        return left <= other.left && bottom <= other.bottom && right >= other.right && top >= other.top;
    }
    void Include(const Area& other) {
        if (other.IsEmpty()) return;
        if (IsEmpty()) return void(*this = other);
        *this = {std::min(left, other.left), std::min(bottom, other.bottom), std::max(right, other.right),
            std::max(top, other.top)};
    }
};

struct Listed {
    Place outer, inner; // of the sorting group, if there is one, and inside it
    int group;
    std::size_t number;
    DrawItem item;
    Area area;    // that it may cover
    Area visible; // outside of which nothing of it is shown
};

// One thing that was drawn: equal numbers are the same picture.
struct Look {
    std::uint64_t number;
    Area area;
};

class CameraList final : public DrawList {
public:
    CameraList(const Camera& camera, const Rect& view) : camera(camera), toClip(camera.ViewProjection()), view(view) {}

    void Collect(Camera& from) {
        for (Renderer* renderer : std::vector(Renderer::All())) {
            try {
                if (Begin(*renderer)) renderer->Collect(*this, from);
            } catch (...) {
                Log::Exception(std::current_exception(), renderer->Name());
            }
        }
        std::sort(items.begin(), items.end(), [](const Listed& a, const Listed& b) {
            return std::tie(a.outer, a.group, a.inner, a.number) < std::tie(b.outer, b.group, b.inner, b.number);
        });
    }

    void Add(const DrawItem& item, const Renderer&) override {
        if (item.mesh->Triangles().empty() && IsReadable(*item.mesh)) return;
        inner.queue = item.material->Queue();
        outer.queue = group ? 3000 : inner.queue;
        Area visible = item.clip ? Whole().Common(ToPixels(*item.clip)) : Whole(), area;
        for (const DrawItem::Part& part : item.parts) area.Include(ToPixels(part.area));
        if (item.parts.empty()) area = rendererArea;
        items.push_back({outer, inner, group, items.size(), item, area.Common(visible), visible});
    }

    const std::vector<Listed>& Items() const { return items; }
    const Matrix& ToClip() const { return toClip; }
    Area Whole() const {
        return {int(view.x), int(view.y), int(view.x) + int(view.width), int(view.y) + int(view.height)};
    }
    // The part of the target that a rectangle of the world covers.
    Area ToPixels(const Rect& area) const {
        Vector2 low = ToTarget({area.x, area.y}), high = ToTarget({area.XMax(), area.YMax()});
        return {int(std::round(low.x)), int(std::round(low.y)), int(std::round(high.x)), int(std::round(high.y))};
    }
    // The pixels that it covers wholly.
    Area ToWholePixels(const Rect& area) const {
        constexpr float tiny = 0.01f;
        Vector2 low = glm::ceil(ToTarget({area.x, area.y}) - tiny),
                high = glm::floor(ToTarget({area.XMax(), area.YMax()}) + tiny);
        return {int(low.x), int(low.y), int(high.x), int(high.y)};
    }

private:
    Vector2 ToTarget(Vector2 point) const {
        Vector4 place = toClip * Vector4(point, 0, 1);
        return InView(Vector2(place) / place.w);
    }
    Vector2 InView(Vector2 clip) const {
        return Vector2(view.x, view.y) + (glm::clamp(clip, -1.0f, 1.0f) + 1.0f) / 2.0f * view.Size();
    }

    // Fills what all of the renderer's items share.
    bool Begin(const Renderer& renderer) {
        if (!(camera.CullingMask() >> renderer.Owner().Layer() & 1)) return false;
        Bounds bounds = renderer.WorldBounds();
        if (!IsSeen(bounds)) return false;
        inner = {0, renderer.SortingLayer(), renderer.SortingOrder(), -DistanceOf(bounds.Center())};
        outer = inner;
        group = 0;
        if (auto found = renderer.Owner().GetComponentAbove<SortingGroup>(); found && found->IsEnabled()) {
            group = found->InstanceId();
            outer = {0, found->SortingLayer(), found->SortingOrder(), -DistanceOf(found->GetTransform().Position())};
        }
        return true;
    }

    float DistanceOf(Vector3 point) const {
        return (glm::inverse(camera.GetTransform().Rotation()) * (point - camera.GetTransform().Position())).z;
    }

    bool IsSeen(const Bounds& bounds) {
        // Everything beside one of the frustum's sides is invisible.
        Vector4 corners[8];
        for (int i = 0; i < 8; i++)
            corners[i] = toClip *
                Vector4(i & 1 ? bounds.max.x : bounds.min.x, i & 2 ? bounds.max.y : bounds.min.y,
                    i & 4 ? bounds.max.z : bounds.min.z, 1);
        for (int axis = 0; axis < 3; axis++)
            for (float side : {-1.0f, 1.0f})
                if (std::all_of(corners, corners + 8, [&](Vector4 corner) { return corner[axis] * side > corner.w; }))
                    return false;
        rendererArea = Whole();
        if (std::any_of(corners, corners + 8, [](Vector4 corner) { return corner.w <= 0; })) return true;
        Vector2 low(1), high(-1);
        for (Vector4 corner : corners)
            low = glm::min(low, Vector2(corner) / corner.w), high = glm::max(high, Vector2(corner) / corner.w);
        // Some shaders move corners a little.
        const int margin = 2 + int(view.height) / 32;
        low = InView(low), high = InView(high);
        rendererArea = rendererArea.Common(
            {int(low.x) - margin, int(low.y) - margin, int(high.x) + 1 + margin, int(high.y) + 1 + margin});
        return true;
    }

    const Camera& camera;
    Matrix toClip;
    Rect view;
    std::vector<Listed> items;
    Place outer{}, inner{};
    int group = 0;
    Area rendererArea;
};

int screenWidth = 1080, screenHeight = 1920;
Ref<RenderTexture> screen;
Graphics::Statistics lastFrame;

Ref<RenderTexture> Screen() {
    if (!screen || screen->Width() != screenWidth || screen->Height() != screenHeight) {
        DestroyNow(screen);
        screen = Make<RenderTexture>(screenWidth, screenHeight);
    }
    return screen;
}

void SetBlend(BlendMode mode) {
    if (mode == BlendMode::None) return glDisable(GL_BLEND);
    glEnable(GL_BLEND);
    GLenum source = mode == BlendMode::Premultiplied ? GL_ONE : GL_SRC_ALPHA;
    GLenum target = mode == BlendMode::Additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA;
    glBlendFuncSeparate(source, target, mode == BlendMode::Additive ? GL_ZERO : GL_ONE,
        mode == BlendMode::Additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
}

void DrawMesh(const Mesh& mesh, const Matrix& toClip, const Matrix& matrix, const Material& material,
    const ShaderValueSet* values, int firstIndex = 0) {
    ShaderProgram* program = Device::Prepare(material);
    if (!program) return;
    SetBlend(material.GetShader()->Blend());
    Device::Use(*program, material, values, toClip, matrix);
    int count = Device::Bind(mesh);
    if (count <= firstIndex) return;
    glDrawElements(GL_TRIANGLES, count - firstIndex, GL_UNSIGNED_INT,
        reinterpret_cast<const void*>(std::size_t(firstIndex) * sizeof(GLuint)));
}

Ref<RenderTexture> TargetOf(const Camera& camera) { return camera.Target() ? camera.Target() : Screen(); }

Rect ViewOf(const Camera& camera, const RenderTexture& target) {
    Rect part = camera.Viewport();
    Vector2 size(target.Width(), target.Height());
    return {part.x * size.x, part.y * size.y, part.width * size.x, part.height * size.y};
}

// Two triangles over everything.
Ref<Mesh> WholeTarget() {
    static Ref<Mesh> quad;
    if (quad) return quad;
    quad = Make<Mesh>();
    quad->SetVertices({{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}});
    quad->SetTexCoords(0, {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    quad->SetTriangles({0, 1, 2, 0, 2, 3});
    return quad;
}

void Fill(Color color) {
    static Ref<Material> fill = Make<Material>("Fill");
    fill->SetMainColor(color);
    DrawMesh(*WholeTarget(), Matrix(1), Matrix(1), *fill, nullptr);
}

SmoothLayer layer;

// Pixels are drawn in squares of four, which must stay the same ones.
int StripHeight(const RenderTexture& target) { return (target.Height() / 4 + 2) & ~1; }

// The first smooth edges take the driver long, so it gets ready for them while a picture stands still.
void PrepareLayer(const RenderTexture& target) {
    static bool isReady = false;
    if (std::exchange(isReady, true)) return;
    layer.Begin(target.Width(), StripHeight(target));
    layer.Clear();
    layer.End(target.Width(), StripHeight(target));
    glDisable(GL_SCISSOR_TEST);
}

// Draws what a camera sees of a part of its target, which is bound.
class PartDrawing {
public:
    PartDrawing(RenderTexture& target, const Camera& camera, const CameraList& list, const Rect& view, const Area& part)
        : target(target), camera(camera), list(list), view(view), part(part) {}

    void Run() {
        SetView({view.x, view.y});
        glEnable(GL_SCISSOR_TEST);
        ChooseSeen();
        for (std::size_t i = 0; i < seen.size();) {
            if (!IsSmoothed(*seen[i])) {
                Draw(*seen[i++]);
            } else if (MovesWhole(*seen[i])) {
                DrawKept(*seen[i++]);
            } else {
                // All that follow each other share a layer.
                std::size_t first = i;
                while (i < seen.size() && IsSmoothed(*seen[i]) && !MovesWhole(*seen[i])) i++;
                DrawSmoothed({&seen[first], i - first});
            }
        }
        glDisable(GL_SCISSOR_TEST);
    }

private:
    void ChooseSeen() {
        std::optional<Color> ground;
        if (camera.Clears() == ClearMode::Color) ground = camera.ClearColor();
        for (const Listed& listed : list.Items()) {
            if (!listed.area.Meets(part)) continue;
            // What lies under something opaque needs no drawing, and a plain colour none of its shape.
            for (const DrawItem::Part& covering : listed.item.parts)
                if (covering.opaque.width > 0 &&
                    list.ToWholePixels(covering.opaque).Common(listed.area).Contains(part)) {
                    seen.clear(), ground = {}, firstIndex = 0;
                    if (covering.color.a > 0) ground = covering.color, firstIndex = covering.lastIndex;
                }
            seen.push_back(&listed);
        }
        SetScissor(part);
        if (ground) Fill(*ground);
    }

    bool IsSmoothed(const Listed& listed) const {
        ShaderProgram* program = Device::Prepare(*listed.item.material);
        return program && program->hasHardEdges && &target == screen.Get() &&
            listed.item.material->GetShader()->Blend() != BlendMode::None;
    }

    void Draw(const Listed& listed) {
        SetScissor(listed.area.Common(part));
        DrawMesh(*listed.item.mesh, list.ToClip(), listed.item.matrix, *listed.item.material, listed.item.values,
            &listed == seen.front() ? firstIndex : 0);
    }

    void DrawSmoothed(std::span<const Listed* const> together) {
        Area area;
        for (const Listed* listed : together) area.Include(listed->area.Common(part));
        DrawStrips(target, area, {view.x, view.y}, [&] {
            for (const Listed* listed : together) Draw(*listed);
        });
    }

    // Draws an area with several samples a pixel and lays the result over the same area of a target.
    void DrawStrips(RenderTexture& into, const Area& area, Vector2 viewCorner, const std::function<void()>& draw) {
        int height = StripHeight(target);
        for (int row = area.bottom & ~1; row < area.top; row += height) {
            Area strip{area.left, std::max(row, area.bottom), area.right, std::min(row + height, area.top)};
            layer.Begin(target.Width(), height);
            origin = {strip.left & ~1, row};
            SetView(viewCorner);
            layer.Clear();
            SetScissor(strip);
            draw();
            Ref<Texture> sheet = layer.End(strip.right - origin.x, strip.top - origin.y);
            Lay(into, sheet, std::exchange(origin, {0, 0}), strip);
        }
    }

    // A picture that is drawn once and then only laid where it belongs, at whole pixels.
    bool MovesWhole(const Listed& listed) const {
        return Device::Prepare(*listed.item.material)->movesWhole && camera.IsOrthographic();
    }
    void DrawKept(const Listed& listed) {
        const DrawItem& item = listed.item;
        Matrix toClip = list.ToClip() * item.matrix;
        const Bounds& bounds = item.mesh->GetBounds();
        Vector2 low(1e9f), high(-1e9f), half = view.Size() * 0.5f;
        for (Vector2 corner : {Vector2(bounds.min), Vector2(bounds.max), Vector2(bounds.min.x, bounds.max.y),
                 Vector2(bounds.max.x, bounds.min.y)}) {
            Vector2 place = (Vector2(toClip * Vector4(corner, 0, 1)) + 1.0f) * half;
            low = glm::min(low, place), high = glm::max(high, place);
        }
        Vector2 size = glm::ceil(high - low - 0.01f) + 2.0f, corner = glm::round(low) - 1.0f;
        if (size.x > float(target.Width()) || size.y > float(target.Height())) return DrawSmoothed(std::array{&listed});

        LookNumber look;
        look.Add(size).Add(Vector2(toClip[0]) * half).Add(Vector2(toClip[1]) * half);
        look.Add(item.mesh->InstanceId()).Add(item.mesh->Version());
        Device::Look(*item.material, item.values, [&](const auto& value) { look.Add(value); });
        static KeptPictures kept;
        Ref<Texture> picture = kept.Find(look.Get());
        if (!picture) {
            auto drawn = Make<RenderTexture>(int(size.x), int(size.y));
            Matrix moved = list.ToClip();
            moved[3] += Vector4((1.0f - low) / half, 0, 0);
            DrawStrips(*drawn, {0, 0, int(size.x), int(size.y)}, {0, 0},
                [&] { DrawMesh(*item.mesh, moved, item.matrix, *item.material, item.values); });
            kept.Keep(look.Get(), picture = drawn, 2 * target.Width() * target.Height());
        }
        corner += Vector2(view.x, view.y);
        Area area{int(corner.x), int(corner.y), int(corner.x + size.x), int(corner.y + size.y)};
        Lay(target, picture, corner, area.Common(listed.visible).Common(part));
    }

    // Lays pixels over those of a target.
    void Lay(RenderTexture& into, const Ref<Texture>& picture, Vector2 corner, const Area& area) {
        static Ref<Material> over = Make<Material>("Layer");
        over->SetMainTexture(picture);
        over->SetVector("_Corner", {corner, 0, 0});
        into.Bind();
        glViewport(0, 0, into.Width(), into.Height());
        SetScissor(area);
        DrawMesh(*WholeTarget(), Matrix(1), Matrix(1), *over, nullptr);
        SetView({view.x, view.y});
    }

    void SetView(Vector2 corner) {
        glViewport(int(corner.x) - origin.x, int(corner.y) - origin.y, int(view.width), int(view.height));
    }
    void SetScissor(const Area& area) {
        glScissor(area.left - origin.x, area.bottom - origin.y, std::max(area.right - area.left, 0),
            std::max(area.top - area.bottom, 0));
    }

    RenderTexture& target;
    const Camera& camera;
    const CameraList& list;
    const Rect& view;
    Area part;
    glm::ivec2 origin{0}; // where the lower left corner of what is drawn on lies in the target
    std::vector<const Listed*> seen;
    int firstIndex = 0; // of the lowest thing, without the plain colour at its bottom
};

// Everything that a camera's picture depends on, thing by thing.
void AddLooks(const Camera& camera, const CameraList& list, std::vector<Look>& looks) {
    Area whole = list.Whole();
    if (camera.Clears() == ClearMode::Color)
        looks.push_back({LookNumber().Add(whole).Add(camera.ClearColor()).Get(), whole});
    for (const Listed& listed : list.Items()) {
        const DrawItem& item = listed.item;
        LookNumber look;
        look.Add(whole).Add(list.ToClip()).Add(item.matrix);
        Device::Look(*item.material, item.values, [&](const auto& value) { look.Add(value); });
        if (item.clip) look.Add(listed.visible);
        for (const DrawItem::Part& part : item.parts) {
            Area area = list.ToPixels(part.area).Common(listed.visible);
            if (!area.IsEmpty()) looks.push_back({LookNumber(look).Add(part.look).Get(), area});
        }
        if (item.parts.empty())
            looks.push_back({look.Add(item.mesh->InstanceId()).Add(item.mesh->Version()).Get(), listed.area});
    }
}

// Where two pictures differ. Things that keep their order among each other stay as they are.
Area Difference(const std::vector<Look>& before, const std::vector<Look>& now) {
    Area difference;
    std::size_t start = 0, reached = 0;
    while (start < std::min(before.size(), now.size()) && before[start].number == now[start].number) start++;
    if (start == before.size() && start == now.size()) return difference;
    std::unordered_multimap<std::uint64_t, std::size_t> places;
    for (std::size_t i = start; i < before.size(); i++) places.emplace(before[i].number, i);
    std::vector<char> stays(before.size());
    reached = start;
    for (std::size_t i = start; i < now.size(); i++) {
        std::size_t place = before.size();
        for (auto [found, end] = places.equal_range(now[i].number); found != end; ++found)
            if (found->second >= reached) place = std::min(place, found->second);
        if (place < before.size())
            stays[place] = true, reached = place + 1;
        else
            difference.Include(now[i].area);
    }
    for (std::size_t i = start; i < before.size(); i++)
        if (!stays[i]) difference.Include(before[i].area);
    return difference;
}

// What a target shows, as the frames have drawn it.
struct Shown {
    std::vector<Look> looks;
    int version = -1; // of the target, after that
};
std::unordered_map<int, Shown> shown;
Area unpresented; // what has changed on the screen since the window showed it

// Brings what is drawn in a target through a material.
void Apply(const Material& filter, RenderTexture& target) {
    static Ref<Material> plain = Make<Material>("Copy");
    static Ref<RenderTexture> before;
    if (!before || before->Width() != target.Width() || before->Height() != target.Height())
        before = Make<RenderTexture>(target.Width(), target.Height());
    Graphics::Blit(&target, before, *plain);
    Graphics::Blit(before, &target, filter);
}

// Brings a target up to date, which costs nothing when it shows the same as before.
void DrawTarget(RenderTexture& target, const std::vector<Camera*>& cameras) {
    std::vector<CameraList> lists;
    std::vector<Look> looks;
    for (Camera* camera : cameras) {
        lists.emplace_back(*camera, ViewOf(*camera, target)).Collect(*camera);
        AddLooks(*camera, lists.back(), looks);
        lastFrame.drawCalls += int(lists.back().Items().size());
    }
    Shown& before = shown[target.InstanceId()];
    Area changed{0, 0, target.Width(), target.Height()};
    if (before.version == target.ContentVersion()) changed = changed.Common(Difference(before.looks, looks));
    before.looks = std::move(looks);
    if (changed.IsEmpty()) return PrepareLayer(target);
    bool isFiltered = std::any_of(cameras.begin(), cameras.end(), [](Camera* camera) { return camera->Filter(); });
    if (isFiltered) changed = {0, 0, target.Width(), target.Height()};
    if (&target == screen.Get()) unpresented.Include(changed);
    target.Bind();
    for (std::size_t i = 0; i < cameras.size(); i++)
        if (Area part = changed.Common(lists[i].Whole()); !part.IsEmpty())
            PartDrawing(target, *cameras[i], lists[i], ViewOf(*cameras[i], target), part).Run();
    for (Camera* camera : cameras)
        if (camera->Filter()) Apply(*camera->Filter(), target);
    before.version = target.ContentVersion();
}

}

void Camera::Render() {
    if (!Device::isRunning || HasLostTarget()) return;
    RenderTexture& into = *TargetOf(*this);
    Rect view = ViewOf(*this, into);
    CameraList list(*this, view);
    list.Collect(*this);
    into.Bind();
    PartDrawing(into, *this, list, view, list.Whole()).Run();
}

static bool drawsFrames = true;

namespace Graphics {

void Start() {
    if (std::exchange(Device::isRunning, true)) return;
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    static bool isHooked = false;
    if (!std::exchange(isHooked, true))
        Scene::OnDraw += [] {
            if (drawsFrames) DrawFrame();
        };
}

bool IsRunning() { return Device::isRunning; }

void SetDrawsFrames(bool value) { drawsFrames = value; }

void DrawFrame() {
    if (!Device::isRunning) return;
    lastFrame = {};
    Device::meshUploads = Device::textureUploads = 0;
    auto cameras = Camera::All();
    std::erase_if(cameras, [](const Camera* camera) { return camera->HasLostTarget(); });
    // Textures first, since the screen may show them.
    std::stable_sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) {
        return std::pair(!a->Target(), a->Depth()) < std::pair(!b->Target(), b->Depth());
    });
    std::unordered_map<int, Shown> known;
    while (!cameras.empty()) {
        Ref<RenderTexture> target = TargetOf(*cameras.front());
        auto others = std::stable_partition(
            cameras.begin(), cameras.end(), [&](const Camera* camera) { return TargetOf(*camera) == target; });
        DrawTarget(*target, {cameras.begin(), others});
        known[target.InstanceId()] = std::move(shown[target.InstanceId()]);
        cameras.erase(cameras.begin(), others);
    }
    shown = std::move(known);
    lastFrame.meshUploads = Device::meshUploads, lastFrame.textureUploads = Device::textureUploads;
}

int ScreenVersion() { return Device::isRunning ? Screen()->ContentVersion() : 0; }

const Statistics& LastFrame() { return lastFrame; }

void SetScreenPixels(int width, int height) { screenWidth = std::max(width, 1), screenHeight = std::max(height, 1); }
Vector2 ScreenPixels() { return {screenWidth, screenHeight}; }

void Present(int windowWidth, int windowHeight, bool isOldPictureThere) {
    if (!Device::isRunning) return;
    static Ref<Material> plain = Make<Material>("Copy");
    Area changed = std::exchange(unpresented, {});
    bool isPart = isOldPictureThere && shown[Screen()->InstanceId()].version == Screen()->ContentVersion();
    Screen()->NativeHandle(); // smoothed before the window's buffer is bound
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, windowWidth, windowHeight);
    plain->SetMainTexture(Screen());
    Vector2 window(windowWidth, windowHeight), size(screenWidth, screenHeight);
    float scale = std::min(window.x / size.x, window.y / size.y);
    if (isPart) {
        // Neighbours shine through where the sizes differ.
        Vector2 corner = (window - size * scale) * 0.5f, low = Vector2(changed.left, changed.bottom) * scale + corner,
                high = Vector2(changed.right, changed.top) * scale + corner;
        low = glm::floor(low - scale), high = glm::ceil(high + scale);
        glEnable(GL_SCISSOR_TEST);
        glScissor(int(low.x), int(low.y), int(high.x - low.x), int(high.y - low.y));
    }
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    Matrix fit(1);
    fit[0][0] = scale * size.x / window.x, fit[1][1] = scale * size.y / window.y;
    DrawMesh(*WholeTarget(), fit, Matrix(1), *plain, nullptr);
    glDisable(GL_SCISSOR_TEST);
}

Ref<Texture> Screenshot() {
    auto texture = Make<Texture>(screenWidth, screenHeight);
    auto before = RenderTexture::SetActive(Screen());
    RenderTexture::ReadPixels(*texture, 0, 0, screenWidth, screenHeight);
    RenderTexture::SetActive(before);
    return texture;
}

void DrawNow(const Mesh& mesh, const Matrix& worldToClip, const Matrix& matrix, const Material& material,
    const ShaderValueSet* values) {
    if (!Device::isRunning) return;
    (RenderTexture::Active() ? RenderTexture::Active() : Screen())->Bind();
    glViewport(0, 0, Device::targetWidth, Device::targetHeight);
    DrawMesh(mesh, worldToClip, matrix, material, values);
}

void Clear(Color color) {
    if (!Device::isRunning) return;
    (RenderTexture::Active() ? RenderTexture::Active() : Screen())->Bind();
    glClearColor(color.r, color.g, color.b, color.a);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Blit(Ref<Texture> source, Ref<RenderTexture> target, const Material& material) {
    if (!Device::isRunning) return;
    auto before = RenderTexture::SetActive(target);
    ShaderValueSet values;
    values.Set("_MainTex", source);
    DrawNow(*WholeTarget(), Matrix(1), Matrix(1), material, &values);
    RenderTexture::SetActive(before);
}

}

}
