#include "legacy/toolkit/brimTextMesh.h"

#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "legacy/toolkit/LocalisationManager.h"

namespace Modules::Legacy {

DESCRIBED(brimTextMesh)

void brimTextMesh::OnAwake() {
    if (SortingOrder() == 0) SetSortingOrder(data.renderLayer);
    SetFont(data.font);
}

void brimTextMesh::SetFont(Ref<brimFontData> value) {
    ChangeData().font = value;
    // Whoever wants to fade the text has something to fade.
    if (auto font = data.FontInst()) ShowWith(font->MaterialInst());
}

brimBaseMesh::Sources brimTextMesh::GetSources() {
    return {data.FontInst().InstanceId(), LocalisationManager::Edition(), SortingOrder()};
}

void brimTextMesh::LateUpdate() {
    brimBaseMesh::LateUpdate();
    if (std::exchange(needsCommit, false)) Commit();
}

Color brimTextMesh::ColorAt(int, bool isLower, const InlineStyler& styler) {
    if (!isLower || !data.useGradient)
        return Tinted(data.color, ToColor(isLower ? styler.meshBottomColor : styler.meshTopColor));
    // The whole text fades with its first colour.
    Color color = Tinted(data.color2, ToColor(styler.meshBottomColor));
    color.a *= data.color.a;
    return color;
}

bool brimTextMesh::Commit() {
    auto font = data.FontInst();
    if (!font) {
        Show({});
        return false;
    }
    const brimColoredText& text = data.FormattedText();
    float height = data.Measure(text).y;
    // Whoever measures a text asks for all of its letters.
    font->DrawNewLetters();
    ShowWith(font->MaterialInst());
    slots = std::max(slots, data.RequiredCharactersCount());

    // Letters that aren't there have no size and no colour.
    std::vector<Vector3> vertices(slots * 4, Vector3(0));
    std::vector<Vector2> places(slots * 4, Vector2(0)), gradients(font->textureGradients ? slots * 4 : 0, Vector2(0));
    std::vector<Color> colors(slots * 4, Color::Clear);
    std::vector<int> triangles;
    for (int corner = 0; corner < slots * 4; corner += 4)
        for (int offset : {0, 1, 3, 2, 0, 3}) triangles.push_back(corner + offset);
    InlineStyler styler;
    styler.curGradientCount = font->gradientCount;
    int columns = std::max(font->gradientCount, 1);
    styler.meshGradientTexU = float(data.textureGradient % columns) / float(columns);
    Vector2 scale(data.TotalScale()), pen(0, data.YAnchorForHeight(height));
    int slot = 0, lineStart = 0;
    auto endLine = [&] {
        float shift = data.XAnchorForWidth(pen.x);
        for (int i = lineStart * 4; i < slot * 4; i++) vertices[i].x += shift;
        lineStart = slot;
        pen = {0, pen.y - data.ActualLineSpaceHeight()};
    };
    for (int i = 0; i < text.Length(); i++) {
        text.ApplyColorCommand(styler, i);
        if (text[i] == '\n') {
            endLine();
            continue;
        }
        const brimFontChar& letter = font->GetCharForIndex(text[i]);
        for (int corner = 0; corner < 4; corner++) {
            bool isRight = corner & 1, isLower = corner & 2;
            int vertex = slot * 4 + corner;
            vertices[vertex] = {
                pen + Vector2(isRight ? letter.p1.x : letter.p0.x, isLower ? letter.p1.y : letter.p0.y) * scale, 0};
            // A flipped letter lies on its side.
            bool takesRight = letter.flipped ? !isLower : isRight, takesLower = letter.flipped ? !isRight : isLower;
            places[vertex] = {takesRight ? letter.uv1.x : letter.uv0.x, takesLower ? letter.uv1.y : letter.uv0.y};
            if (!gradients.empty()) gradients[vertex] = letter.gradientUv[corner] + Vector2(styler.meshGradientTexU, 0);
            static constexpr Color channels[] = {{0, 0, 1, 0}, {0, 1, 0, 0}, {1, 0, 0, 0}, {0, 0, 0, 1}};
            Color color = font->isPacked ? channels[letter.channel & 3] : ColorAt(i, isLower, styler);
            colors[vertex] = font->premultipliedAlpha && !font->isPacked ? Premultiplied(color) : color;
        }
        pen.x += data.AdvanceOf(text, i);
        slot++;
    }
    endLine();
    for (Vector3& vertex : vertices) vertex = Shifted(vertex) + Vector3(font->resultMeshCustomOffset, 0);

    CachedMesh().SetTexCoords(1, std::move(gradients));
    Show({std::move(vertices), std::move(colors), std::move(places), std::move(triangles)});
    return true;
}

void brimTextMesh::MakePixelPerfect() {
    auto font = data.FontInst();
    if (!font) return;
    if (font->version <= 0) Log::Error("Need to rebuild font.");
    SetScale(WithSigns(PixelPerfectScale(font->invOrthoSize, font->halfTargetHeight), data.scale));
}

std::array<Vector3, 4> brimTextMesh::LastLetterVertices() {
    std::array<Vector3, 4> corners{};
    int last = data.RequiredCharactersCount() - 1;
    // Without a font there are none.
    if (last >= 0 && last * 4 < CachedMesh().VertexCount())
        std::copy_n(CachedMesh().Vertices().begin() + last * 4, 4, corners.begin());
    return corners;
}

bool brimTextMesh::UsesSpriteCollection(Ref<brimSpriteCollectionData> spriteCollection) const {
    return !data.font || !data.font->SpriteCollection() || data.font->SpriteCollection() == spriteCollection;
}

void brimTextMesh::RepositionForCell(const LayoutCellInfo& info) {
    SetMaxTextLength(info.cellRect.width);
    SetMaxTextHeight(info.cellRect.height);
    static constexpr TextAnchor anchors[] = {TextAnchor::UpperCenter, TextAnchor::LowerCenter, TextAnchor::MiddleLeft,
        TextAnchor::MiddleRight, TextAnchor::MiddleCenter};
    SetAnchor(anchors[int(info.anchor)]);
    Vector3 place = AtCellEdge(GetTransform().LocalPosition(), info);
    if (info.anchor == AnchorType::Center) place.y = 0;
    GetTransform().SetLocalPosition(place);
}

}
