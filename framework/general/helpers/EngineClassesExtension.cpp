#include "framework/general/helpers/EngineClassesExtension.h"

#include <limits>

#include "engine/ui/RectTransform.h"

namespace Modules::General {

using Engine::Material;
using Engine::Transform;
using Engine::Vector3;

void EngineClassesExtension::FillParent(Transform& transform) {
    auto* rect = dynamic_cast<Engine::RectTransform*>(&transform);
    if (!rect) return;
    rect->Stretch();
    rect->SetLocalScale(1);
}

void EngineClassesExtension::LocalReset(Transform& transform, float z) {
    transform.SetLocalPosition({0, 0, z});
    transform.SetLocalRotation({1, 0, 0, 0});
    transform.SetLocalScale(1);
}

void EngineClassesExtension::GlobalReset(Transform& transform, float z) {
    transform.SetPosition({0, 0, z});
    transform.SetRotation({1, 0, 0, 0});
    SetGlobalScale(transform, Vector3(1));
}

void EngineClassesExtension::SetGlobalScale(Transform& transform, Vector3 scale) {
    transform.SetLocalScale(1);
    Vector3 world = transform.Scale();
    for (int axis = 0; axis < 3; axis++)
        if (Engine::Approximately(world[axis], 0)) world[axis] = std::numeric_limits<float>::min();
    transform.SetLocalScale(scale / world);
}

static void SetLocal(Transform& transform, int axis, float value) {
    Vector3 position = transform.LocalPosition();
    position[axis] = value;
    transform.SetLocalPosition(position);
}
void TransformExtension::SetLocalPositionX(Transform& transform, float x) { SetLocal(transform, 0, x); }
void TransformExtension::SetLocalPositionY(Transform& transform, float y) { SetLocal(transform, 1, y); }
void TransformExtension::SetLocalPositionZ(Transform& transform, float z) { SetLocal(transform, 2, z); }

static void SetGlobal(Transform& transform, int axis, float value) {
    Vector3 position = transform.Position();
    position[axis] = value;
    transform.SetPosition(position);
}
void TransformExtension::SetGlobalPositionX(Transform& transform, float x) { SetGlobal(transform, 0, x); }
void TransformExtension::SetGlobalPositionY(Transform& transform, float y) { SetGlobal(transform, 1, y); }
void TransformExtension::SetGlobalPositionZ(Transform& transform, float z) { SetGlobal(transform, 2, z); }

std::string TransformExtension::FullTransformName(Engine::Ref<Transform> transform) {
    return transform ? "/" + transform->Owner().Path() : "";
}

static const char* LightmapKey(const Material& material) {
    for (const char* key : {MaterialExtension::LIGHTMAP_KEY, MaterialExtension::AO_KEY})
        if (material.HasProperty(key)) return key;
    return nullptr;
}

bool MaterialExtension::IsAOMaterial(const Material& material) { return material.HasProperty(AO_KEY); }

Engine::Ref<Engine::Texture> MaterialExtension::GetLightmapTexture(const Material& material) {
    const char* key = LightmapKey(material);
    return key ? material.GetTexture(key) : Engine::Ref<Engine::Texture>();
}

void MaterialExtension::SetLightmapTexture(Material& material, Engine::Ref<Engine::Texture> texture) {
    if (const char* key = LightmapKey(material)) material.SetTexture(key, texture);
}

}
