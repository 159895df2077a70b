#include "legacy/toolkit/brimTextMeshClickable.h"

#include <fmt/format.h>

#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace Modules::Legacy {

DESCRIBED(ClickableLink)
DESCRIBED(Underlining)
DESCRIBED(brimTextMeshClickable)

static std::string GetColorTag(Color color) {
    Color32 bytes = ToColor32(color);
    return fmt::format("^C{:02X}{:02X}{:02X}{:02X}", bytes.r, bytes.g, bytes.b, bytes.a);
}

void brimTextMeshClickable::RepositionForCell(const LayoutCellInfo& info) {
    SetColors();
    brimTextMesh::RepositionForCell(info);
    Rebuild();
}

void brimTextMeshClickable::SetColors() {
    if (GetText() != coloredText) originalText = GetText();
    std::string text = originalText;
    for (const auto& link : clickables)
        if (!link.clickableText.empty())
            text = Text::Replace(text, link.clickableText,
                GetColorTag(clickableColor) + link.clickableText + GetColorTag(Data().colorS));
    SetText(coloredText = std::move(text));
}

Bounds brimTextMeshClickable::GetBounds(const ClickableLink& link) {
    // Line feeds have no letter in the mesh.
    std::u32string text = Text::ToCodePoints(Text::Replace(FormattedText().ToText(), "\n", "")),
                   phrase = Text::ToCodePoints(link.clickableText);
    std::size_t first = text.find(phrase), last = first + phrase.size() - 1;
    const auto& corners = CachedMesh().Vertices();
    if (phrase.empty() || first == std::u32string::npos || last * 4 + 3 >= corners.size()) return {};
    // The bounds are as high as the line.
    float bottom =
        corners[first * 4 + 2].y - Data().FontInst()->GetCharForIndex(phrase[0]).p1.y * Data().TotalScale().y;
    Vector3 a = GetTransform().ToWorld({corners[first * 4].x, bottom, 0}),
            b = GetTransform().ToWorld({corners[last * 4 + 1].x, bottom + Data().ActualLineHeight(), 0});
    return {glm::min(a, b), glm::max(a, b)};
}

void brimTextMeshClickable::Rebuild() {
    if (!Commit()) return;
    for (auto& link : clickables) {
        if (!link.IsValid()) continue;
        link.bounds = GetBounds(link);
        link.boxCollider->center = link.boxCollider->GetTransform().ToLocal(link.bounds.Center());
        link.boxCollider->size = {Vector2(link.bounds.Size()) + colliderExtends, 100};
    }
    PlaceUnderlining();
}

void brimTextMeshClickable::PlaceUnderlining() {
    if (!underlining) {
        underlining = SceneObject::Create("Underlining", &Owner())->AddComponent<Underlining>();
        underlining->Owner().SetLayer(Owner().Layer());
    }
    underlining->SetSortingOrder(SortingOrder());
    Shape lines;
    for (const auto& link : clickables) {
        int first = static_cast<int>(lines.vertices.size());
        Vector3 half = link.bounds.Size() * 0.5f,
                middle = GetTransform().ToLocal(link.bounds.Center()) - Vector3(0, half.y - lineUpOffset, 0);
        for (Vector2 side : {Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1), Vector2(-1, -1)})
            lines.vertices.push_back(middle + Vector3(side.x * half.x, side.y * lineThickness, 0));
        for (int offset : {0, 1, 2, 2, 3, 0}) lines.triangles.push_back(first + offset);
    }
    lines.colors.assign(lines.vertices.size(), clickableColor);
    underlining->Draw(std::move(lines));
}

}
