#include "game/common/CommonUtility.h"

#include "engine/graphics/Mesh.h"

namespace Game {

Engine::Routine CommonUtility::CallInEndOfFrame(std::function<void()> action) {
    co_await Engine::EndOfFrame();
    if (action) action();
}

namespace Utils {

using Engine::Vector2;
using Engine::Vector3;

static constexpr float MeshUVSScale = 0.005f;

template <class Place> static Ref<Mesh> CopyTriangle(const Mesh& source, Place place) {
    auto mesh = Engine::Make<Mesh>();
    std::vector<Vector3> vertices(source.Vertices().begin(), source.Vertices().begin() + 3);
    std::vector<Vector2> places;
    for (int i = 0; i < 3; i++) places.push_back(place(vertices, i));
    if (source.Colors().size() >= 3) mesh->SetColors({source.Colors().begin(), source.Colors().begin() + 3});
    mesh->SetTriangles({source.Triangles().begin(), source.Triangles().begin() + 3});
    mesh->SetVertices(std::move(vertices));
    mesh->SetTexCoords(0, std::move(places));
    mesh->RecalculateBounds();
    return mesh;
}

Ref<Mesh> CreateMeshWithUV(Ref<Mesh> mesh) {
    if (!mesh) return {};
    return CopyTriangle(*mesh, [](const std::vector<Vector3>& v, int i) {
        Vector2 low = glm::min(glm::min(v[0], v[1]), v[2]), high = glm::max(glm::max(v[0], v[1]), v[2]);
        return (Vector2(v[i]) - low) / (high - low);
    });
}

Ref<Mesh> CreateMeshWithUV2(Ref<Mesh> mesh) {
    if (!mesh) return {};
    return CopyTriangle(*mesh, [](const std::vector<Vector3>& v, int i) { return Vector2(v[i]) * MeshUVSScale; });
}

}

}
