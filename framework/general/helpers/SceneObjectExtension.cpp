/*
 * Works on a whole object hierarchy at once. The layer and sorting setters push one value down to
 * what lies below, Render gathers the meshes and draws them directly, and the FX functions drive
 * the particle systems and clip animations together. ResetFX is built from StopFX and PlayFX, so a
 * change to either of them changes a restart too. The state shared between calls is replaceShader,
 * which Render reads for each part it draws.
 */
#include "framework/general/helpers/SceneObjectExtension.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/scene/Transform.h"
#include "framework/general/helpers/ClipAnimation.h"

namespace Modules::General {

using Engine::Matrix;
using Engine::ParticleSystem;
using Engine::Quaternion;
using Engine::Vector3;

void SceneObjectExtension::SetLayerRecursively(Object object, int layer) {
    if (!object) return;
    object->SetLayer(layer);
    for (Engine::SceneObject* child : object->Children()) SetLayerRecursively(child, layer);
}

void SceneObjectExtension::SetSortingLayerRecursively(Object object, int sortingLayer, std::optional<int> order) {
    if (!object) return;
    for (const auto& renderer : object->GetComponentsBelow<Engine::Renderer>(true)) {
        renderer->SetSortingLayer(sortingLayer);
        // Without an order each renderer keeps its own, so the parts stay sorted among themselves.
        if (order) renderer->SetSortingOrder(*order);
    }
}

void SceneObjectExtension::Render(Object object, Vector3 position, Quaternion rotation, Vector3 scale) {
    auto camera = Engine::Camera::Main();
    if (!camera) return;
    // Draws one part. It needs a renderer with a material on the same object as well as a mesh;
    // otherwise the part is skipped.
    auto draw = [&](const Engine::Component& part, Engine::Ref<Engine::Mesh> mesh) {
        auto renderer = part.GetComponent<Engine::Renderer>();
        auto material = renderer ? renderer->SharedMaterial() : Engine::Ref<Engine::Material>();
        if (!material || !mesh) return;
        const Engine::Transform& place = part.GetTransform();
        // Keeps the part's offset from the root: with the root at x 5, a part at x 6 and a target
        // position of x 0, the part is drawn at x 1.
        Matrix matrix = glm::translate(Matrix(1), position + place.Position() - object->GetTransform().Position());
        matrix = glm::scale(matrix * glm::mat4_cast(rotation * place.Rotation()), place.Scale() * scale);
        // The material is shared with the renderer, so its shader is remembered here and put back
        // after the draw; otherwise the replacement would stay on it.
        auto shader = material->GetShader();
        if (replaceShader) material->SetShader(replaceShader);
        Engine::Graphics::DrawNow(*mesh, camera->ViewProjection(), matrix, *material);
        material->SetShader(shader);
    };
    std::vector<Engine::Ref<Engine::SkinnedMeshRenderer>> skinned;
    std::vector<Engine::Ref<Engine::MeshFilter>> plain;
    // An empty object adds nothing to either list, so the lambda, which reads the object's
    // transform, doesn't run for it.
    FindComponentsInChildren(object, skinned);
    FindComponentsInChildren(object, plain);
    for (const auto& part : skinned) draw(*part, part->SharedMesh());
    for (const auto& part : plain) draw(*part, part->SharedMesh());
}

void SceneObjectAnimationExtension::SpeedFX(Object object, float speed) {
    for (const auto& system : object->GetComponentsBelow<ParticleSystem>()) system->SetSimulationSpeed(speed);
    for (const auto& animation : object->GetComponentsBelow<ClipAnimation>()) animation->SetSpeed(speed);
}

void SceneObjectAnimationExtension::PlayFX(Object object) {
    for (const auto& system : object->GetComponentsBelow<ParticleSystem>()) system->Play();
    for (const auto& animation : object->GetComponentsBelow<ClipAnimation>()) animation->Play();
}

void SceneObjectAnimationExtension::StopFX(Object object, bool isNeedClean) {
    for (const auto& system : object->GetComponentsBelow<ParticleSystem>()) system->Stop(true, isNeedClean);
    for (const auto& animation : object->GetComponentsBelow<ClipAnimation>()) animation->Stop();
}

void SceneObjectAnimationExtension::ResetFX(Object object) {
    StopFX(object, true);
    // Rewinding comes between stopping and playing, so that PlayFX starts the clips from their
    // beginning.
    for (const auto& animation : object->GetComponentsBelow<ClipAnimation>()) animation->Rewind();
    PlayFX(object);
}

void SceneObjectAnimationExtension::ResetAnimationToStart(Object object) {
    for (const auto& animation : object->GetComponentsBelow<ClipAnimation>()) {
        animation->Stop();
        animation->Rewind();
        // Rewinding moves only the clip's time; sampling is what puts that first moment on the
        // object while the clip is stopped.
        animation->Sample();
    }
}

}
