/*
 * Holds the mesh, filter and renderer through which derived components draw. They pass a Shape to
 * Show, which fills the mesh and remembers the sources it was drawn from; LateUpdate compares
 * these with the current ones and calls SourcesChanged when they differ. ShowWith keeps the
 * renderer's material in step with the picture, while fading switches the renderer itself on and
 * off.
 */
#include "legacy/toolkit/brimBaseMesh.h"

#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/Transform.h"
#include "legacy/toolkit/brimUICamera.h"

namespace Modules::Legacy {

DESCRIBED(brimBaseMesh)

Mesh& brimBaseMesh::CachedMesh() {
    if (!cachedMesh) {
        cachedMesh = Make<Mesh>();
        CachedRenderer();
        Owner().NeedComponent<MeshFilter>()->SetSharedMesh(cachedMesh);
    }
    return *cachedMesh;
}

MeshRenderer& brimBaseMesh::CachedRenderer() {
    if (!cachedRenderer) cachedRenderer = Owner().NeedComponent<MeshRenderer>();
    return *cachedRenderer;
}

void brimBaseMesh::ShowWith(Ref<Material> value) {
    // Both due values are replaced before any return, so the next call compares with what this one
    // asked for.
    Ref<Material> last = std::exchange(dueMaterial, value), shown = CurrentMaterial();
    Ref<Texture> texture = value ? value->MainTexture() : Ref<Texture>(),
                 lastTexture = std::exchange(dueTexture, texture);
    // Without a last material there is nothing to compare with, so only one given through
    // SetCurrentMaterial counts as chosen by somebody else.
    bool isChosen = value && shown && (last ? shown != last : isMaterialGiven);
    // The copy of a material goes with it when the next one is drawn in another way.
    if (!isChosen || (last && shown->GetShader() == last->GetShader() && shown->GetShader() != value->GetShader()))
        return CachedRenderer().SetSharedMaterial(value);
    if (shown->MainTexture() != texture && (!shown->MainTexture() || shown->MainTexture() == lastTexture))
        CachedRenderer().OwnMaterial()->SetMainTexture(texture);
    // A colour that differs from the last material's was changed on purpose, such as by a fade,
    // and stays.
    if (last && shown->MainColor() == last->MainColor() && shown->MainColor() != value->MainColor())
        CachedRenderer().OwnMaterial()->SetMainColor(value->MainColor());
}

void brimBaseMesh::NeedMaterial() {
    if (!CurrentMaterial()) CachedRenderer().SetSharedMaterial(Make<Material>("brim/BlendVertexColor"));
}

void brimBaseMesh::Show(Shape shape) {
    Mesh& mesh = CachedMesh();
    mesh.SetVertices(std::move(shape.vertices));
    mesh.SetNormals(std::move(shape.normals));
    mesh.SetTangents(std::move(shape.tangents));
    mesh.SetTexCoords(0, std::move(shape.places));
    mesh.SetTriangles(std::move(shape.triangles));
    mesh.RecalculateBounds();
    ShowColors(std::move(shape.colors));
    // Recorded for an empty shape too; otherwise LateUpdate would ask for a new drawing again and
    // again.
    drawnFrom = GetSources();
}

void brimBaseMesh::ShowColors(std::vector<Color> colors) {
    // One corner with an alpha above 0.01 is enough to bring a faded mesh back. Transparent
    // colours alone don't hide the renderer here; that takes ShowFading.
    if (hasFaded)
        for (Color color : colors)
            if (color.a > 0.01f) {
                ShowFading(color);
                break;
            }
    CachedMesh().SetColors(std::move(colors));
}

void brimBaseMesh::ShowFading(Color color) {
    hasFaded = color.a <= 0.01f;
    auto batch = BatchObject();
    // A batched object's renderer is left alone, but hasFaded is kept up to date all the same.
    if (!batch || !batch->Batched()) CachedRenderer().SetEnabled(!hasFaded);
}

void brimBaseMesh::SetRoundShiftDisabled(bool value) {
    if (std::exchange(isRoundShiftDisabled, value) != value) RoundShiftChanged();
}

void brimBaseMesh::LateUpdate() {
    // Comes before the return below, since sources have to be watched even while round shifts are
    // off.
    if (GetSources() != drawnFrom) SourcesChanged();
    if (globalDisableRoundShift || isRoundShiftDisabled) return;
    Vector3 shift(BRIM_RoundShiftExtentions::RoundShift(GetTransform()), 0);
    if (std::exchange(totalShift, shift) != shift) RoundShiftChanged();
}

void brimBaseMesh::OnDestroy() {
    // Copies of the object may still show the mesh.
    if (auto filter = GetComponent<MeshFilter>(); filter && filter->SharedMesh() == cachedMesh)
        filter->SetSharedMesh({});
}

float brimBaseMesh::PixelPerfectScale(float invOrthoSize, float halfTargetHeight, float unitsPerPixel) const {
    Ref<Camera> own = brimUICamera::Showing(Owner()), camera = own ? own : Camera::Main();
    if (!camera) {
        Log::Error("Main camera not found.");
        return 1;
    }
    float distance = GetTransform().Position().z - camera->GetTransform().Position().z;
    // The field of view is the full vertical angle in degrees, so Pi / 360 both halves and
    // converts it: 60 degrees at a distance of 10 give tan(30°) * 10 = 5.77.
    float halfHeight =
        camera->IsOrthographic() ? camera->OrthographicSize() : std::tan(camera->FieldOfView() * Pi / 360) * distance;
    // Without a brimUICamera the result depends on the camera's size alone, not on the screen's
    // resolution.
    if (invOrthoSize > 0 && !own) return invOrthoSize * halfHeight;
    // Units in one screen pixel: an orthographic size of 5 on a full viewport 1000 pixels high
    // gives 10 / 1000 = 0.01. With 0.02 units in a picture's pixel, the scale is then 0.01 / 0.02
    // = 0.5.
    float screenPixel = 2 * halfHeight / (Application::ScreenSize().y * camera->Viewport().height);
    return screenPixel * (invOrthoSize > 0 ? invOrthoSize * halfTargetHeight : 1 / unitsPerPixel);
}

// glm::fract measures from the floor, so -0.25 counts as 0.75. The sum isn't wrapped and may
// exceed 1, and the parents' rotation and scale play no part.
Vector2 BRIM_RoundShiftExtentions::RoundShift(const Transform& transform, bool useSelfShift) {
    Vector2 sum(0);
    for (const Transform* place = useSelfShift ? &transform : transform.ParentTransform(); place;
         place = place->ParentTransform())
        sum += glm::fract(Vector2(place->LocalPosition()));
    return sum;
}

}
