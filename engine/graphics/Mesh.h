#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Math.h"

namespace Engine {

struct MeshOnDevice;

// Up to four bones that pull a corner, each with its share.
struct BoneWeight {
    int bones[4] = {0, 0, 0, 0};
    float weights[4] = {1, 0, 0, 0};
};

// Triangles with data at their corners. Lists that are set must be as long as the positions, or empty. Normals carry
// whatever the shader makes of them.
class Mesh : public Asset {
public:
    Mesh();
    ~Mesh() override;
    Mesh* Copy() const override;
    void Clear();

    int VertexCount() const { return static_cast<int>(vertices.size()); }
    const std::vector<Vector3>& Vertices() const { return vertices; }
    const std::vector<Vector3>& Normals() const { return normals; }
    const std::vector<Vector4>& Tangents() const { return tangents; }
    const std::vector<Color>& Colors() const { return colors; }
    const std::vector<Vector2>& TexCoords(int channel = 0) const { return texCoords[channel]; }
    const std::vector<int>& Triangles() const { return triangles; }

    void SetVertices(std::vector<Vector3> value) { Change(vertices, std::move(value)); }
    void SetNormals(std::vector<Vector3> value) { Change(normals, std::move(value)); }
    void SetTangents(std::vector<Vector4> value) { Change(tangents, std::move(value)); }
    void SetColors(std::vector<Color> value) { Change(colors, std::move(value)); }
    void SetTexCoords(int channel, std::vector<Vector2> value) { Change(texCoords[channel], std::move(value)); }
    void SetTriangles(std::vector<int> value) { Change(triangles, std::move(value)); }

    // For skinned renderers: what pulls each corner, and the way from the mesh to each bone at rest.
    const std::vector<BoneWeight>& BoneWeights() const { return boneWeights; }
    const std::vector<Matrix>& BindPoses() const { return bindPoses; }
    void SetBones(std::vector<BoneWeight> weights, std::vector<Matrix> poses) {
        boneWeights = std::move(weights);
        bindPoses = std::move(poses);
        version++;
    }

    // What lies outside isn't drawn: whoever sets or moves vertices recalculates them.
    const Bounds& GetBounds() const { return bounds; }
    void RecalculateBounds();

    // For drawing only.
    MeshOnDevice& OnDevice() const { return *onDevice; }
    int Version() const { return version; }

private:
    // What looks the same isn't drawn anew.
    template <class List> void Change(List& list, List value) {
        if (list == value) return;
        list = std::move(value);
        version++;
    }

    std::vector<Vector3> vertices, normals;
    std::vector<Vector4> tangents;
    std::vector<Color> colors;
    std::vector<Vector2> texCoords[3];
    std::vector<int> triangles;
    std::vector<BoneWeight> boneWeights;
    std::vector<Matrix> bindPoses;
    Bounds bounds;
    int version = 0;
    std::unique_ptr<MeshOnDevice> onDevice;
    DESCRIBE(Mesh, Asset)
};

}
