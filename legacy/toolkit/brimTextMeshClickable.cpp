#include "legacy/toolkit/brimTextMeshClickable.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "legacy/Places.h"
#include "legacy/toolkit/LocalisationManager.h"

namespace Modules::Legacy {

DESCRIBED(ClickableLink)
DESCRIBED(Underlining)
DESCRIBED(brimTextMeshClickable)

bool brimTextMeshClickable::Commit() {
    FindLinks();
    if (!brimTextMesh::Commit()) return false;
    PlaceLinks();
    return true;
}

void brimTextMeshClickable::FindLinks() {
    const std::u32string& text = FormattedText().Original();
    links.assign(text.size(), NoLink);
    std::vector<std::pair<std::u32string, int>> phrases;
    for (const ClickableLink& link : clickables)
        phrases.emplace_back(
            Text::ToCodePoints(LocalisationManager::LocalizedStringOrSource(link.clickableText)), int(phrases.size()));
    // A phrase keeps its words, even if some of them are another link elsewhere.
    std::stable_sort(phrases.begin(), phrases.end(),
        [](const auto& one, const auto& other) { return one.first.size() > other.first.size(); });
    for (auto& [phrase, mark] : phrases)
        for (std::size_t at = 0; !phrase.empty() && (at = text.find(phrase, at)) != std::u32string::npos;
             at += phrase.size()) {
            auto first = links.begin() + long(at), end = first + long(phrase.size());
            if (std::all_of(first, end, [](int link) { return link == NoLink; }))
                std::fill(first, end, std::exchange(mark, ColouredOnly));
        }
}

int brimTextMeshClickable::LinkAt(int index) {
    int place = FormattedText().PlaceInOriginal(index);
    return place < 0 ? NoLink : links[place];
}

Color brimTextMeshClickable::ColorAt(int index, bool isLower, const InlineStyler& styler) {
    return LinkAt(index) == NoLink ? brimTextMesh::ColorAt(index, isLower, styler) : LinkColor();
}

void brimTextMeshClickable::PlaceLinks() {
    for (ClickableLink& link : clickables) link.lines.clear();
    const brimColoredText& text = FormattedText();
    const std::vector<Vector3>& corners = CachedMesh().Vertices();
    float bottom = Data().YAnchorForHeight(Data().Measure(text).y) + Data().FontInst()->resultMeshCustomOffset.y;
    for (int i = 0, corner = 0; i < text.Length(); i++) {
        if (text[i] == '\n') {
            bottom -= Data().ActualLineSpaceHeight();
            continue;
        }
        if (int link = LinkAt(i); link >= 0) {
            std::vector<Rect>& lines = clickables[link].lines;
            if (lines.empty() || lines.back().y != bottom)
                lines.push_back({corners[corner].x, bottom, 0, Data().ActualLineHeight()});
            lines.back().width = corners[corner + 1].x - lines.back().x;
        }
        corner += 4;
    }
    for (ClickableLink& link : clickables) PlaceColliders(link);
    Underline();
}

void brimTextMeshClickable::PlaceColliders(ClickableLink& link) const {
    if (!link.boxCollider) return;
    Matrix toCollider = Between(GetTransform(), link.boxCollider->GetTransform());
    while (link.furtherColliders.size() + 1 < link.lines.size())
        link.furtherColliders.push_back(link.boxCollider->Owner().AddComponent<BoxCollider>());
    for (std::size_t i = 0; i <= link.furtherColliders.size(); i++) {
        BoxCollider& box = i == 0 ? *link.boxCollider : *link.furtherColliders[i - 1];
        // Where there is no line it can't be touched.
        box.size = Vector3(0);
        if (i >= link.lines.size()) continue;
        box.center = Vector3(toCollider * Vector4(link.lines[i].Center(), 0, 1));
        box.size = glm::abs(Vector3(toCollider * Vector4(link.lines[i].Size() + colliderExtends, 100, 0)));
    }
}

void brimTextMeshClickable::Underline() {
    if (!underlining) underlining = SceneObject::Create("Underlining", &Owner())->AddComponent<Underlining>();
    underlining->Owner().SetLayer(Owner().Layer());
    underlining->SetSortingOrder(SortingOrder());
    underlining->GetTransform().SetLocalPosition({0, 0, -0.01f}); // above the letters
    Shape shape;
    float percent = Data().ActualLineHeight() / 100;
    for (const ClickableLink& link : clickables)
        for (Rect line : link.lines) {
            int first = static_cast<int>(shape.vertices.size());
            float middle = line.y + lineUpOffset * percent, half = lineThickness * percent;
            for (float y : {middle - half, middle + half})
                for (float x : {line.x, line.XMax()}) shape.vertices.push_back({x, y, 0});
            for (int offset : {0, 1, 2, 1, 3, 2}) shape.triangles.push_back(first + offset);
        }
    shape.colors.assign(shape.vertices.size(), LinkColor());
    underlining->Draw(std::move(shape));
}

}
