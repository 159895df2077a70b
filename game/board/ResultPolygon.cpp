#include "game/board/ResultPolygon.h"

#include "engine/graphics/Mesh.h"
#include "framework/general/helpers/ColorExtension.h"
#include "game/board/Palette.h"
#include "game/board/PieceMesh.h"

namespace Game {

DESCRIBED(ResultPolygon)

void ResultPolygon::Init(const PolygonData& data) {
    // Dark pieces get a border, so that they are seen on a dark ground.
    PieceMesh::Style style{{{0, 1}, {0, 0}, {1, 0}}, {}, {}};
    if (Modules::General::ColorExtension::GetBrightness(data.Color) < 0.2f) style.border = Palette::LightColor();
    filter->SetSharedMesh(PieceMesh::Create(data, style));
}

}
