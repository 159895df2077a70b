#include <gtest/gtest.h>

#include "engine/core/Text.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/DistanceField.h"
#include "engine/graphics/Font.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/Window.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

using namespace Engine;

namespace {

class DrawingTest : public testing::Test {
protected:
    DrawingTest() {
        Window::Open({.isOffscreen = true, .screenSize = {200, 200}});
        Graphics::SetDrawsFrames(true);
        camera = SceneObject::Create("camera")->AddComponent<Camera>();
        camera->GetTransform().SetLocalPosition({0, 0, -100});
        camera->SetOrthographicSize(100);
    }
    ~DrawingTest() override { Scene::Clear(); }

    static Ref<MeshRenderer> AddSquare(Color color, Vector3 place, float size, int order = 0) {
        auto object = SceneObject::Create("square");
        auto mesh = Make<Mesh>();
        float half = size / 2;
        mesh->SetVertices({{-half, -half, 0}, {-half, half, 0}, {half, half, 0}, {half, -half, 0}});
        mesh->SetTriangles({0, 1, 2, 0, 2, 3});
        mesh->SetColors(std::vector<Color>(4, color));
        mesh->RecalculateBounds();
        object->AddComponent<MeshFilter>()->SetSharedMesh(mesh);
        auto renderer = object->AddComponent<MeshRenderer>();
        renderer->SetSharedMaterial(Make<Material>("Colored"));
        renderer->SetSortingOrder(order);
        object->GetTransform().SetLocalPosition(place);
        return renderer;
    }

    // The colour at a place of the world.
    static Color32 At(float x, float y) { return Graphics::Screenshot()->Pixel(int(100 + x), int(100 + y)); }

    // In how many pixels the picture differs from one that is drawn anew.
    static int CountStale() {
        auto changed = Graphics::Screenshot()->Pixels();
        Graphics::Clear(Color::White);
        Scene::Step(0);
        auto whole = Graphics::Screenshot()->Pixels();
        Scene::Step(0); // draws all of it once more, since it has been read
        int different = 0;
        for (std::size_t i = 0; i < whole.size(); i++) different += whole[i] != changed[i];
        return different;
    }

    Ref<Camera> camera;
};

TEST_F(DrawingTest, OrdersByOrderThenDistance) {
    AddSquare({1, 0, 0}, {0, 0, 5}, 80);
    AddSquare({0, 1, 0}, {0, 0, 20}, 100);
    auto blue = AddSquare({0, 0, 1}, {60, 60, 50}, 80, 1);
    Scene::Step(0);
    EXPECT_EQ(At(0, 0), (Color32{255, 0, 0}));
    EXPECT_EQ(At(-45, 0), (Color32{0, 255, 0}));
    EXPECT_EQ(At(30, 30), (Color32{0, 0, 255}));
    EXPECT_EQ(At(-90, -90), (Color32{0, 0, 0}));
    EXPECT_EQ(Graphics::LastFrame().drawCalls, 3);
    Scene::Step(0);
    EXPECT_EQ(Graphics::LastFrame().meshUploads, 0);
    blue->GetTransform().SetLocalPosition({600, 0, 0});
    Scene::Step(0);
    EXPECT_EQ(Graphics::LastFrame().drawCalls, 2);
}

TEST_F(DrawingTest, ACameraDrawsIntoATextureThatAnotherShows) {
    auto target = Make<RenderTexture>(64, 64, 4);
    auto second = SceneObject::Create("second")->AddComponent<Camera>();
    second->GetTransform().SetLocalPosition({1000, 0, -100});
    second->SetOrthographicSize(50);
    second->SetClearColor({0, 0, 1, 1});
    second->SetTarget(target);
    AddSquare({1, 1, 0}, {1050, 50, 0}, 100);
    AddSquare(Color::White, {0, 0, 0}, 100)->OwnMaterial()->SetMainTexture(target);
    auto mesh = Scene::FindAll<MeshFilter>()[1]->SharedMesh();
    mesh->SetTexCoords(0, {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    Scene::Step(0);
    EXPECT_EQ(At(-25, 25), (Color32{0, 0, 255}));
    EXPECT_EQ(At(25, 25), (Color32{255, 255, 0}));
}

TEST_F(DrawingTest, WhatFollowsATextureThatIsStillEmptyIsDrawnToo) {
    AddSquare(Color::White, {0, 0, 0}, 100)->OwnMaterial()->SetMainTexture(Make<RenderTexture>(64, 64, 4));
    AddSquare({0, 1, 0}, {0, 0, 0}, 60, 1);
    Scene::Step(0);
    EXPECT_EQ(At(0, 0), (Color32{0, 255, 0}));
}

TEST_F(DrawingTest, ARibbonThatComesAgainBeginsAnew) {
    auto ribbon = SceneObject::Create("ribbon")->AddComponent<RibbonRenderer>();
    Scene::Step(0.01f);
    ribbon->Owner().SetActive(false);
    ribbon->GetTransform().SetLocalPosition({0, 500, 0});
    ribbon->Owner().SetActive(true);
    Scene::Step(0.01f);
    EXPECT_LT(ribbon->WorldBounds().Size().y, 100);
}

TEST_F(DrawingTest, AFinePatternIsGreyFromAfar) {
    auto pattern = Make<Texture>(70, 33, TextureFormat::Rgba32, true);
    std::vector<Color32> pixels;
    for (int i = 0; i < 70 * 33; i++) pixels.push_back((i % 70 + i / 70) % 2 ? Color32{255, 255, 255} : Color32{});
    pattern->SetPixels(pixels);
    auto square = AddSquare(Color::White, {0, 0, 0}, 8);
    square->GetComponent<MeshFilter>()->SharedMesh()->SetTexCoords(0, {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    square->OwnMaterial()->SetMainTexture(pattern);
    Scene::Step(0);
    for (int x = -3; x < 4; x++) EXPECT_NEAR(At(x, 0).r, 128, 2);
}

TEST_F(DrawingTest, LettersAreSharpAtEverySize) {
    auto font = Font::Bold();
    Glyph glyph = font->GetGlyph('I', 200);
    ASSERT_GT(glyph.maxY, 100);
    auto letter = AddSquare(Color::White, {0, 0, 0}, 1);
    auto mesh = letter->GetComponent<MeshFilter>()->SharedMesh();
    float x = -(glyph.minX + glyph.maxX) / 2, y = -glyph.maxY / 2;
    mesh->SetVertices({{glyph.minX + x, glyph.minY + y, 0}, {glyph.minX + x, glyph.maxY + y, 0},
        {glyph.maxX + x, glyph.maxY + y, 0}, {glyph.maxX + x, glyph.minY + y, 0}});
    mesh->SetTexCoords(0, {glyph.bottomLeft, glyph.topLeft, glyph.topRight, glyph.bottomRight});
    mesh->RecalculateBounds();
    letter->SetSharedMaterial(font->GetMaterial());
    Scene::Step(0);
    EXPECT_EQ(At(0, 0), (Color32{255, 255, 255}));
    // The stem's edge is one pixel wide.
    int between = 0;
    auto shot = Graphics::Screenshot();
    for (int column = 0; column < 200; column++)
        between += shot->Pixel(column, 100).r > 20 && shot->Pixel(column, 100).r < 235;
    EXPECT_LE(between, 4);
    EXPECT_EQ(font->GetGlyph(0xE123, 20).maxX, 0);
    if (const char* folder = std::getenv("SHOTS"))
        Files::WriteSafely(std::string(folder) + "/letter.png", shot->EncodePng());
}

TEST_F(DrawingTest, PicturesSurviveTheirFile) {
    Texture texture(2, 3);
    std::vector<Color32> pixels{{1, 2, 3}, {4, 5, 6}, {7, 8, 9}, {10, 11, 12}, {13, 14, 15, 100}, {16, 17, 18}};
    texture.SetPixels(pixels);
    Texture read(1, 1);
    ASSERT_TRUE(read.Decode(texture.EncodePng()));
    EXPECT_EQ(read.Pixels(), pixels);
    EXPECT_FALSE(read.Decode(AsBytes("no picture")));
    EXPECT_EQ(read.Height(), 3);
}

// What is read with the other assets is unpacked when somebody looks at it.
TEST_F(DrawingTest, APictureThatWaitsInItsFileIsAsGoodAsOneThatDoesNot) {
    Texture texture(2, 3);
    std::vector<Color32> pixels{{1, 2, 3}, {4, 5, 6}, {7, 8, 9}, {10, 11, 12}, {13, 14, 15}, {16, 17, 18}};
    texture.SetPixels(pixels);
    Bytes file = texture.EncodePng();
    auto read = [&](const Bytes& from) {
        auto packed = std::make_unique<Texture>(1, 1);
        packed->SetPixels(std::vector<Color32>(1));
        packed->NativeHandle();
        EXPECT_TRUE(packed->DecodeLater(from));
        EXPECT_EQ(Vector2(packed->Width(), packed->Height()), Vector2(2, 3));
        return packed;
    };
    EXPECT_TRUE(read(file)->IsOpaque());
    EXPECT_EQ(read(file)->Pixels(), pixels);
    EXPECT_EQ(std::unique_ptr<Texture>(read(file)->Copy())->Pixels(), pixels);
    auto shown = read(file), changed = read(file);
    int before = shown->ContentVersion();
    shown->NativeHandle();
    EXPECT_EQ(shown->ContentVersion(), before); // or the next frame would be drawn for nothing
    EXPECT_EQ(shown->Pixels(), pixels);
    pixels[1] = {90, 80, 70, 60};
    changed->SetPixels(pixels);
    EXPECT_EQ(changed->Pixels(), pixels);

    EXPECT_FALSE(shown->DecodeLater(Bytes(50)));
    EXPECT_EQ(shown->Height(), 3);
    file.resize(50); // in the middle of its content
    EXPECT_EQ(read(file)->Pixels(), std::vector<Color32>(6, Color32{0, 0, 0, 0}));
}

TEST_F(DrawingTest, APictureCanBeReadAndChangedAfterTheDeviceHasIt) {
    Texture texture(3, 1), letters(3, 1, TextureFormat::Alpha8);
    std::vector<Color32> pixels{{1, 2, 3, 4}, {5, 6, 7, 0}, {8, 9, 10, 255}};
    texture.SetPixels(pixels);
    letters.SetCoverage({0, 100, 255});
    texture.NativeHandle();
    letters.NativeHandle();
    texture.SetFilter(FilterMode::Point);
    texture.NativeHandle();
    EXPECT_EQ(texture.Pixels(), pixels);
    EXPECT_EQ(letters.Content(), (Bytes{0, 100, 255}));
    pixels[1] = {90, 80, 70, 60};
    texture.SetPixels(pixels);
    texture.NativeHandle();
    std::unique_ptr<Texture> copy(texture.Copy());
    EXPECT_EQ(copy->Pixels(), pixels);
}

TEST_F(DrawingTest, OnlyWhatHasChangedIsDrawnAndTheWholeLooksTheSame) {
    auto shader = Make<Material>("Colored");
    std::vector<Ref<MeshRenderer>> squares;
    for (int i = 0; i < 12; i++)
        squares.push_back(
            AddSquare({i / 12.0f, 0.5f, 1 - i / 12.0f, 0.7f}, {i * 13 - 70.3f, (i * 37) % 90 - 45, 0}, 30, i % 5));
    Scene::Step(0);
    int version = Graphics::ScreenVersion();
    Scene::Step(1);
    EXPECT_EQ(Graphics::ScreenVersion(), version);
    struct Case {
        const char* name;
        std::function<void()> change;
    };
    auto place = [](Ref<MeshRenderer> square) -> Transform& { return square->GetTransform(); };
    for (const Case& what : {Case{"moved",
                                 [&] {
                                     place(squares[3]).SetLocalPosition({20.4f, 10.7f, 0});
                                 }},
             Case{"turned",
                 [&] {
                     place(squares[4]).SetLocalEuler({0, 0, 30});
                 }},
             Case{"of another order", [&] { squares[5]->SetSortingOrder(9); }},
             Case{"of another colour", [&] { squares[6]->ChangeValues().Set("_Color", Vector4(1, 0, 0, 1)); }},
             Case{"of another texture", [&] { squares[7]->OwnMaterial()->SetMainTexture(Texture::Black()); }},
             Case{"of another form",
                 [&] {
                     auto mesh = squares[8]->GetComponent<MeshFilter>()->SharedMesh();
                     mesh->SetTriangles({0, 1, 2});
                 }},
             Case{"switched off", [&] { squares[9]->SetEnabled(false); }},
             Case{"destroyed", [&] { Destroy(&squares[10]->Owner()); }},
             Case{"new",
                 [&] {
                     AddSquare({1, 1, 0, 0.5f}, {-33, 21, 0}, 25, 2);
                 }},
             Case{"seen from elsewhere", [&] {
                      camera->GetTransform().SetLocalPosition({3.3f, 0, -100});
                  }}}) {
        SCOPED_TRACE(what.name);
        version = Graphics::ScreenVersion();
        what.change();
        Scene::Step(0);
        Scene::Step(0);
        EXPECT_NE(Graphics::ScreenVersion(), version);
        EXPECT_EQ(CountStale(), 0);
    }
}

TEST_F(DrawingTest, AFilmHidesWhatLiesUnderItUnlessItCanBeSeenThrough) {
    auto add = [&]<class T>(Ref<T>, Vector2 size, Ref<SceneObject> parent) {
        auto object = SceneObject::Create("element", parent);
        RectOf(*object).SetSizeDelta(size);
        return object->AddComponent<T>();
    };
    Ref<SceneObject> canvas = &SceneObject::Create("canvas")->AddComponent<Canvas>()->Owner();
    add(Ref<Image>(), {150, 150}, canvas)->SetColor({1, 0, 0, 1});
    auto mask = add(Ref<RectMask>(), {60, 40}, canvas);
    auto film = add(Ref<RawImage>(), {60, 80}, &mask->Owner());
    auto texture = Make<Texture>(1, 1);
    film->SetTexture(texture);
    for (Vector2 place : {Vector2(0, 0), Vector2(0.3f, 0.7f), Vector2(-20.5f, 10.5f), Vector2(40.9f, -50.2f)})
        for (Color32 color : {Color32{0, 0, 255, 255}, Color32{0, 255, 0, 255}, Color32{0, 255, 0, 0}}) {
            RectOf(*mask).SetAnchoredPosition(place);
            texture->SetPixels(std::vector{color});
            Scene::Step(0);
            EXPECT_EQ(At(place.x, place.y), color.a ? color : (Color32{255, 0, 0, 255}));
            EXPECT_EQ(CountStale(), 0) << place.x;
        }
}

TEST_F(DrawingTest, WhatACardHidesIsMissedByNobody) {
    Ref<SceneObject> canvas = &SceneObject::Create("canvas")->AddComponent<Canvas>()->Owner();
    auto add = [&](Vector2 size, Color color, float radius) {
        auto object = SceneObject::Create("element", canvas);
        RectOf(*object).SetSizeDelta(size);
        auto image = object->AddComponent<Image>();
        image->SetColor(color);
        image->SetRadius(radius);
        return image;
    };
    add({190, 190}, {1, 0, 0, 1}, 0);
    add({178, 166}, {0, 0, 0, 0.5f}, 40);
    auto card = add({170, 160}, {0.2f, 0.9f, 1, 1}, 30);
    auto picture = AddSquare({1, 1, 0}, {0, 0, 0}, 101.5f, 1);
    picture->GetComponent<MeshFilter>()->SharedMesh()->SetNormals(std::vector<Vector3>(4, {0, 0, 1}));
    picture->SetSharedMaterial(Make<Material>("Preview"));
    for (Vector2 place : {Vector2(0, 0), Vector2(0.3f, 0.7f), Vector2(-40.5f, 33.9f), Vector2(100, -60.2f)}) {
        RectOf(*card).SetAnchoredPosition(place);
        picture->GetTransform().SetLocalPosition({place.y, place.x, 0});
        Scene::Step(0);
        auto cut = Graphics::Screenshot()->Pixels();
        // Nobody knows what can be seen through a material of one's own.
        card->SetMaterial(Make<Material>("Interface"));
        Scene::Step(0);
        EXPECT_EQ(cut, Graphics::Screenshot()->Pixels()) << place.x;
        card->SetMaterial({});
    }
}

TEST_F(DrawingTest, WhatMovesBehindSomethingOpaqueChangesNothing) {
    Ref<SceneObject> canvas = &SceneObject::Create("canvas")->AddComponent<Canvas>()->Owner();
    auto add = [&](Vector2 size, Color color) {
        auto object = SceneObject::Create("element", canvas);
        RectOf(*object).SetSizeDelta(size);
        object->AddComponent<Image>()->SetColor(color);
        return object;
    };
    auto hidden = add({30, 30}, {1, 0, 0, 1}), curtain = add({150, 150}, {0, 0, 1, 1});
    Scene::Step(0);
    int version = Graphics::ScreenVersion();
    RectOf(*hidden).SetAnchoredPosition({20, 10});
    Scene::Step(0);
    EXPECT_EQ(Graphics::ScreenVersion(), version);
    RectOf(*curtain).SetAnchoredPosition({-90, 0});
    Scene::Step(0);
    EXPECT_EQ(At(20, 10), (Color32{255, 0, 0}));
    EXPECT_EQ(CountStale(), 0);
}

TEST_F(DrawingTest, APictureThatMovesWholeKeepsItsPixels) {
    auto picture = AddSquare({1, 0.4f, 0, 1}, {-95, 0, 0}, 41); // most of it is out of sight
    auto mesh = picture->GetComponent<MeshFilter>()->SharedMesh();
    mesh->SetNormals(std::vector<Vector3>(4, {0, 0, 1}));
    mesh->SetTriangles({0, 1, 2});
    mesh->SetColors({{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 1, 1}});
    picture->SetSharedMaterial(Make<Material>("Preview"));
    auto look = [&](Vector2 place) {
        picture->GetTransform().SetLocalPosition({place, 0});
        Scene::Step(0);
        auto shot = Graphics::Screenshot();
        std::vector<Color32> pixels;
        for (int y = -22; y <= 22; y++)
            for (int x = -22; x <= 22; x++)
                pixels.push_back(shot->Pixel(int(100 + place.x) + x, int(100 + place.y) + y));
        return pixels;
    };
    look({-95, 0});
    auto first = look({0, 0});
    EXPECT_NE(first[22 * 45 + 15], (Color32{0, 0, 0}));
    EXPECT_EQ(first, look({50, -31}));
    picture->ChangeValues().Set("_Alpha", 0.5f);
    EXPECT_NE(first, look({50, -31}));
}

TEST_F(DrawingTest, WhatACameraDrewCanBeReadAndCopied) {
    auto target = Make<RenderTexture>(8, 8, 4);
    camera->SetTarget(target);
    camera->SetClearColor({1, 0, 0, 0.4f});
    for (Color32 color : {Color32{255, 0, 0, 102}, Color32{0, 0, 255, 255}}) {
        Scene::Step(0);
        EXPECT_EQ(target->Pixel(3, 3), color);
        EXPECT_EQ(Duplicate(*target)->Pixels(), std::vector(64, color));
        camera->SetClearColor({0, 0, 1, 1});
    }
    EXPECT_THROW(target->SetPixels(std::vector(64, Color32{})), InvalidOperationError);
    Texture read(1, 1);
    ASSERT_TRUE(read.Decode(target->EncodePng()));
    EXPECT_EQ(read.Pixel(3, 3).b, 255);
}

TEST_F(DrawingTest, AnUpdatedInterfaceIsDrawnAsItIsAlsoWithinAFrame) {
    auto target = Make<RenderTexture>(8, 8, 4);
    camera->SetTarget(target);
    auto canvas = SceneObject::Create("canvas")->AddComponent<Canvas>();
    auto image = SceneObject::Create("image", &canvas->Owner())->AddComponent<Image>();
    RectOf(*image).SetSizeDelta({200, 200});
    for (float green : {0.0f, 1.0f}) {
        image->SetColor({0, green, 0, 1});
        Canvas::UpdateAll();
        camera->Render();
        EXPECT_EQ(target->Pixel(3, 3).g, green * 255);
    }
}

TEST_F(DrawingTest, WhatHasLostSomethingDoesNoHarm) {
    auto target = Make<RenderTexture>(8, 8);
    auto second = SceneObject::Create("second")->AddComponent<Camera>();
    second->SetTarget(target);
    second->SetClearColor({1, 0, 0, 1});
    second->SetDepth(1);
    auto sprite = SceneObject::Create("sprite")->AddComponent<SpriteRenderer>();
    sprite->SetSize({50, 50});
    sprite->SetColor({0, 1, 0, 1});
    sprite->SetSharedMaterial(Make<Material>("Colored"));
    Scene::Step(0);
    sprite->SetSharedMaterial({});
    Destroy(target);
    for (int i = 0; i < 2; i++) Scene::Step(0);
    EXPECT_EQ(At(0, 0), (Color32{0, 255, 0}));
    EXPECT_EQ(At(60, 0), (Color32{0, 0, 0}));
    EXPECT_NE(Camera::Main(), second);
}

TEST_F(DrawingTest, ACopyHasItsOwnLook) {
    auto square = AddSquare(Color::White, {0, 0, 0}, 100);
    auto filter = square->GetComponent<MeshFilter>();
    square->OwnMaterial()->SetMainColor({1, 0, 0, 1});
    filter->OwnMesh()->SetColors(std::vector<Color>(4, {1, 0.5f, 0, 1}));
    auto copy = Instantiate(*square);
    square->OwnMaterial()->SetMainColor({0, 1, 0, 1});
    filter->OwnMesh()->SetColors(std::vector<Color>(4, {0, 0, 1, 1}));
    EXPECT_EQ(copy->SharedMaterial()->MainColor(), (Color{1, 0, 0, 1}));
    EXPECT_EQ(copy->GetComponent<MeshFilter>()->SharedMesh()->Colors()[0], (Color{1, 0.5f, 0, 1}));
    // What many share they share with copies too.
    auto shared = AddSquare(Color::White, {0, 0, 0}, 100);
    EXPECT_EQ(Instantiate(*shared)->SharedMaterial(), shared->SharedMaterial());
}

TEST_F(DrawingTest, LettersKeepTheTextureTheyWereLaidOutWith) {
    auto font = Font::Regular();
    font->GetGlyph('a', 20);
    Ref<Texture> before = font->GetTexture();
    std::u32string many;
    for (char32_t letter = 0x21; letter < 0x500; letter++) many += letter;
    font->Request(Text::ToUtf8(many), 20);
    ASSERT_NE(font->GetTexture(), before);
    for (int i = 0; i < 3; i++) Scene::Step(1);
    EXPECT_TRUE(before);
}

}

static void AddSquare(DistanceField& field, float low, float high, bool isHole) {
    std::vector<Vector2> corners{{low, low}, {high, low}, {high, high}, {low, high}};
    if (isHole) std::reverse(corners.begin(), corners.end());
    for (int i = 0; i < 4; i++) field.AddLine(corners[i], corners[(i + 1) % 4]);
}

TEST(DistanceFieldTest, TellsHowFarTheEdgeIsInsideAndOutside) {
    DistanceField frame(40, 40, 8);
    AddSquare(frame, 4.5f, 35.5f, false);
    AddSquare(frame, 14.5f, 25.5f, true);
    Bytes pixels = frame.Draw();
    auto at = [&](int x, int y) { return int(pixels[y * 40 + x]); };
    EXPECT_EQ(at(4, 20), 128);                               // on the edge
    EXPECT_EQ(at(6, 20), 128 + 32);                          // two pixels inside
    EXPECT_EQ(at(2, 20), 128 - 32);                          // two outside
    EXPECT_EQ(at(20, 16), 128 - 32);                         // in the hole
    EXPECT_EQ(at(20, 12), 128 + 32);                         // below it
    EXPECT_EQ(at(1, 0), int(128 - std::hypot(3, 4) * 16));   // from a corner
    EXPECT_EQ(at(39, 39), int(128 - std::hypot(4, 4) * 16)); // the last one, too
}

// Of a laptop, maximised or half of it; a quarter of a large screen; the smallest ones that a desktop allows.
TEST(WindowTest, SmallLettersCanBeReadInEveryWindow) {
    constexpr float SmallLetters = 38 * 0.7f;
    for (Vector2 window :
        {Vector2(1366, 708), {1280, 652}, {683, 708}, {960, 1010}, {960, 525}, {405, 525}, {405, 1010}, {2560, 1400}}) {
        Vector2 screen = Window::ScreenIn(window), scale = window / screen;
        EXPECT_GE(screen.x, 1080) << window.x;
        EXPECT_GE(screen.y, 1400) << window.x;
        EXPECT_GT(SmallLetters * std::min(scale.x, scale.y), 9.8f) << window.x << " " << window.y;
        EXPECT_NEAR(scale.x / scale.y, 1, 0.001f) << window.x;
    }
}
