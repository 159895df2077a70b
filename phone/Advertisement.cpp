#include "phone/Advertisement.h"

#include "engine/core/Time.h"
#include "phone/Advertising.h"
#include "phone/Widgets.h"

namespace Phone {

using namespace Engine;
using namespace Widgets;

void Facets::Update() {
    if (isStill) return;
    time += Time::UnscaledDelta();
    MarkChanged();
}

void Facets::Fill(GraphicMesh& mesh) {
    const Color night{0.05f, 0.04f, 0.16f}, violet{0.35f, 0.2f, 0.62f}, rose{1, 0.42f, 0.5f}, sun{1, 0.78f, 0.5f};
    Rect area = GetRectTransform().GetRect();
    // A fixed scatter, so that every frame has the same facets.
    auto scatter = [](int column, int row, int salt) {
        unsigned bits = unsigned(column * 73856093) ^ unsigned(row * 19349663) ^ unsigned(salt * 83492791);
        bits = (bits ^ (bits >> 13)) * 1274126177u;
        return float((bits >> 8) & 0xffff) / 65535 - 0.5f;
    };
    auto corner = [&](int column, int row) {
        bool isEdgeX = column == 0 || column == columns, isEdgeY = row == 0 || row == rows;
        Vector2 part{(float(column) + (isEdgeX ? 0 : 0.7f * scatter(column, row, 1))) / float(columns), (float(row) + (isEdgeY ? 0 : 0.7f * scatter(column, row, 2))) / float(rows)};
        return part;
    };
    auto add = [&](Vector2 a, Vector2 b, Vector2 c, float tilt) {
        Vector2 middle = (a + b + c) / 3.0f;
        float height = middle.y;
        Color color = height < 0.35f ? Lerp(night, violet, height / 0.35f) : height < 0.7f ? Lerp(violet, rose, (height - 0.35f) / 0.35f) : Lerp(rose, sun, (height - 0.7f) / 0.3f);
        float light = 0.16f * tilt + 0.1f * std::sin(time * 0.9f + tilt * 5 + middle.x * 4 - middle.y * 6);
        color = light > 0 ? Lerp(color, Color::White, light) : Lerp(color, night, -1.6f * light);
        color.a = 1;
        int first = static_cast<int>(mesh.corners.size());
        // The inside of a shape that is far larger than the facet.
        for (Vector2 part : {a, b, c}) mesh.corners.push_back({Vector3(area.x + part.x * area.width, area.y + part.y * area.height, 0), color, {0, 0}, {2, 0}, {1000, 1000}});
        for (int i = 0; i < 3; i++) mesh.triangles.push_back(first + i);
    };
    for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++) {
            Vector2 a = corner(column, row), b = corner(column + 1, row), c = corner(column, row + 1), d = corner(column + 1, row + 1);
            float first = 2 * scatter(column, row, 3), second = 2 * scatter(column, row, 4);
            if (scatter(column, row, 5) > 0) add(a, c, b, first), add(b, c, d, second);
            else add(a, c, d, first), add(a, d, b, second);
        }
}

void Advertisement::OnAwake() {
    isVideo = Advertising::Shown() == Advertising::RewardedVideo;
    length = isVideo ? VideoSeconds : InterstitialSeconds;
    Ref<SceneObject> owner = &Owner();
    owner->GetComponent<Image>()->SetColor({0.05f, 0.04f, 0.16f});
    auto art = SceneObject::Create("Facets", owner);
    RectOf(*art).Stretch();
    art->AddComponent<Facets>()->SetTakesTouches(false);

    auto card = AddBox("Card", owner, {0, 0}, {920, 400}, Paper, 56);
    RectOf(*card).SetAnchors({0.5f, 0}, {0.5f, 0});
    RectOf(*card).SetAnchoredPosition({0, 330});
    AddText(card, {0, 110}, {800, 50}, "ADVERTISEMENT", 30, Quiet, FontWeight::Bold, Corner::MiddleLeft);
    AddText(card, {0, 40}, {800, 90}, isVideo ? "Watch to the end for your reward" : "A short break", 50, Ink, FontWeight::Bold, Corner::MiddleLeft);
    AddText(card, {0, -40}, {800, 60}, "Nothing is loaded from the network.", 36, Quiet, FontWeight::Regular, Corner::MiddleLeft);
    AddBox("Track", card, {0, -120}, {800, 12}, {0.9f, 0.9f, 0.95f}, 6);
    progress = AddBox("Progress", card, {-400, -120}, {12, 12}, Accent, 6)->GetComponent<Image>();
    RectOf(*progress).SetPivot({0, 0.5f});

    close = AddButton(owner, {0, 0}, {250, 92}, "", {0.05f, 0.04f, 0.16f, 0.72f}, Paper);
    close->Owner().SetName("Close");
    RectTransform& place = RectOf(*close);
    place.SetAnchors({1, 1}, {1, 1});
    place.SetAnchoredPosition({-185, -150});
    closeText = close->Owner().GetComponentsBelow<TextGraphic>()[0];
    close->OnClick += [this] { Advertising::Close(!isVideo || age >= length); };
    Update();
    FadeIn(owner);
}

void Advertisement::Update() {
    age += Time::UnscaledDelta();
    float part = Clamp01(age / length);
    bool isOver = age >= length;
    RectOf(*progress).SetSizeDelta({12 + 788 * part, 12});
    int left = static_cast<int>(std::ceil(length - age));
    closeText->SetText(isOver ? "Close" : (isVideo ? "Skip  " : "") + std::to_string(left));
    close->SetInteractable(isVideo || isOver);
}

}
