#include "engine/graphics/Renderer.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace Engine {

DESCRIBED(SortingGroup)
DESCRIBED(Renderer)
DESCRIBED(MeshFilter)
DESCRIBED(MeshRenderer)

static std::vector<Renderer*>& EnabledRenderers() {
    static auto& enabled = *new std::vector<Renderer*>;
    return enabled;
}

Renderer::~Renderer() { std::erase(EnabledRenderers(), this); }
const std::vector<Renderer*>& Renderer::All() { return EnabledRenderers(); }
void Renderer::OnEnable() { EnabledRenderers().push_back(this); }
void Renderer::OnDisable() { std::erase(EnabledRenderers(), this); }

void Renderer::SetSharedMaterial(Ref<Material> value) {
    material = value;
    own = {};
}

Ref<Material> Renderer::OwnMaterial() {
    if ((!own || own != material) && material) material = own = Duplicate(*material);
    return material;
}

void Renderer::OnAfterRead() {
    if (std::exchange(own, {})) OwnMaterial();
}

Bounds Renderer::ToWorld(const Bounds& local) const {
    const Matrix& matrix = GetTransform().LocalToWorld();
    Vector3 center = Vector3(matrix * Vector4(local.Center(), 1)), half = local.Size() * 0.5f, reach(0);
    for (int i = 0; i < 3; i++) reach += glm::abs(Vector3(matrix[i])) * half[i];
    return {center - reach, center + reach};
}

Ref<Mesh> MeshFilter::OwnMesh() {
    if (!isOwn && mesh) {
        mesh = Duplicate(*mesh);
        isOwn = true;
    }
    return mesh;
}

void MeshFilter::OnAfterRead() {
    if (std::exchange(isOwn, false)) OwnMesh();
}

Ref<Mesh> MeshRenderer::GetMesh() const {
    if (!filter) filter = GetComponent<MeshFilter>();
    return filter ? filter->SharedMesh() : Ref<Mesh>();
}

Bounds MeshRenderer::WorldBounds() const {
    Ref<Mesh> mesh = GetMesh();
    return ToWorld(mesh ? mesh->GetBounds() : Bounds{});
}

void MeshRenderer::Collect(DrawList& list, const Camera&) {
    Ref<Mesh> mesh = GetMesh();
    if (mesh && material) list.Add({mesh.Get(), material.Get(), &Values(), GetTransform().LocalToWorld(), {}}, *this);
}

}
