#include "game/board/PictureValues.h"

namespace Game {

DESCRIBED(IArtworkValue)
DESCRIBED(MeshData)
DESCRIBED(FragmentParameters)
DESCRIBED(FragmentsData)
DESCRIBED(WireframeData)

}
