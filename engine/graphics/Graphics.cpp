#include "engine/graphics/Graphics.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Device.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace Engine {

namespace Device {
bool isRunning = false;
int targetWidth = 0, targetHeight = 0;
int drawCalls = 0, meshUploads = 0, textureUploads = 0;
}

namespace {

struct Place {
    int queue, layer, order;
    float distance;
    auto operator<=>(const Place&) const = default;
};

struct Listed {
    Place outer, inner; // of the sorting group, if there is one, and inside it
    int group;
    std::size_t number;
    DrawItem item;
};

class CameraList final : public DrawList {
public:
    CameraList(const Camera& camera, std::vector<Listed>& items)
        : camera(camera), toClip(camera.ViewProjection()), items(items) {}

    // Fills the places that all of the renderer's items share.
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

    void Add(const DrawItem& item, const Renderer&) override {
        inner.queue = item.material->Queue();
        outer.queue = group ? 3000 : inner.queue;
        items.push_back({outer, inner, group, items.size(), item});
    }

    Matrix ToClip() const { return toClip; }

private:
    float DistanceOf(Vector3 point) const {
        return (glm::inverse(camera.GetTransform().Rotation()) * (point - camera.GetTransform().Position())).z;
    }

    bool IsSeen(const Bounds& bounds) const {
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
        return true;
    }

    const Camera& camera;
    Matrix toClip;
    std::vector<Listed>& items;
    Place outer{}, inner{};
    int group = 0;
};

// Edges are always smoothed: a monitor's large pixels would show every step.
constexpr int Samples = 4;
int screenWidth = 1080, screenHeight = 1920;
Ref<RenderTexture> screen;
Graphics::Statistics lastFrame;

Ref<RenderTexture> Screen() {
    if (!screen || screen->Width() != screenWidth || screen->Height() != screenHeight) {
        DestroyNow(screen);
        screen = Make<RenderTexture>(screenWidth, screenHeight, Samples);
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
    const ShaderValueSet* values) {
    ShaderProgram* program = Device::Prepare(material);
    if (!program) return;
    SetBlend(material.GetShader()->Blend());
    Device::Use(*program, material, values, toClip, matrix);
    int count = Device::Bind(mesh);
    if (count == 0) return;
    glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT, nullptr);
    Device::drawCalls++;
}

// The part of the target that a rectangle of the world covers.
void SetClip(const std::optional<Rect>& clip, const Matrix& toClip, const Rect& view) {
    if (!clip) return glScissor(int(view.x), int(view.y), int(view.width), int(view.height));
    Vector4 low = toClip * Vector4(clip->x, clip->y, 0, 1), high = toClip * Vector4(clip->XMax(), clip->YMax(), 0, 1);
    auto toPixels = [](float ndc, float start, float size) {
        return start + (std::clamp(ndc, -1.0f, 1.0f) + 1) / 2 * size;
    };
    int left = int(std::round(toPixels(low.x / low.w, view.x, view.width))),
        right = int(std::round(toPixels(high.x / high.w, view.x, view.width)));
    int bottom = int(std::round(toPixels(low.y / low.w, view.y, view.height))),
        top = int(std::round(toPixels(high.y / high.w, view.y, view.height)));
    glScissor(left, bottom, std::max(right - left, 0), std::max(top - bottom, 0));
}

}

void Camera::Render() {
    if (!Device::isRunning) return;
    (target ? target : Screen())->Bind();
    Rect view{viewport.x * Device::targetWidth, viewport.y * Device::targetHeight, viewport.width * Device::targetWidth,
        viewport.height * Device::targetHeight};
    glViewport(int(view.x), int(view.y), int(view.width), int(view.height));
    glEnable(GL_SCISSOR_TEST);
    SetClip({}, Matrix(1), view);
    if (clears == ClearMode::Color) {
        glClearColor(clearColor.r, clearColor.g, clearColor.b, clearColor.a);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    std::vector<Listed> items;
    CameraList list(*this, items);
    for (Renderer* renderer : std::vector(Renderer::All())) {
        try {
            if (list.Begin(*renderer)) renderer->Collect(list, *this);
        } catch (...) {
            Log::Exception(std::current_exception(), renderer->Name());
        }
    }
    std::sort(items.begin(), items.end(), [](const Listed& a, const Listed& b) {
        return std::tie(a.outer, a.group, a.inner, a.number) < std::tie(b.outer, b.group, b.inner, b.number);
    });
    for (const Listed& listed : items) {
        const DrawItem& item = listed.item;
        SetClip(item.clip, list.ToClip(), view);
        DrawMesh(*item.mesh, list.ToClip(), item.matrix, *item.material, item.values);
    }
    glDisable(GL_SCISSOR_TEST);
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
    Device::drawCalls = Device::meshUploads = Device::textureUploads = 0;
    auto cameras = Camera::All();
    // Textures first, since the screen may show them.
    std::stable_sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) {
        return std::pair(!a->Target(), a->Depth()) < std::pair(!b->Target(), b->Depth());
    });
    for (Camera* camera : cameras) camera->Render();
    lastFrame = {Device::drawCalls, Device::meshUploads, Device::textureUploads};
}

const Statistics& LastFrame() { return lastFrame; }

void SetScreenPixels(int width, int height) { screenWidth = std::max(width, 1), screenHeight = std::max(height, 1); }

void Present(int windowWidth, int windowHeight) {
    if (!Device::isRunning) return;
    static Ref<Material> plain = Make<Material>("Copy");
    GLuint texture = Screen()->NativeHandle();
    (void)texture;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, windowWidth, windowHeight);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    plain->SetMainTexture(Screen());
    float scale = std::min(float(windowWidth) / screenWidth, float(windowHeight) / screenHeight);
    Vector2 part(scale * screenWidth / windowWidth, scale * screenHeight / windowHeight);
    Matrix fit(1);
    fit[0][0] = part.x, fit[1][1] = part.y;
    static Ref<Mesh> quad;
    if (!quad) {
        quad = Make<Mesh>();
        quad->SetVertices({{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}});
        quad->SetTexCoords(0, {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
        quad->SetTriangles({0, 1, 2, 0, 2, 3});
    }
    DrawMesh(*quad, fit, Matrix(1), *plain, nullptr);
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
    auto quad = Make<Mesh>();
    quad->SetVertices({{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}});
    quad->SetTexCoords(0, {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    quad->SetTriangles({0, 1, 2, 0, 2, 3});
    ShaderValueSet values;
    values.Set("_MainTex", source);
    DrawNow(*quad, Matrix(1), Matrix(1), material, &values);
    RenderTexture::SetActive(before);
    DestroyNow(quad);
}

}

}
