#pragma once

#include "engine/graphics/Renderer.h"

namespace Engine {

// Draws a mesh whose corners follow other objects, its bones.
class SkinnedMeshRenderer : public Renderer {
public:
    const Ref<Mesh>& SharedMesh() const { return mesh; }
    void SetSharedMesh(Ref<Mesh> value) {
        mesh = value;
        posedFor.clear();
    }
    const std::vector<Ref<Transform>>& Bones() const { return bones; }
    // One for each bind pose of the mesh.
    void SetBones(std::vector<Ref<Transform>> value) {
        bones = std::move(value);
        posedFor.clear();
    }

    Bounds WorldBounds() const override;
    void Collect(DrawList& list, const Camera& camera) override;

private:
    void Pose() const;

    Ref<Mesh> mesh;
    std::vector<Ref<Transform>> bones;
    // The mesh as the bones hold it now, in the world, and the state of the mesh and the bones that it shows.
    mutable Ref<Mesh> posed;
    mutable std::vector<int> posedFor;
    DESCRIBE(SkinnedMeshRenderer, Renderer, mesh, bones)
};

}
