#include "game/board/ResultPolygon.h"

#include <algorithm>

#include "engine/graphics/Mesh.h"
#include "framework/general/helpers/ColorExtension.h"
#include "game/board/Palette.h"
#include "game/board/PieceMesh.h"

namespace Game {

DESCRIBED(ResultPolygon)

static constexpr float Width = 220, Height = 350, MinScale = 0.5f;

void ResultPolygon::Init(std::shared_ptr<Game::PolygonData> data, float maxScale) {
    polygonData = std::move(data);
    // Dark pieces get a border, so that they are seen on a dark ground.
    PieceMesh::Style style{{{0, 1}, {0, 0}, {1, 0}}, {}, {}};
    if (Modules::General::ColorExtension::GetBrightness(polygonData->Color) < 0.2f) style.border = Palette::LightColor;
    auto mesh = PieceMesh::Create(*polygonData, style);
    filter->SetSharedMesh(mesh);
    size = mesh->GetBounds().Size();
    center = mesh->GetBounds().Center();
    scale = Width / size.x;
    if (size.y * scale > Height) scale = Height / size.y;
    scale = std::clamp(scale, MinScale, maxScale);
}

void ResultPolygon::PlanShiningIfNeed(float delay) {
    if (appearingDelay == std::numeric_limits<float>::max()) appearingDelay = delay;
}

}
