#include "game/board/PictureValues.h"

#include <algorithm>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"

namespace Game {

DESCRIBED(IArtworkValue)
DESCRIBED(MeshData)
DESCRIBED(FragmentParameters)
DESCRIBED(FragmentsData)

int CountPlaced(const std::vector<float>& progress) {
    return static_cast<int>(std::count_if(progress.begin(), progress.end(), IsPlaced));
}

Engine::Ref<Engine::Mesh> MeshData::Mesh() {
    if (mesh || path.empty()) return mesh;
    auto found = Engine::Resources::Load<Engine::Mesh>(path);
    if (found && found->VertexCount() > 0) return mesh = found;
    if (found) Engine::Log::Warning("The picture '" + path + "' has no pieces.");
    return {};
}

}
