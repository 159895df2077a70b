// What one sees and touches follows from the settings alone, not from how they came about. Each history gives a
// component settings in any order, while it sleeps, is copied or moves from scene to scene, and its end has to look
// like one that got the same settings at once. HISTORIES=10000 plays more of them, SEED=2 others; a failing one is told
// without the steps that don't matter.
#include <random>

#include "engine/graphics/SpriteRenderer.h"
#include "engine/scene/Instantiate.h"
#include "legacy/gui/ShapeMeshes.h"
#include "legacy/gui/brimUIMask.h"
#include "legacy/textures/tmBatchingManager.h"
#include "legacy/textures/tmSettings.h"
#include "legacy/textures/tmTextureRender.h"
#include "legacy/toolkit/CircleColoredMesh.h"
#include "legacy/toolkit/LocalisationManager.h"
#include "legacy/toolkit/SpriteRenderInitializer.h"
#include "legacy/toolkit/brimMySpriteFromTexture.h"
#include "legacy/toolkit/brimProgressBar.h"
#include "legacy/toolkit/brimTextMeshClickable.h"
#include "tests/legacy/LegacyFixture.h"

namespace Modules::Legacy {

namespace {

// Two rows of four fields.
Ref<Texture> Paint(int width, int height, std::vector<Color32> colors) {
    auto texture = Make<Texture>(width, height);
    std::vector<Color32> pixels;
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) pixels.push_back(colors[y * 2 / height * 4 + x * 4 / width]);
    texture->SetPixels(pixels);
    texture->SetFilter(FilterMode::Point);
    return texture;
}

constexpr Color32 Red{255, 0, 0}, Green{0, 255, 0}, Blue{0, 0, 255}, White{255, 255, 255}, None{0, 0, 0, 0};

// What settings refer to. One picture is still on its way: until it comes there is only a small dark one.
struct Supplies {
    Ref<Texture> picture = Paint(64, 32, {Red, Green, Blue, None, White, White, Red, Green}),
                 late = Paint(4, 4, std::vector<Color32>(8));
    std::vector<brimSpriteRegion> regions{{"left", {0, 0, 32, 32}, Anchor::MiddleCenter, ColliderType::Box},
        {"right", {32, 0, 32, 32}, Anchor::LowerLeft}};
    Ref<brimSpriteCollectionData> sprites = brimSpriteCollectionData::FromTexture(picture, regions),
                                  lateSprites = brimSpriteCollectionData::FromTexture(late, regions);
    Ref<brimFontData> font = brimFontData::FromFont(Font::Bold(), 20), other = brimFontData::FromFont(Font::Bold(), 30);
    Ref<Material> material = Make<Material>("brim/BlendVertexColor"), second = Make<Material>("brim/BlendVertexColor");

    Supplies() {
        material->SetMainTexture(picture);
        second->SetMainTexture(late);
    }
    void LetPictureCome() {
        static const Bytes file = Paint(64, 32, {Blue, Blue, White, Red, Green, None, Green, Blue})->EncodePng();
        late->Decode(file);
    }
};

using Change = std::function<void(SceneObject&, Supplies&)>;
struct Setting {
    std::string name;
    std::vector<Change> values;
};
struct Kind {
    std::string name;
    Change add;
    std::vector<Setting> settings;
};
std::ostream& operator<<(std::ostream& out, const Kind& kind) { return out << kind.name; }

// A setter, with the values to try.
template <class T, class Value>
Setting With(std::string name, void (T::*set)(Value), std::vector<std::decay_t<Value>> values) {
    Setting setting{std::move(name), {}};
    for (const std::decay_t<Value>& value : values) // a list of switches only pretends to hold them
        setting.values.push_back([=](SceneObject& object, Supplies&) { (*object.GetComponent<T>().*set)(value); });
    return setting;
}
// The same with what only the supplies have.
template <class T, class Value, class... Supplied>
Setting From(std::string name, void (T::*set)(Value), Supplied... values) {
    return {std::move(name),
        {[=](SceneObject& object, Supplies& supplies) { (*object.GetComponent<T>().*set)(supplies.*values); }...}};
}

template <class T> Kind Of(std::string name, std::vector<std::vector<Setting>> groups) {
    Kind kind{std::move(name), [](SceneObject& object, Supplies&) { object.AddComponent<T>(); }, {}};
    for (auto& group : groups) kind.settings.insert(kind.settings.end(), group.begin(), group.end());
    return kind;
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
            object.GetComponent<brimBaseMesh>()->CachedRenderer().SetSortingOrder(7);
        }}};
const std::vector<Setting> sprite{
    {"sprite",
        {Sprite(0, &Supplies::sprites), Sprite(1, &Supplies::sprites), Sprite(0, &Supplies::lateSprites),
            Sprite(1, &Supplies::lateSprites),
            [](SceneObject& object, Supplies&) { object.GetComponent<brimBaseSprite>()->SetSprite({}, 0); }}},
    With("color", &brimBaseSprite::SetColor, colors),
    With("scale", &brimBaseSprite::SetScale, {{1, 1, 1}, {-1.5f, 0.5f, 1}, {0.25f, -1, 1}}), order};
const std::vector<Setting> text{From("font", &brimTextMesh::SetFont, &Supplies::font, &Supplies::other),
    With("text", &brimTextMesh::SetText, {"", "title", "Hi 1234", "a\n<color=rgb(255;0;0)>bc</color>"}),
    With("color", &brimTextMesh::SetColor, colors), With("color2", &brimTextMesh::SetColor2, colors),
    With("gradient", &brimTextMesh::SetUseGradient, {true, false}),
    With("length", &brimTextMesh::SetMaxTextLength, {30, 0}),
    With("break", &brimTextMesh::SetBreakMode, {LineBreakMode::LineBreak, LineBreakMode::ThreeDots}),
    With("anchor", &brimTextMesh::SetAnchor, {TextAnchor::UpperLeft, TextAnchor::LowerRight}), order};
const std::vector<Setting> quad{With("size", &QuadMesh::SetSize, sizes),
    With("scale", &QuadMesh::SetScale, {{2, 1}, {0.5f, 0.75f}}),
    With("offset", &QuadMesh::SetOffset, {{0.25f, 0.5f}, {0, 0}}),
    With("anchor", &QuadMesh::SetAnchor, {Anchor::UpperLeft, Anchor::LowerCenter}),
    From("material", &brimBaseMesh::SetCurrentMaterial, &Supplies::material, &Supplies::second), order};
const std::vector<Setting> drawn{
    With("color", &DrawableMesh::SetColor, colors), With("scale", &DrawableMesh::SetScale, {{0.5f, 2}, {1, 1}}), order};

const std::vector<Kind> kinds{
    Of<brimSprite>("Sprite", {sprite}),
    Of<brimSlicedSprite>("SlicedSprite",
        {sprite,
            {With("dimensions", &brimSlicedSprite::SetDimensions, sizes),
                With("anchor", &brimSlicedSprite::SetAnchor, {Anchor::UpperLeft, Anchor::LowerCenter}),
                With("border", &brimSlicedSprite::SetBorderOnly, {true, false})}}),
    Of<brimClippedSprite>("ClippedSprite",
        {sprite, {With("clip", &brimClippedSprite::SetClipRect, {{0, 0, 0.5f, 1}, {1, 0, -0.3f, 1}})}}),
    Of<brimProgressBar>("ProgressBar",
        {sprite,
            {With("fill", &brimProgressBar::SetFillAmount, {0, 0.3f, 0.8f}),
                With("direction", &brimProgressBar::SetFillDirection,
                    {FillDirection::Horizontal, FillDirection::Radial90, FillDirection::Radial180}),
                With("invert", &brimProgressBar::SetInvert, {true, false})}}),
    Of<brimTextMesh>("Text", {text}),
    Of<ColorQuad>("ColorQuad", {quad, {With("color", &ColorQuad::SetColor, colors)}}),
    Of<GradientQuad>("GradientQuad",
        {quad,
            {With("direction", &GradientQuad::SetGradientDirection,
                {GradientDirection::Vertical, GradientDirection::Horizontal})}}),
    Of<TorMesh>("Ring",
        {drawn,
            {With("stretch", &TorMesh::SetStretchSize, {{10, 0}, {0, 15}}),
                With("corners", &TorMesh::SetVertexCount, {5, 30})}}),
    Of<TrapezoidMesh>("Trapezoid", {drawn, {With("height", &TrapezoidMesh::SetHeight, {10, 40})}}),
};

enum class Event { Set, Frame, Sleep, Wake, Off, On, Copy, NextScene, Picture, Batch, Language, Count };
constexpr const char* EventNames[] = {
    "set", "frame", "sleep", "wake", "off", "on", "copy", "next scene", "picture", "batch", "language"};
struct Moment {
    Event event;
    std::size_t setting = 0, value = 0;
};
using History = std::vector<Moment>;

struct SamePictureTest : LegacyTest, testing::WithParamInterface<Kind> {
    SamePictureTest() {
        Graphics::SetScreenPixels(68, 120);
        camera->SetFitsScreen(false);
        camera->SetOrthographicSize(60);
        // Something to lie on, or below.
        Add<ColorQuad>("paper", {5, 0, 0})->SetSize({40, 40});
        tmSettings::Instance()->batching = true;
        NextScene(true);
    }

    static std::string Seen() {
        Step(3);
        std::string seen;
        for (Color32 pixel : Look()->Pixels())
            for (int part : {pixel.r, pixel.g, pixel.b}) seen += char(part);
        for (int y = -56; y < 60; y += 8)
            for (int x = -32; x < 34; x += 8) seen += Raycast({x, y, -500}, {0, 0, 1}, 1000, -1) ? 'x' : '.';
        return seen;
    }

    static void NextScene(bool isNewFirst) {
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
        auto manager = LocalisationManager::InstanceIfExist();
        if (!manager) manager = Add<LocalisationManager>("texts");
        manager->SetKeysFile(Make<TextAsset>(Bytes(table.begin(), table.end())));
    }

    static Ref<SceneObject> Create(const Kind& kind, Supplies& supplies) {
        auto object = SceneObject::Create("subject");
        kind.add(*object, supplies);
        return object;
    }
    static void Enable(const SceneObject& object, bool value) {
        for (const auto& component : object.GetComponents<brimBaseMesh>()) component->SetEnabled(value);
    }

    static bool EndsTheSame(const Kind& kind, const History& history) {
        std::map<std::size_t, std::size_t> chosen;
        std::string seen;
        {
            Supplies supplies;
            auto object = Create(kind, supplies);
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
                case Event::Copy: Destroy(std::exchange(object, Instantiate(*object))); break;
                case Event::NextScene: NextScene(value); break;
                case Event::Picture: supplies.LetPictureCome(); break;
                case Event::Batch:
                    if (!object->GetComponent<tmBatchObject>()) object->AddComponent<tmBatchObject>();
                    break;
                case Event::Language: Translate(value ? "title,Hei" : "title,Ahoi"); break;
                case Event::Count: break;
                }
            supplies.LetPictureCome();
            object->SetActive(true);
            Enable(*object, true);
            seen = Seen();
            DestroyNow(object);
        }
        Supplies supplies;
        supplies.LetPictureCome();
        auto object = Create(kind, supplies);
        for (auto [setting, value] : chosen) kind.settings[setting].values[value](*object, supplies);
        bool isSame = Seen() == seen;
        DestroyNow(object);
        return isSame;
    }

    static History MakeHistory(const Kind& kind, std::mt19937& random) {
        History history;
        for (int i = 0; i < 12; i++) {
            // Half of all steps are settings.
            auto event = random() % 2 ? Event::Set : Event(random() % int(Event::Count));
            std::size_t setting = random() % kind.settings.size();
            std::size_t count = event == Event::Set ? kind.settings[setting].values.size() : 2;
            history.push_back({event, setting, random() % count});
        }
        return history;
    }

    static std::string Tell(const Kind& kind, const History& history) {
        std::string told;
        for (auto [event, setting, value] : history)
            told += (event == Event::Set ? kind.settings[setting].name : EventNames[int(event)]) + " " +
                std::to_string(value) + ", ";
        return told;
    }
};

TEST_P(SamePictureTest, FollowsFromTheSettings) {
    const Kind& kind = GetParam();
    auto asked = [](const char* name, int usual) {
        const char* value = std::getenv(name);
        return value ? std::atoi(value) : usual;
    };
    std::mt19937 random(asked("SEED", 1));
    for (int i = asked("HISTORIES", 100), failures = 0; i > 0 && failures < 3; i--) {
        History history = MakeHistory(kind, random);
        if (EndsTheSame(kind, history)) continue;
        failures++;
        for (std::size_t left = history.size(); left-- > 0;) {
            History shorter = history;
            shorter.erase(shorter.begin() + long(left));
            if (!EndsTheSame(kind, shorter)) history = shorter;
        }
        ADD_FAILURE() << Tell(kind, history);
    }
}

INSTANTIATE_TEST_SUITE_P(
    All, SamePictureTest, testing::ValuesIn(kinds), [](const auto& info) { return info.param.name; });

}

}
