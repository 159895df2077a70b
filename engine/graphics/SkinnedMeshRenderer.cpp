#include "engine/graphics/SkinnedMeshRenderer.h"

#include "engine/scene/Transform.h"

namespace Engine {

DESCRIBED(SkinnedMeshRenderer)

void SkinnedMeshRenderer::Pose() const {
    std::vector<int> state{mesh->Version()};
    for (const auto& bone : bones) state.push_back(bone ? bone->Version() : -1);
    if (posed && state == posedFor) return;
    posedFor = std::move(state);
    std::vector<Matrix> moves;
    for (std::size_t i = 0; i < mesh->BindPoses().size(); i++)
        moves.push_back(i < bones.size() && bones[i] ? bones[i]->LocalToWorld() * mesh->BindPoses()[i] : Matrix(0));
    std::vector<Vector3> vertices = mesh->Vertices();
    for (std::size_t i = 0; i < vertices.size() && i < mesh->BoneWeights().size(); i++) {
        const BoneWeight& pull = mesh->BoneWeights()[i];
        Vector3 place(0);
        for (int part = 0; part < 4; part++)
            if (pull.weights[part] != 0 && std::size_t(pull.bones[part]) < moves.size())
                place += Vector3(moves[pull.bones[part]] * Vector4(vertices[i], 1)) * pull.weights[part];
        vertices[i] = place;
    }
    if (!posed) posed = Make<Mesh>();
    posed->SetNormals(mesh->Normals());
    posed->SetTangents(mesh->Tangents());
    posed->SetColors(mesh->Colors());
    for (int channel = 0; channel < 3; channel++) posed->SetTexCoords(channel, mesh->TexCoords(channel));
    posed->SetTriangles(mesh->Triangles());
    posed->SetVertices(std::move(vertices));
    posed->RecalculateBounds();
}

Bounds SkinnedMeshRenderer::WorldBounds() const {
    if (!mesh) return {};
    Pose();
    return posed->GetBounds();
}

void SkinnedMeshRenderer::Collect(DrawList& list, const Camera&) {
    if (mesh && posed && material && posed->VertexCount())
        list.Add({posed.Get(), material.Get(), &Values(), Matrix(1), {}}, *this);
}

}
