#pragma once

#include <map>

#include "engine/graphics/Mesh.h"

namespace Game {

// Something that a picture carries besides its name.
class IArtworkValue : public Engine::Interface {
public:
    DESCRIBE(IArtworkValue, ())
};

// The picture itself: three corners of its own for every piece, in the plane. The corners' colour is the piece's
// colour, and their normal holds its number within its layer (from 1), its layer (from 0) and whether it has been
// placed (0 or 1).
class MeshData : public IArtworkValue {
public:
    MeshData() = default;
    explicit MeshData(Engine::Ref<Engine::Mesh> mesh) : mesh(mesh) {}
    // Read when it is first asked for. Empty, with the reason in the log, when its file can't be used.
    Engine::Ref<Engine::Mesh> Mesh();

private:
    std::string path; // in the resources
    Engine::Ref<Engine::Mesh> mesh;
    DESCRIBE(MeshData, (IArtworkValue), Engine::Named(path, "mesh"))
};

// The player's progress in a picture is a value for each piece, in the order of the mesh: 0 while it is open, and 1 as
// soon as it is placed.
inline bool IsPlaced(float progress) { return progress >= 1; }
int CountPlaced(const std::vector<float>& progress);

struct FragmentParameters {
    Engine::Vector2 centerPoint{0}; // on the board, where the view zooms to when the layer is chosen
    DESCRIBE(FragmentParameters, (), centerPoint)
};

struct FragmentsData : IArtworkValue {
    std::map<int, FragmentParameters> fragmentsInfos; // by layer
    DESCRIBE(FragmentsData, (IArtworkValue), fragmentsInfos)
};

}
