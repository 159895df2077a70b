/*
 * Draws the cameras' pictures into their targets and brings the screen's texture to the window,
 * repeating only what has changed. DrawFrame groups the cameras by target, and DrawTarget compares
 * their looks with those remembered in `shown` and lets PartDrawing redraw the area that differs.
 * What changes on the screen gathers in `unpresented` until Present shows it. Content versions
 * reveal whether a target was altered in between, in which case the remembered looks no longer
 * count. The remaining functions draw at once, into the active target or the screen.
 */
#include "engine/graphics/Graphics.h"

#include <algorithm>
#include <unordered_map>

#include "engine/graphics/Changes.h"
#include "engine/graphics/Device.h"
#include "engine/graphics/PartDrawing.h"
#include "engine/scene/Scene.h"

namespace Engine {

namespace Device {

bool isRunning = false;
int targetWidth = 0, targetHeight = 0;
int meshUploads = 0, textureUploads = 0;

static void SetBlend(BlendMode mode) {
    if (mode == BlendMode::None) return glDisable(GL_BLEND);
    glEnable(GL_BLEND);
    GLenum source = mode == BlendMode::Premultiplied ? GL_ONE : GL_SRC_ALPHA;
    GLenum target = mode == BlendMode::Additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA;
    // Alpha has factors of its own. Additive drawing leaves the target's alpha alone; otherwise
    // coverage adds up, so that half over half gives 0.5 + 0.5 * 0.5 = 0.75.
    glBlendFuncSeparate(source, target, mode == BlendMode::Additive ? GL_ZERO : GL_ONE,
        mode == BlendMode::Additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
}

int PrepareDrawing(const Mesh& mesh, const Matrix& toClip, const Matrix& matrix, const Material& material,
    const ShaderValueSet* values) {
    ShaderProgram* program = Prepare(material);
    // No indices, so that DrawIndices has nothing to do for a shader that doesn't compile.
    if (!program) return 0;
    SetBlend(material.GetShader()->Blend());
    Use(*program, material, values, toClip, matrix);
    return Bind(mesh);
}

void DrawIndices(int first, int last) {
    if (first >= last) return;
    // `last` is excluded, and the pointer is an offset in bytes into the bound index buffer: 6 to
    // 12 draws two triangles from byte 24.
    glDrawElements(GL_TRIANGLES, last - first, GL_UNSIGNED_INT,
        reinterpret_cast<const void*>(std::size_t(first) * sizeof(GLuint)));
}

void Draw(const Mesh& mesh, const Matrix& toClip, const Matrix& matrix, const Material& material,
    const ShaderValueSet* values) {
    DrawIndices(0, PrepareDrawing(mesh, toClip, matrix, material, values));
}

Ref<Mesh> WholeTarget() {
    static Ref<Mesh> quad;
    if (quad) return quad;
    quad = Make<Mesh>();
    // The corners are those of clip space already, so this mesh is drawn with identity matrices.
    quad->SetVertices({{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}});
    quad->SetTexCoords(0, {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    quad->SetTriangles({0, 1, 2, 0, 2, 3});
    return quad;
}

}

namespace {

int screenWidth = 1080, screenHeight = 1920;
Ref<RenderTexture> screen;
Graphics::Statistics lastFrame;

Ref<RenderTexture> Screen() {
    // A change of size takes effect here, at the next use, and the old picture is lost with its
    // texture.
    if (!screen || screen->Width() != screenWidth || screen->Height() != screenHeight) {
        DestroyNow(screen);
        screen = Make<RenderTexture>(screenWidth, screenHeight);
    }
    return screen;
}

Ref<RenderTexture> TargetOf(const Camera& camera) { return camera.Target() ? camera.Target() : Screen(); }

Rect ViewOf(const Camera& camera, const RenderTexture& target) {
    // The viewport is given in fractions of the target: a width of 0.5 on 1080 pixels is 540.
    Rect part = camera.Viewport();
    Vector2 size(target.Width(), target.Height());
    return {part.x * size.x, part.y * size.y, part.width * size.x, part.height * size.y};
}

// What a target shows, as the frames have drawn it.
struct Shown {
    std::vector<DrawnLook> looks;
    int version = -1; // of the target, after that
};
std::unordered_map<int, Shown> shown;
PixelArea unpresented; // what has changed on the screen since the window showed it

// Brings what is drawn in a target through a material.
void Apply(const Material& filter, RenderTexture& target) {
    static Ref<Material> plain = Make<Material>("Copy");
    static Ref<RenderTexture> before;
    if (!before || before->Width() != target.Width() || before->Height() != target.Height())
        before = Make<RenderTexture>(target.Width(), target.Height());
    // A texture can't be read while it is drawn into, so the picture moves aside first and comes
    // back through the filter.
    Graphics::Blit(&target, before, *plain);
    Graphics::Blit(before, &target, filter);
}

// Brings a target up to date, which costs nothing when it shows the same as before.
void DrawTarget(RenderTexture& target, const std::vector<Camera*>& cameras) {
    std::vector<CameraList> lists;
    std::vector<DrawnLook> looks;
    for (Camera* camera : cameras) {
        lists.emplace_back(*camera, ViewOf(*camera, target)).Collect(*camera);
        AddLooks(*camera, lists.back(), looks);
        lastFrame.drawCalls += int(lists.back().Items().size());
    }
    Shown& before = shown[target.InstanceId()];
    PixelArea changed{0, 0, target.Width(), target.Height()};
    // The comparison holds only if the target is as the last frame left it. A target that is new
    // here has version -1, and one that something else has altered has moved on; both are drawn
    // whole.
    if (before.version == target.ContentVersion()) changed = changed.Common(Difference(before.looks, looks));
    before.looks = std::move(looks);
    if (changed.IsEmpty()) return PartDrawing::PrepareEdges(target);
    bool isFiltered = std::any_of(cameras.begin(), cameras.end(), [](Camera* camera) { return camera->Filter(); });
    // Apply runs over the whole target, so pixels that weren't drawn afresh would be filtered a
    // second time.
    if (isFiltered) changed = {0, 0, target.Width(), target.Height()};
    bool isScreen = &target == screen.Get();
    if (isScreen) unpresented.Include(changed);
    for (std::size_t i = 0; i < cameras.size(); i++)
        if (PixelArea part = changed.Common(lists[i].Whole()); !part.IsEmpty())
            PartDrawing(target, *cameras[i], lists[i], ViewOf(*cameras[i], target), part, isScreen).Run();
    for (Camera* camera : cameras)
        if (camera->Filter()) Apply(*camera->Filter(), target);
    // Taken last, so that this frame's own drawing and filters don't count as changes from
    // outside.
    before.version = target.ContentVersion();
}

}

// Draws the whole view at once and leaves `shown` as it is; DrawFrame notices by the target's
// version if the content has changed.
void Camera::Render() {
    if (!Device::isRunning || HasLostTarget()) return;
    RenderTexture& into = *TargetOf(*this);
    Rect view = ViewOf(*this, into);
    CameraList list(*this, view);
    list.Collect(*this);
    PartDrawing(into, *this, list, view, list.Whole(), &into == screen.Get()).Run();
}

static bool drawsFrames = true;

namespace Graphics {

void Start() {
    if (std::exchange(Device::isRunning, true)) return;
    // Things cover each other by the order in which they are drawn, not by depth.
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    // Kept apart from `isRunning`, so that starting again after that was reset doesn't add a
    // second handler and draw each frame twice.
    static bool isHooked = false;
    if (!std::exchange(isHooked, true))
        Scene::OnDraw += [] {
            if (drawsFrames) DrawFrame();
        };
}

bool IsRunning() { return Device::isRunning; }

// Concerns only the drawing on Scene::OnDraw; a direct call of DrawFrame still draws.
void SetDrawsFrames(bool value) { drawsFrames = value; }

void DrawFrame() {
    if (!Device::isRunning) return;
    lastFrame = {};
    Device::meshUploads = Device::textureUploads = 0;
    auto cameras = Camera::All();
    std::erase_if(cameras, [](const Camera* camera) { return camera->HasLostTarget(); });
    // Textures first, since the screen may show them.
    std::stable_sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) {
        // False sorts before true, so a camera with a texture at depth 5 comes before a screen
        // camera at depth 0.
        return std::pair(!a->Target(), a->Depth()) < std::pair(!b->Target(), b->Depth());
    });
    std::unordered_map<int, Shown> known;
    while (!cameras.empty()) {
        Ref<RenderTexture> target = TargetOf(*cameras.front());
        // The stable partition keeps the order by depth among the cameras that share a target.
        auto others = std::stable_partition(
            cameras.begin(), cameras.end(), [&](const Camera* camera) { return TargetOf(*camera) == target; });
        DrawTarget(*target, {cameras.begin(), others});
        // Only targets drawn in this frame are carried over. One that is left out for a frame is
        // forgotten and drawn whole when it returns.
        known[target.InstanceId()] = std::move(shown[target.InstanceId()]);
        cameras.erase(cameras.begin(), others);
    }
    shown = std::move(known);
    lastFrame.meshUploads = Device::meshUploads;
    lastFrame.textureUploads = Device::textureUploads;
}

int ScreenVersion() { return Device::isRunning ? Screen()->ContentVersion() : 0; }

const Statistics& LastFrame() { return lastFrame; }

void SetScreenPixels(int width, int height) {
    // At least one pixel, since Present divides by this size.
    screenWidth = std::max(width, 1);
    screenHeight = std::max(height, 1);
}
Vector2 ScreenPixels() { return {screenWidth, screenHeight}; }

void Present(int windowWidth, int windowHeight, bool isOldPictureThere) {
    if (!Device::isRunning) return;
    PixelArea changed = std::exchange(unpresented, {});
    // `unpresented` knows only what DrawTarget did. If the version has moved since then, or the
    // window has lost its old picture, everything must be shown.
    bool isPart = isOldPictureThere && shown[Screen()->InstanceId()].version == Screen()->ContentVersion();
    Screen()->BindForReading();
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    Vector2 window(windowWidth, windowHeight), size(screenWidth, screenHeight);
    float scale = std::min(window.x / size.x, window.y / size.y);
    // Fits the picture into the window and centres it. A screen of 1080 x 1920 in a window of 1080
    // x 2400 keeps scale 1 and lies between 240 and 2160.
    Vector2 start = glm::floor((window - size * scale) * 0.5f), end = start + glm::round(size * scale);
    if (isPart) {
        // Neighbours shine through where the sizes differ.
        Vector2 low = glm::floor(Vector2(changed.left, changed.bottom) * scale + start - scale),
                high = glm::ceil(Vector2(changed.right, changed.top) * scale + start + scale);
        // The scissor limits the copy, not its source: the whole picture is mapped as before, so
        // the changed part meets the old pixels exactly. At scale 0.5 and start 0, a change from
        // 100 to 200 opens 49 to 101.
        glEnable(GL_SCISSOR_TEST);
        glScissor(int(low.x), int(low.y), int(high.x - low.x), int(high.y - low.y));
        glBlitFramebuffer(0, 0, screenWidth, screenHeight, int(start.x), int(start.y), int(end.x), int(end.y),
            GL_COLOR_BUFFER_BIT, scale == 1 ? GL_NEAREST : GL_LINEAR);
        glDisable(GL_SCISSOR_TEST);
    } else {
        // Drawn, since a driver may take long to get ready for copying, and the first picture shouldn't wait for that.
        static Ref<Material> plain = Make<Material>("Copy");
        plain->SetMainTexture(Screen());
        // Blackens the borders around the picture too; the partial copy relies on their still
        // being there.
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        glViewport(int(start.x), int(start.y), int(end.x - start.x), int(end.y - start.y));
        Device::Draw(*Device::WholeTarget(), Matrix(1), Matrix(1), *plain);
    }
}

Ref<Texture> Screenshot() {
    auto texture = Make<Texture>(screenWidth, screenHeight);
    // ReadPixels reads the active target, so the screen takes that place for a moment.
    auto before = RenderTexture::SetActive(Screen());
    RenderTexture::ReadPixels(*texture, 0, 0, screenWidth, screenHeight);
    RenderTexture::SetActive(before);
    return texture;
}

Ref<Texture> CopyFrame() { return Screen()->Copy(); }

void DrawNow(const Mesh& mesh, const Matrix& worldToClip, const Matrix& matrix, const Material& material,
    const ShaderValueSet* values) {
    if (!Device::isRunning) return;
    (RenderTexture::Active() ? RenderTexture::Active() : Screen())->Bind();
    // Read after Bind, when the sizes are those of the target now bound.
    glViewport(0, 0, Device::targetWidth, Device::targetHeight);
    Device::Draw(mesh, worldToClip, matrix, material, values);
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
    // Given on top of the material's own values, so the material stays unchanged and can serve any
    // source.
    values.Set("_MainTex", source);
    DrawNow(*Device::WholeTarget(), Matrix(1), Matrix(1), material, &values);
    RenderTexture::SetActive(before);
}

}

}
