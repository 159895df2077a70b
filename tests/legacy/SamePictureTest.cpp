// What one sees and touches follows from the settings alone, not from how they came about. Each history gives a
// component settings in any order, while it sleeps, is copied or moves from scene to scene, and its end has to look
// like one that got the same settings at once. HISTORIES=10000 plays more of them, SEED=2 others; a failing one is told
// without the steps that don't matter. SHOTS=FOLDER keeps the last two pictures.
#include <random>

#include "engine/assets/Template.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/scene/Instantiate.h"
#include "legacy/gui/ButtonAnimations.h"
#include "legacy/gui/CellHandlers.h"
#include "legacy/gui/GUIControl.h"
#include "legacy/gui/Grid.h"
#include "legacy/gui/ShapeMeshes.h"
#include "legacy/gui/brimUIMask.h"
#include "legacy/gui/brimUIScrollView.h"
#include "legacy/textures/tmBatchingManager.h"
#include "legacy/textures/tmSettings.h"
#include "legacy/textures/tmTextureRender.h"
#include "legacy/toolkit/CircleColoredMesh.h"
#include "legacy/toolkit/LocalisationManager.h"
#include "legacy/toolkit/SpriteRenderInitializer.h"
#include "legacy/toolkit/brimMySpriteFromTexture.h"
#include "legacy/toolkit/brimProgressBar.h"
#include "legacy/toolkit/brimTextMeshClickable.h"
#include "legacy/tweens/Tweener.h"
#include "tests/legacy/LegacyFixture.h"

namespace Modules::Legacy {

namespace {

// Two rows of four fields.
Ref<Texture> Paint(int width, int height, std::vector<Color32> colors) {
    auto texture = Make<Texture>(width, height);
    std::vector<Color32> pixels;
    // Both divisions are whole-number ones, done after the multiplication: in 64 by 32 the pixel
    // at x 40, y 20 gives 1 * 4 + 2, the seventh colour. So the list needs eight colours, the row
    // of y 0 first.
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) pixels.push_back(colors[y * 2 / height * 4 + x * 4 / width]);
    texture->SetPixels(pixels);
    // Point filtering keeps the edges of the fields hard instead of blending neighbouring colours.
    texture->SetFilter(FilterMode::Point);
    return texture;
}

constexpr Color32 Red{255, 0, 0}, Green{0, 255, 0}, Blue{0, 0, 255}, White{255, 255, 255}, None{0, 0, 0, 0};

Ref<Mesh> Square(float width, float height) {
    auto mesh = Make<Mesh>();
    mesh->SetVertices({{0, 0, 0}, {width, 0, 0}, {0, height, 0}, {width, height, 0}});
    mesh->SetTexCoords(0, {{0, 0}, {1, 0}, {0, 1}, {1, 1}});
    // Corners 0 and 3 are the shared diagonal, and both triangles run the same way round; turning
    // one of them would make it face the other way. Bounds come last, as they are worked out from
    // the vertices.
    mesh->SetTriangles({0, 3, 1, 2, 3, 0});
    mesh->RecalculateBounds();
    return mesh;
}

// What settings refer to. One picture is still on its way: until it comes there is only a small dark one.
struct Supplies {
    Ref<Texture> picture = Paint(64, 32, {Red, Green, Blue, None, White, White, Red, Green}),
                 late = Paint(4, 4, std::vector<Color32>(8));
    // Members are set up in the order they stand in, so pictures and regions must stay above the
    // collections made from them. The regions are 32 pixels wide while the late picture is 4 by 4
    // at first; they fit once the one of 64 by 32 has come.
    std::vector<brimSpriteRegion> regions{{"left", {0, 0, 32, 32}, Anchor::MiddleCenter, ColliderType::Box},
        {"right", {32, 0, 32, 32}, Anchor::LowerLeft}};
    Ref<brimSpriteCollectionData> sprites = brimSpriteCollectionData::FromTexture(picture, regions),
                                  lateSprites = brimSpriteCollectionData::FromTexture(late, regions);
    Ref<brimFontData> font = brimFontData::FromFont(Font::Bold(), 20), other = brimFontData::FromFont(Font::Bold(), 30);
    Ref<Material> material = Make<Material>("brim/BlendVertexColor"), second = Make<Material>("brim/BlendVertexColor"),
                  plain = Make<Material>("brim/BlendVertexColor"), spark = Make<Material>("Particle");
    Ref<Mesh> square = Square(20, 20), wide = Square(50, 10);

    Supplies() {
        material->SetMainTexture(picture);
        second->SetMainTexture(late);
    }
    void LetPictureCome() {
        // Encoded once and kept for the many histories. Decode fills the texture that collections
        // and materials already refer to, instead of handing them a new one, so whatever is drawn
        // with it has to notice by itself that size and pixels have changed.
        static const Bytes file = Paint(64, 32, {Blue, Blue, White, Red, Green, None, Green, Blue})->EncodePng();
        late->Decode(file);
    }
};

using Change = std::function<void(SceneObject&, Supplies&)>;
// One thing that can be set, with a change for each value to try. Histories refer to settings and
// values by their place in the lists. There must be at least one value, since MakeHistory takes a
// remainder by their count.
struct Setting {
    std::string name;
    std::vector<Change> values;
};
struct Kind {
    std::string name;
    std::vector<Setting> settings;
    // The text is put between the brackets of a components array. To add children it closes that
    // array itself and opens a children array, which it leaves open: the bracket that Create adds
    // ends whichever came last.
    std::string components; // and what lies below, as a template says it
    int rest = 3;           // frames until it has come to rest
};
std::ostream& operator<<(std::ostream& out, const Kind& kind) { return out << kind.name; }

// A setter, with the values to try.
template <class T, class Value>
Setting With(std::string name, void (T::*set)(Value), std::vector<std::decay_t<Value>> values) {
    // T comes from where the setter is declared: &brimBaseSprite::SetColor asks the object for a
    // brimBaseSprite, whichever sprite it has. Of several methods of one name the pattern takes
    // the one with a single parameter, as for SetSprite with the numbers 0 and 1.
    Setting setting{std::move(name), {}};
    for (const std::decay_t<Value>& value : values) // a list of switches only pretends to hold them
        setting.values.push_back([=](SceneObject& object, Supplies&) { (*object.GetComponent<T>().*set)(value); });
    return setting;
}
// The same with what only the supplies have.
template <class T, class Value, class... Supplied>
Setting From(std::string name, void (T::*set)(Value), Supplied... values) {
    // The values are pointers to members of Supplies, followed when the change is made. So the
    // lists can be built before there are any Supplies, and each run draws on its own.
    return {std::move(name),
        {[=](SceneObject& object, Supplies& supplies) { (*object.GetComponent<T>().*set)(supplies.*values); }...}};
}

using Settings = std::vector<Setting>;
Settings operator+(Settings some, const Settings& more) {
    // some is a copy, so shared lists such as sprite and text stay as they are for the next kind.
    some.insert(some.end(), more.begin(), more.end());
    return some;
}

Change Sprite(int id, Ref<brimSpriteCollectionData> Supplies::*collection) {
    return [=](SceneObject& object, Supplies& supplies) {
        object.GetComponent<brimBaseSprite>()->SetSprite(supplies.*collection, id);
    };
}

const std::vector<Color> colors{{1, 0.5f, 0, 1}, {1, 1, 1, 0.5f}, Color::Clear};
const std::vector<Vector2> sizes{{50, 20}, {16, 48}, {0, 30}};
const Setting order{"order",
    {[](SceneObject& object, Supplies&) { object.GetComponent<brimBaseMesh>()->SetSortingOrder(-3); },
        [](SceneObject& object, Supplies&) { object.GetComponent<brimBaseMesh>()->SetSortingOrder(5); },
        [](SceneObject& object, Supplies&) {
            // Goes past the component and straight to its renderer. A later rebuild or copy has to
            // keep the 7 as if it had been set the usual way.
            object.GetComponent<brimBaseMesh>()->CachedRenderer().SetSortingOrder(7);
        }}};
const Settings sprite{
    {"sprite",
        {Sprite(0, &Supplies::sprites), Sprite(1, &Supplies::sprites), Sprite(0, &Supplies::lateSprites),
            Sprite(1, &Supplies::lateSprites),
            [](SceneObject& object, Supplies&) { object.GetComponent<brimBaseSprite>()->SetSprite({}, 0); }}},
    With("color", &brimBaseSprite::SetColor, colors),
    With("scale", &brimBaseSprite::SetScale, {{1, 1, 1}, {-1.5f, 0.5f, 1}, {0.25f, -1, 1}}), order};
// The word title is also the key in the tables that Translate gets, so Language events can bear on
// it. The empty text, the line break and the colour tag are there as edge cases.
const Settings text{From("font", &brimTextMesh::SetFont, &Supplies::font, &Supplies::other),
    With("text", &brimTextMesh::SetText, {"", "title", "Hi 1234", "a\n<color=rgb(255;0;0)>bc</color>"}),
    With("color", &brimTextMesh::SetColor, colors), With("color2", &brimTextMesh::SetColor2, colors),
    With("gradient", &brimTextMesh::SetUseGradient, {true, false}),
    With("length", &brimTextMesh::SetMaxTextLength, {30, 0}),
    With("break", &brimTextMesh::SetBreakMode, {LineBreakMode::LineBreak, LineBreakMode::ThreeDots}),
    With("anchor", &brimTextMesh::SetAnchor, {TextAnchor::UpperLeft, TextAnchor::LowerRight}), order};
const Settings quad{With("size", &QuadMesh::SetSize, sizes),
    With("scale", &QuadMesh::SetScale, {{2, 1}, {0.5f, 0.75f}}),
    With("offset", &QuadMesh::SetOffset, {{0.25f, 0.5f}, {0, 0}}),
    With("anchor", &QuadMesh::SetAnchor, {Anchor::UpperLeft, Anchor::LowerCenter}),
    From("material", &brimBaseMesh::SetCurrentMaterial, &Supplies::material, &Supplies::second), order};
const Settings drawn{
    With("color", &DrawableMesh::SetColor, colors), With("scale", &DrawableMesh::SetScale, {{0.5f, 2}, {1, 1}}), order};

// Calls something on the component of a child, or of the object itself.
template <class T> Change On(std::string path, std::function<void(T&)> call) {
    // The component is looked up at the moment of the change and not kept, so the same change
    // works on a copy of the object and on the fresh one it is compared with.
    return
        [=](SceneObject& object, Supplies&) { call(*(path.empty() ? object : *object.Find(path)).GetComponent<T>()); };
}
template <class T, class Value>
Setting Field(std::string name, std::string path, Value T::*field, std::vector<Value> values, void (T::*shows)()) {
    // For what is a bare field: writing it shows nothing by itself, so the method that puts it
    // into effect, such as Grid::Reposition, is called in the same change.
    Setting setting{std::move(name), {}};
    for (Value value : values)
        setting.values.push_back(On<T>(path, [=](T& component) {
            component.*field = value;
            (component.*shows)();
        }));
    return setting;
}

Change Built(Change change) {
    return [=](SceneObject& object, Supplies& supplies) {
        change(object, supplies);
        object.GetComponent<brimBaseSprite>()->ForceBuild();
    };
}
Change Grown(Vector3 scale) {
    return On<brimBaseSprite>("", [=](brimBaseSprite& shown) { shown.SetScale(scale); });
}
Change Bridged(int id, Ref<brimSpriteCollectionData> Supplies::*collection) {
    return [=](SceneObject& object, Supplies& supplies) {
        object.GetComponent<SpriteRenderInitializer>()->SetSprite(supplies.*collection, id);
    };
}
Change Laid(Rect room) {
    return On<GUILayouter>("", [=](GUILayouter& layouter) { layouter.SetOccupiedPixels(room); });
}
Change Sized(float size) {
    return [=](SceneObject& page, Supplies&) {
        // The cell gets its size directly, so the layouter is told to lay out again.
        page.Find("one")->GetComponent<GUILayoutCell>()->SetSizeValue(size);
        page.GetComponent<GUILayouter>()->UpdateLayout();
    };
}
Change Pictured(const char* part, Ref<brimSpriteCollectionData> Supplies::*collection, int id) {
    return [=](SceneObject& page, Supplies& supplies) {
        page.Find(part)->GetComponent<brimSprite>()->SetSprite(supplies.*collection, id);
    };
}
Change Named(const char* name, Ref<brimSpriteCollectionData> Supplies::*collection) {
    return [=](SceneObject& object, Supplies& supplies) {
        // GUIButtonStateSwitcher has its own name for the picture of the unpressed state, so both
        // are told. With the sprite alone, letting go of the button could bring back another
        // picture than the one set.
        object.GetComponent<brimBaseSprite>()->SetSprite(supplies.*collection, name);
        object.GetComponent<GUIButtonStateSwitcher>()->SetNormalSpriteName(name);
    };
}
Change Large(float scale) {
    return [=](SceneObject& object, Supplies&) { object.GetTransform().SetLocalScale(Vector3(scale)); };
}
Change Counted(double value, bool immediately) {
    // The third argument goes with the value: 0 and 4 get "a", 12 and 7 get "x". Only 7 is asked
    // for at once; the others may be cut short by the next change, and the 20 frames of rest have
    // to be enough to arrive.
    return On<GUIDynamicCounter>(
        "", [=](GUIDynamicCounter& counter) { counter.SetValue(value, immediately, value > 5 ? "x" : "a"); });
}
Change Filled(float amount) {
    return On<brimClippedSpriteProgressBar>("", [=](brimClippedSpriteProgressBar& bar) { bar.SetFillAmount(amount); });
}
Change Scrolled(float offset) {
    return On<brimUIScrollView>("", [=](brimUIScrollView& view) { view.SetContentOffsetValue(offset); });
}

// One test is made for each entry. The lists above have to stay above, as this table copies from
// them while the program starts. The number at the end is the rest in frames: Control gets 30, as
// its tween takes 0.1 seconds, while entries without a number get 3. Components in the text find
// each other by paths from the subject, with "." for the subject itself.
const std::vector<Kind> kinds{
    {"Sprite", sprite, R"({ "type": "brimSprite" })"},
    {"SlicedSprite",
        sprite +
            Settings{With("dimensions", &brimSlicedSprite::SetDimensions, sizes),
                With("anchor", &brimSlicedSprite::SetAnchor, {Anchor::UpperLeft, Anchor::LowerCenter}),
                With("border", &brimSlicedSprite::SetBorderOnly, {true, false})},
        R"({ "type": "brimSlicedSprite" })"},
    {"TouchedPanel",
        sprite +
            Settings{With("dimensions", &brimSlicedSprite::SetDimensions, sizes),
                With("box", &brimSlicedSprite::SetCreateBoxCollider, {true})},
        R"({ "type": "BoxCollider" }, { "type": "brimSlicedSprite" })"},
    {"ClippedSprite",
        sprite + Settings{With("clip", &brimClippedSprite::SetClipRect, {{0, 0, 0.5f, 1}, {1, 0, -0.3f, 1}})},
        R"({ "type": "brimClippedSprite" })"},
    {"ProgressBar",
        sprite +
            Settings{With("fill", &brimProgressBar::SetFillAmount, {0, 0.3f, 0.8f}),
                With("direction", &brimProgressBar::SetFillDirection,
                    {FillDirection::Horizontal, FillDirection::Radial90, FillDirection::Radial180}),
                With("invert", &brimProgressBar::SetInvert, {true, false})},
        R"({ "type": "brimProgressBar" })"},
    {"WholeTexture",
        {From("texture", &brimMySpriteFromTexture::SetTexture, &Supplies::picture, &Supplies::late),
            With("color", &brimBaseSprite::SetColor, colors), order},
        R"({ "type": "brimSprite" }, { "type": "brimMySpriteFromTexture" })"},
    {"Text", text, R"({ "type": "brimTextMesh" })"},
    {"TextOfAnotherMaterial",
        text + Settings{From("material", &brimBaseMesh::SetCurrentMaterial, &Supplies::material, &Supplies::plain)},
        R"({ "type": "brimTextMesh" })"},
    {"NumberedSprite",
        {With("number", &brimBaseSprite::SetSprite, {0, 1}),
            From("collection", &brimBaseSprite::SetCollection, &Supplies::sprites, &Supplies::lateSprites)},
        R"({ "type": "brimSprite" })"},
    {"Link", text + Settings{With("link color", &brimTextMeshClickable::SetClickableColor, colors)},
        R"({ "type": "BoxCollider", "size": [0, 0, 0] }, { "type": "brimTextMeshClickable", "clickables": [ { "clickableText": "i", "boxCollider": "." } ] })"},
    {"ColorQuad", quad + Settings{With("color", &ColorQuad::SetColor, colors)}, R"({ "type": "ColorQuad" })"},
    {"GradientQuad",
        quad +
            Settings{With("direction", &GradientQuad::SetGradientDirection,
                {GradientDirection::Vertical, GradientDirection::Horizontal})},
        R"({ "type": "GradientQuad", "gradientColors": { "colorKeys": [ { "time": 0, "color": "#FF0000" }, { "time": 1, "color": "#0000FF" } ] } })"},
    {"Ring",
        drawn +
            Settings{With("stretch", &TorMesh::SetStretchSize, {{10, 0}, {0, 15}}),
                With("corners", &TorMesh::SetVertexCount, {5, 30})},
        R"({ "type": "TorMesh" })"},
    {"Trapezoid", drawn + Settings{With("height", &TrapezoidMesh::SetHeight, {10, 40})},
        R"({ "type": "TrapezoidMesh", "topWidth": 20, "bottomWidth": 30 })"},
    {"Disc",
        {{"sprite", {Built(Sprite(0, &Supplies::sprites)), Built(Sprite(1, &Supplies::sprites))}},
            {"size", {Built(Grown({10, 15, 1})), Built(Grown({20, 20, 1}))}}, order},
        R"({ "type": "CircleColoredMesh" })"},
    {"EngineSprite",
        {{"sprite", {Bridged(0, &Supplies::sprites), Bridged(1, &Supplies::lateSprites)}},
            {"anchor",
                {On<SpriteRenderInitializer>("",
                     [](SpriteRenderInitializer& bridge) {
                         bridge.SetAnchorPoint(Anchor::LowerLeft);
                         bridge.ForceBuild();
                     }),
                    On<SpriteRenderInitializer>("",
                        [](SpriteRenderInitializer& bridge) {
                            bridge.SetAnchorPoint(Anchor::UpperCenter);
                            bridge.ForceBuild();
                        })}}},
        R"({ "type": "SpriteRenderer" }, { "type": "SpriteRenderInitializer", "targetPixelsPerMeter": 1 })"},
    {"AtlasPart",
        {From("mesh", &tmTextureRender::SetMesh, &Supplies::square, &Supplies::wide),
            From("material", &tmTextureRender::SetMaterial, &Supplies::material, &Supplies::plain),
            With("atlas", &tmTextureRender::SetMainTexCollectionGUID, {"abc", "def"}),
            With("texture", &tmTextureRender::SetMainTextureID, {"1", "2"})},
        R"({ "type": "tmTextureRender" })", 6},
    {"Page",
        {{"room", {Laid({0, 0, 60, 30}), Laid({0, 0, 40, 50})}}, {"cell", {Sized(10), Sized(25)}},
            {"picture",
                {Pictured("one/picture", &Supplies::sprites, 0), Pictured("one/picture", &Supplies::lateSprites, 1)}}},
        R"({ "type": "GUILayouter", "isRootLayouter": false } ], "children": [
            { "name": "one", "components": [ { "type": "GUILayoutCell", "layoutHandlerObjects": [ "one/picture" ] } ],
              "children": [ { "name": "picture", "components": [ { "type": "brimSprite" } ] } ] },
            { "name": "two", "components": [ { "type": "GUILayoutCell", "cellType": "Flexible", "sizeValue": 1, "layoutHandlerObjects": [ "two/mask", "two/touch" ] } ],
              "children": [ { "name": "mask", "components": [ { "type": "brimUIMask" } ] },
                { "name": "touch", "components": [ { "type": "BoxCollider" }, { "type": "GUICellColliderSetter", "rePositionPlace": "one" } ] } ] } )"},
    {"Grid",
        {Field("width", "", &Grid::cellWidth, {12, 20}, &Grid::Reposition),
            Field("line", "", &Grid::maxPerLine, {1, 2}, &Grid::Reposition),
            Field("way", "", &Grid::arrangement, {Arrangement::Vertical, Arrangement::Horizontal}, &Grid::Reposition)},
        R"({ "type": "Grid", "cellHeight": 14 } ], "children": [ { "components": [ { "type": "ColorQuad", "size": [10, 10] } ] },
            { "components": [ { "type": "ColorQuad", "size": [8, 8] } ] }, { "components": [ { "type": "ColorQuad", "size": [6, 6] } ] } )"},
    {"Control",
        {{"state",
            {On<GUIControl>("", [](GUIControl& control) { control.Show(); }),
                On<GUIControl>("", [](GUIControl& control) { control.Hide(); }),
                On<GUIControl>("", &GUIControl::ShowImmediately), On<GUIControl>("", &GUIControl::HideImmediately)}}},
        R"({ "type": "GUIControl", "tweensData": [ { "tween": "part" } ], "deactivateOnHideObjects": [ "part" ] } ], "children": [ { "name": "part",
            "components": [ { "type": "ColorQuad", "size": [20, 20] }, { "type": "TweenScale", "duration": 0.1 } ] } )",
        30},
    {"List", {{"offset", {Scrolled(10), Scrolled(35)}}, With("length", &brimUIScrollView::SetContentLength, {40, 60})},
        R"({ "type": "brimUIScrollView", "contentContainer": "content" } ], "children": [ { "name": "content",
            "children": [ { "components": [ { "type": "ColorQuad", "size": [20, 20] } ] } ] }, { "name": "begin" },
            { "name": "end", "components": [ { "type": "Transform", "position": [0, -40, 0] } ] },
            { "name": "bar", "components": [ { "type": "brimSprite" }, { "type": "SimpleScrollBar", "scrollView": ".",
                "beginTransform": "begin", "endTransform": "end", "barSprite": "bar" } ],
              "children": [ { "components": [ { "type": "ColorQuad", "size": [5, 5] } ] } ] } )"},
    {"ButtonStates",
        {{"sprite",
             {Named("left", &Supplies::sprites), Named("right", &Supplies::sprites),
                 Named("right", &Supplies::lateSprites)}},
            With("dimensions", &brimSlicedSprite::SetDimensions, sizes)},
        R"({ "type": "brimSlicedSprite" }, { "type": "brimUIItem" }, { "type": "GUIButtonStateSwitcher", "buttonSprite": ".", "pressedSpriteName": "left",
            "contentRoot": "content", "pressedOffset": -6 } ], "children": [ { "name": "content", "components": [ { "type": "Transform", "position": [0, 0, -1] }, { "type": "ColorQuad", "size": [8, 8] } ] } )"},
    {"ButtonScaler", {{"scale", {Large(0.5f), Large(1), Large(2)}}},
        R"({ "type": "BoxCollider", "size": [20, 20, 1] }, { "type": "brimUIItem" }, { "type": "UIButtonScaler", "upDuration": 0.1 } ],
            "children": [ { "components": [ { "type": "ColorQuad", "size": [20, 20] } ] } )",
        10},
    {"Counter",
        {From("font", &brimTextMesh::SetFont, &Supplies::font, &Supplies::other),
            {"value", {Counted(0, false), Counted(4, false), Counted(12, false), Counted(7, true)}}},
        R"({ "type": "brimTextMesh" }, { "type": "GUIDynamicCounter", "counterLabel": ".", "filterValue": 0.5 })", 20},
    // They turn as they like: one of a single colour fills the screen.
    {"Particles",
        {From("material", &tmTextureRender::SetMaterial, &Supplies::spark),
            With("atlas", &tmTextureRender::SetMainTexCollectionGUID, {"abc", "def"}),
            With("texture", &tmTextureRender::SetMainTextureID, {"3", "4"})},
        R"({ "type": "ParticleSystem", "speed": { "minimum": 0, "maximum": 0 }, "size": { "minimum": 1e5, "maximum": 1e5 }, "rate": 0,
            "lifetime": { "minimum": 1e6, "maximum": 1e6 }, "bursts": [ { "count": 1 } ] }, { "type": "tmParticleSystemRender" })"},
    {"CellMesh",
        {{"room", {Laid({0, 0, 60, 30}), Laid({0, 0, 40, 50})}},
            {"picture",
                {Pictured("cell/picture", &Supplies::sprites, 0),
                    Pictured("cell/picture", &Supplies::lateSprites, 1)}}},
        R"({ "type": "GUILayouter", "isRootLayouter": false } ], "children": [
            { "name": "cell", "components": [ { "type": "GUILayoutCell", "cellType": "Flexible", "sizeValue": 1, "layoutHandlerObjects": [ "cell/picture" ] } ],
              "children": [ { "name": "picture", "components": [ { "type": "GUIMesh", "isUniformScale": false }, { "type": "brimSprite" } ] } ] } )"},
    {"ClippedBar", sprite + Settings{{"fill", {Filled(0), Filled(0.3f), Filled(0.8f)}}},
        R"({ "type": "brimClippedSprite" }, { "type": "brimClippedSpriteProgressBar", "clippedSprite": ".", "isInversed": true })"},
    {"Mask",
        {Field("size", "", &brimUIMask::size, sizes, &brimUIMask::Build),
            Field("box", "", &brimUIMask::createBoxCollider, {true, false}, &brimUIMask::Build)},
        R"({ "type": "brimUIMask" })"},
};

// Count is the number of events and not one itself: MakeHistory draws below it. EventNames is read
// by the same numbers, so a new event needs its name at the same place.
enum class Event { Set, Frame, Sleep, Wake, Off, On, Copy, NextScene, Picture, Batch, Language, Popup, Touch, Count };
constexpr const char* EventNames[] = {"set", "frame", "sleep", "wake", "off", "on", "copy", "next scene", "picture",
    "batch", "language", "popup", "touch"};
// For Set, setting and value are places in the kind's lists. The other events pay no heed to
// setting, and NextScene, Language, Popup and Touch read value as a switch, 0 or 1.
struct Moment {
    Event event;
    std::size_t setting = 0, value = 0;
};
using History = std::vector<Moment>;

// Plays a history on one object and takes down what is seen, then gives a fresh object the last
// value of each setting and compares the two. They live one after the other in the same scene,
// with the same camera, paper and popup, so that a difference comes from the object's past.
struct SamePictureTest : AssetsTest, testing::WithParamInterface<Kind> {
    SamePictureTest() {
        // 68 by 120 pixels and a half height of 60 units make a unit one pixel, and keep a picture
        // small that is taken twice for a history.
        Graphics::SetScreenPixels(68, 120);
        camera->SetFitsScreen(false);
        camera->SetOrthographicSize(60);
        // Something to lie on, or below.
        Add<ColorQuad>("paper", {5, 0, 0})->SetSize({40, 40});
        tmSettings::Instance()->batching = tmSettings::Instance()->rebuildMesh = true;
        Files::CreateFolder(folder / "Resources/tmResources");
        // The two atlases differ in the row from which textures 2, 3 and 4 are cut, so changing
        // the atlas can be seen. 3 and 4 are a quarter wide and half high, which is exactly one
        // field of a single colour, as Particles needs it.
        for (std::string name : {"abc", "def"}) {
            const std::string row = name == "abc" ? "0" : "0.5";
            Write((name + ".json").c_str(),
                R"({ "$type": "tmTextureCollectionPlatform", "assetPath": "Atlas )" + name +
                    R"(", "collectionGuid": ")" + name + R"(@fhd", "textureDefenitions": [
                    { "textureName": "one", "textureGuid": "1", "uv": { "x": 0.5, "width": 0.5, "height": 0.5 } },
                    { "textureName": "two", "textureGuid": "2", "uv": { "y": )" +
                    row + R"(, "width": 0.5, "height": 0.5 } },
                    { "textureName": "plain", "textureGuid": "3", "uv": { "y": )" +
                    row + R"(, "width": 0.25, "height": 0.5 } },
                    { "textureName": "other", "textureGuid": "4", "uv": { "x": 0.5, "y": )" +
                    row + R"(, "width": 0.25, "height": 0.5 } } ] })");
            Write(("tmResources/tm" + name + "@fhd.json").c_str(),
                R"({ "$type": "tmResourceCollectionLink", "collection": ")" + name + R"(" })");
            Files::WriteSafely(folder / ("Resources/Atlas " + name + ".png"),
                Paint(32, 32, {Red, Red, Green, White, Blue, Green, White, Blue})->EncodePng());
        }
        Resources::Refresh();
        NextScene(true);
    }
    // Parent of the objects under test, so that Popup events can shrink them from above.
    Ref<SceneObject> popup = SceneObject::Create("popup");

    static std::string Seen(int frames, const char* which) {
        Step(frames);
        Shoot(GetParam().name + "-" + which);
        std::string seen;
        // Alpha is left out. The colours are compared exactly: one step in one channel is a
        // difference.
        for (Color32 pixel : Look()->Pixels())
            for (int part : {pixel.r, pixel.g, pixel.b}) seen += char(part);
        // Colliders don't show in a picture, so 15 rows of 9 rays feel for them, 8 units apart and
        // on all layers. What counts is whether something is hit, not what.
        for (int y = -56; y < 60; y += 8)
            for (int x = -32; x < 34; x += 8) seen += Raycast({x, y, -500}, {0, 0, 1}, 1000, -1) ? 'x' : '.';
        return seen;
    }

    static void NextScene(bool isNewFirst) {
        // Looked up before new managers are made, for those bear the same name. With isNewFirst
        // the new ones start while the old are still there, otherwise there is a moment with none;
        // objects have to get over both.
        auto last = Scene::Find("managers");
        auto make = [] {
            auto managers = SceneObject::Create("managers");
            managers->AddComponent<tmManager>();
            managers->AddComponent<tmBatchingManager>();
        };
        if (isNewFirst) make();
        DestroyNow(last);
        if (!isNewFirst) make();
    }
    static void Translate(std::string_view table) {
        // The manager is made once and then only gets other tables. It outlives the history, so
        // the fresh object is shown in the language the history ended with.
        auto manager = LocalisationManager::InstanceIfExist();
        if (!manager) manager = Add<LocalisationManager>("texts");
        manager->SetKeysFile(Make<TextAsset>(Bytes(table.begin(), table.end())));
    }

    Ref<SceneObject> Create() {
        return Instantiate(
            *Template::Read(JsonNode::Parse("{ \"components\": [ " + GetParam().components + " ] }"), "subject"),
            popup);
    }
    // Tweens and colliders are on or off by themselves.
    static void Enable(SceneObject& object, bool value) {
        for (const auto& component : object.GetComponentsBelow<Component>(true))
            if (Type::Of(*component)->Namespace() == "Modules.Legacy" && !component->As<Tweener>() &&
                !component->As<Collider>())
                component->SetEnabled(value);
    }

    static void Hold(SceneObject& object, bool value) {
        auto item = object.GetComponent<brimUIItem>();
        // Kinds without a brimUIItem have nothing to hold. The result of Press is cast away
        // because both arms have to be void, as Release is.
        if (item) value ? void(item->Press({})) : item->Release();
    }

    bool EndsTheSame(const History& history) {
        const Kind& kind = GetParam();
        // Keeps the last value for each setting, sorted by the setting's place. From dimensions 1,
        // color 0, dimensions 2 there remain color 0 and dimensions 2, so the fresh object gets
        // fewer calls and in another order. Other events aren't noted: they have to leave no mark.
        std::map<std::size_t, std::size_t> chosen;
        std::string seen;
        {
            // The block ends the life of these supplies before the second run makes its own, so
            // that a picture that has come here isn't carried over.
            Supplies supplies;
            auto object = Create();
            for (auto [event, setting, value] : history) switch (event) {
                case Event::Set:
                    chosen[setting] = value;
                    kind.settings[setting].values[value](*object, supplies);
                    break;
                case Event::Frame: Step(); break;
                case Event::Sleep:
                case Event::Wake: object->SetActive(event == Event::Wake); break;
                case Event::Off:
                case Event::On: Enable(*object, event == Event::On); break;
                // The copy is made first, from the object as it stands, then takes its place, and
                // the old one goes. Later steps work on the copy, which must have taken over the
                // settings.
                case Event::Copy: Destroy(std::exchange(object, Instantiate(*object, popup))); break;
                case Event::NextScene: NextScene(value); break;
                case Event::Picture: supplies.LetPictureCome(); break;
                case Event::Batch:
                    // A mesh that has a tmBatchObject is passed over, so a second Batch adds none.
                    // Batching isn't undone at the end, as it must not change the picture.
                    for (const auto& mesh : object->GetComponentsBelow<brimBaseMesh>(true))
                        if (!mesh->BatchObject()) mesh->Owner().AddComponent<tmBatchObject>();
                    break;
                case Event::Language: Translate(value ? "title,Hei" : "title,Ahoi"); break;
                case Event::Popup: popup->GetTransform().SetLocalScale(value ? 0.1f : 0); break;
                case Event::Touch: Hold(*object, value); break;
                case Event::Count: break;
                }
            // From here on everything that isn't a setting is brought to one state: picture there,
            // object awake and switched on, popup at full size, finger off. The fresh object
            // starts out like that, so without these steps the two would rightly differ.
            supplies.LetPictureCome();
            object->SetActive(true);
            Enable(*object, true);
            popup->GetTransform().SetLocalScale(1);
            Hold(*object, false);
            seen = Seen(kind.rest, "history");
            // Gone at once, or the first object would still be in the second picture.
            DestroyNow(object);
        }
        Supplies supplies;
        supplies.LetPictureCome();
        auto object = Create();
        for (auto [setting, value] : chosen) kind.settings[setting].values[value](*object, supplies);
        bool isSame = Seen(kind.rest, "settings") == seen;
        DestroyNow(object);
        return isSame;
    }

    static History MakeHistory(const Kind& kind, std::mt19937& random) {
        History history;
        for (int i = 0; i < 12; i++) {
            // Half of all steps are settings.
            auto event = random() % 2 ? Event::Set : Event(random() % int(Event::Count));
            std::size_t setting = random() % kind.settings.size();
            // Set chooses among the values of its setting, the others between 0 and 1. The setting
            // called sprite has five values, so it gets 0 to 4. A kind without settings would make
            // the line above divide by zero.
            std::size_t count = event == Event::Set ? kind.settings[setting].values.size() : 2;
            history.push_back({event, setting, random() % count});
        }
        return history;
    }

    static std::string Tell(const Kind& kind, const History& history) {
        std::string told;
        // Values are told by their place: "color 2, sleep 0, " gives the third colour, the clear
        // one, and puts the object to sleep, where the number has no meaning.
        for (auto [event, setting, value] : history)
            told += (event == Event::Set ? kind.settings[setting].name : EventNames[int(event)]) + " " +
                std::to_string(value) + ", ";
        return told;
    }
};

TEST_P(SamePictureTest, FollowsFromTheSettings) {
    const Kind& kind = GetParam();
    auto asked = [](const char* name, int usual) {
        // Text that isn't a number counts as 0, and HISTORIES=0 plays nothing.
        const char* value = std::getenv(name);
        return value ? std::atoi(value) : usual;
    };
    // One generator serves the histories of a kind, so the same seed plays the same ones again,
    // and a larger HISTORIES goes on from where a smaller one ended.
    std::mt19937 random(asked("SEED", 1));
    for (int i = asked("HISTORIES", 100), failures = 0; i > 0 && failures < 3; i--) {
        History history = MakeHistory(kind, random);
        if (EndsTheSame(history)) continue;
        failures++;
        // Takes the steps out one at a time, from the last to the first, and leaves out those
        // without which it still fails. Going backwards keeps the places yet to be tried valid:
        // with step 9 gone, 0 to 8 are where they were. A step is tried once, so a failure costs
        // up to twelve more plays.
        for (std::size_t left = history.size(); left-- > 0;) {
            History shorter = history;
            shorter.erase(shorter.begin() + long(left));
            if (!EndsTheSame(shorter)) history = shorter;
        }
        // Reports without ending the test; the loop goes on until the third failure.
        ADD_FAILURE() << Tell(kind, history);
    }
}

// A kind's name becomes part of the test's name, so it has to be unique and made of letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(
    All, SamePictureTest, testing::ValuesIn(kinds), [](const auto& info) { return info.param.name; });

} // namespace

} // namespace Modules::Legacy
