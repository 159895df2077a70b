
#include "engine/assets/Template.h"
#include "engine/core/Json.h"
#include "engine/graphics/MeshFile.h"
#include "engine/graphics/MeshMemory.h"
#include "engine/scene/Instantiate.h"
#include "legacy/BundlePrefix.h"
#include "legacy/ZkInternetReachabilityManager.h"
#include "legacy/gui/ShapeMeshes.h"
#include "legacy/textures/TextureCache.h"
#include "legacy/textures/tmBatchingManager.h"
#include "legacy/textures/tmTextureRender.h"
#include "legacy/toolkit/LocalisationManager.h"
#include "legacy/toolkit/SpriteRenderInitializer.h"
#include "legacy/toolkit/brimMySpriteFromTexture.h"
#include "legacy/toolkit/brimTextMesh.h"
#include "tests/engine/device/LocalServer.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/legacy/LegacyFixture.h"

namespace Modules::Legacy {

namespace {

struct AtlasTest : AssetsTest {
    // One atlas of four colours, packed for the dense platform only.
    AtlasTest() {
        Graphics::SetDrawsFrames(true);
        auto picture = Make<Texture>(16, 16);
        const Color32 colors[] = {{255, 0, 0}, {0, 255, 0}, {0, 0, 255}, {255, 128, 0, 128}};
        std::vector<Color32> pixels;
        for (int i = 0; i < 256; i++) pixels.push_back(colors[i / 128 * 2 + i % 16 / 8]);
        picture->SetPixels(pixels);
        Files::CreateFolder(folder / "Resources/tmResources");
        Files::CreateFolder(folder / "StreamingAssets/tmAtlases");
        Files::WriteSafely(folder / "StreamingAssets/tmAtlases/four.png", picture->EncodePng());
        Files::WriteSafely(folder / "Resources/tmResources/tmabc@qhd.json",
            R"({ "$type": "tmResourceCollectionLink", "collection": "Atlases/four" })");
        Files::CreateFolder(folder / "Resources/Atlases");
        Files::WriteSafely(folder / "Resources/Atlases/four.json",
            R"({ "$type": "tmTextureCollectionPlatform", "collectionGuid": "abc@qhd",
            "useStreamingAssets": true, "assetPath": "four.png", "textureDefenitions": [
            { "textureName": "red", "textureGuid": "1", "uv": { "width": 0.5, "height": 0.5 } },
            { "textureName": "green", "textureGuid": "2", "uv": { "x": 0.5, "width": 0.5, "height": 0.5 } } ] })");
        // The first texture lies elsewhere here, where the picture is blue.
        Files::WriteSafely(folder / "Resources/tmResources/tmdef@qhd.json",
            R"({ "$type": "tmResourceCollectionLink", "collection": "Atlases/other" })");
        Files::WriteSafely(folder / "Resources/Atlases/other.json",
            R"({ "$type": "tmTextureCollectionPlatform", "collectionGuid": "def@qhd",
            "useStreamingAssets": true, "assetPath": "four.png", "textureDefenitions": [
            { "textureName": "red", "textureGuid": "1", "uv": { "y": 0.5, "width": 0.5, "height": 0.5 } } ] })");
        Resources::Refresh();
        tmSettings::Instance()->rebuildMesh = true;
        Add<tmManager>("manager")->keepImMemoryMeshes = {quad};
    }

    Ref<Mesh> MakeQuad() {
        auto quad = Make<Mesh>();
        quad->SetVertices({{-10, -10, 0}, {10, -10, 0}, {-10, 10, 0}, {10, 10, 0}});
        quad->SetTexCoords(0, {{0.2f, 0.2f}, {0.8f, 0.2f}, {0.2f, 0.8f}, {0.8f, 0.8f}});
        quad->SetTriangles({0, 1, 2, 1, 3, 2});
        quad->RecalculateBounds();
        return quad;
    }
    Ref<tmTextureRender> AddRender(Vector3 place, const char* texture) {
        auto render = Add<tmTextureRender>("render", place);
        render->SetMesh(quad);
        render->SetMaterial(material);
        render->SetMainTexCollectionGUID("abc");
        render->SetMainTextureID(texture);
        return render;
    }

    Ref<Mesh> quad = MakeQuad();
    Ref<Material> material = Make<Material>("Colored");
};

TEST_F(AtlasTest, MeshesAreDrawnFromAtlases) {
    auto red = AddRender({-50, 0, 0}, "1"), green = AddRender({50, 0, 0}, "2"), other = AddRender({0, 50, 0}, "2");
    Step();
    EXPECT_EQ(PixelAt({-50, 0}), (Color32{255, 0, 0}));
    EXPECT_EQ(PixelAt({50, 0}), (Color32{0, 255, 0}));
    EXPECT_EQ(red->GetComponent<Renderer>()->SharedMaterial(), green->GetComponent<Renderer>()->SharedMaterial());
    EXPECT_EQ(green->GetComponent<MeshFilter>()->SharedMesh(), other->GetComponent<MeshFilter>()->SharedMesh());
    EXPECT_EQ(quad->TexCoords()[3], Vector2(0.8f, 0.8f));
    red->SetMainTextureName("green");
    Step();
    EXPECT_EQ(PixelAt({-50, 0}), (Color32{0, 255, 0}));

    // The atlas stays as long as somebody draws from it, and over a change within one frame.
    auto collection = red->MainTexCollection();
    EXPECT_EQ(collection->RetainCount(), 3);
    for (auto& render : {red, green, other}) render->SetEnabled(false);
    red->SetEnabled(true);
    Step();
    EXPECT_TRUE(collection->Atlas());
    red->SetEnabled(false);
    Step();
    EXPECT_FALSE(collection->Atlas());
    red->SetEnabled(true);
    Step();
    EXPECT_EQ(PixelAt({-50, 0}), (Color32{0, 255, 0}));
    EXPECT_EQ(complaints, "");
}

TEST_F(AtlasTest, ATextureIsDrawnFromTheAtlasThatIsNamed) {
    auto first = AddRender({-50, 0, 0}, "1"), second = AddRender({50, 0, 0}, "1");
    second->SetMainTexCollectionGUID("def");
    // An atlas may be named a frame after its texture.
    auto late = AddRender({0, 50, 0}, "1");
    late->SetMainTexCollectionGUID("");
    Step();
    late->SetMainTexCollectionGUID("def");
    Step();
    EXPECT_EQ(PixelAt({-50, 0}), (Color32{255, 0, 0}));
    EXPECT_EQ(PixelAt({50, 0}), (Color32{0, 0, 255}));
    EXPECT_EQ(PixelAt({0, 50}), (Color32{0, 0, 255}));
    first->SetMainTexCollectionGUID("def");
    Step();
    EXPECT_EQ(PixelAt({-50, 0}), (Color32{0, 0, 255}));
}

TEST_F(AtlasTest, SpritesAwaitAnAtlasThatLoadsInTheBackground) {
    auto sprites = Make<brimSpriteCollectionData>();
    Json::Fill(*sprites, JsonNode::Parse(R"({ "streamingTextures": [ "tmAtlases/four.png" ], "textureLoadAsync": true,
        "spriteDefinitions": [ { "name": "green", "uvs": [ [0.5, 0], [1, 0], [0.5, 0.5], [1, 0.5] ],
            "positions": [ [-4, -4, 0], [4, -4, 0], [-4, 4, 0], [4, 4, 0] ], "indices": [0, 3, 1, 2, 3, 0],
            "boundsData": [ [0, 0, 0], [8, 8, 0] ], "untrimmedBoundsData": [ [0, 0, 0], [8, 8, 0] ] } ] })"));
    auto sprite = Add<brimSprite>("sprite", {-50, 0, 0});
    sprite->SetSprite(sprites, "green");
    sprite->SetScale(Vector3(4));
    auto bridge = Add<SpriteRenderer>("bridge", {50, 0, 0})->Owner().AddComponent<SpriteRenderInitializer>();
    bridge->SetTargetPixelsPerMeter(1);
    bridge->SetSprite(sprites, "green");
    bridge->GetTransform().SetLocalScale(4);
    auto whole = Add<brimMySpriteFromTexture>("whole", {0, 100, 0});
    whole->SetTexture(sprites->SpriteDefinitions()[0].materialInst->MainTexture());
    Step(3);
    for (int x : {-50, 50})
        for (int away : {-10, 10}) EXPECT_EQ(PixelAt({x + away, away}), (Color32{0, 255, 0})) << x << " " << away;
    EXPECT_EQ(PixelAt({50, 18}), (Color32{0, 0, 0}));
    EXPECT_EQ(whole->Sprite()->GetBounds().Size(), Vector3(16, 16, 0));
}

TEST_F(AtlasTest, ASceneMayWakeItsManagerLast) {
    // That of the scene before has gone with it.
    DestroyNow(&tmManager::Instance()->Owner());
    AddRender({0, 0, 0}, "1");
    auto manager = Add<tmManager>("manager");
    manager->keepImMemoryMeshes = {quad};
    Step();
    EXPECT_EQ(PixelAt({0, 0}), (Color32{255, 0, 0}));
    EXPECT_EQ(quad->TexCoords()[3], Vector2(0.8f, 0.8f));
    EXPECT_EQ(Scene::FindAll<tmManager>().size(), 1u);
    // A scene without one is drawn as well.
    DestroyNow(&manager->Owner());
    AddRender({100, 0, 0}, "2");
    Step();
    EXPECT_EQ(PixelAt({100, 0}), (Color32{0, 255, 0}));
}

TEST_F(AtlasTest, TexturesAreLoadedOnce) {
    std::string path = (folder / "StreamingAssets/tmAtlases/four.png").string();
    auto texture = TextureCache::LoadTexture(path, TextureDataSource::StreamingAssets);
    EXPECT_EQ(texture->Pixel(15, 15), (Color32{128, 64, 0, 128}));
    EXPECT_TRUE(TextureCache::GetProviderForPath(path, TextureDataSource::WWW).IsLoaded());
    int calls = 0;
    TextureCache::LoadTextureAsync(path, TextureDataSource::Resources, TextureFormat::Rgba32, false,
        [&](Ref<Texture> same) { calls += same == texture; });
    EXPECT_EQ(calls, 1);

    // Everybody who asks while an address is being read gets the answer; nobody has to wait for one.
    for (std::string each : {path, "file://" + path})
        TextureCache::LoadTextureAsync(each, TextureDataSource::WWW, TextureFormat::Rgba32, false, {});
    for (int i = 0; i < 2; i++)
        TextureCache::LoadTextureAsync("file://" + path, TextureDataSource::WWW, TextureFormat::Rgba32, false,
            [&](Ref<Texture> loaded) { calls += loaded && loaded->Width() == 16; });
    Step(2);
    EXPECT_EQ(calls, 3);
    EXPECT_EQ(complaints, "");
    EXPECT_FALSE(TextureCache::LoadTexture("missing.png", TextureDataSource::StreamingAssets));
    EXPECT_NE(complaints.find("File <missing.png> load error :: "), std::string::npos);
}

// The cache gives up its own use of a picture, not that of everybody else.
TEST_F(AtlasTest, APictureThatIsShownOutlivesTheCache) {
    auto picture = Make<Texture>(8, 8);
    picture->SetPixels(std::vector<Color32>(64, {0, 255, 0}));
    Files::WriteSafely(folder / "Resources/logo.png", picture->EncodePng());
    Resources::Refresh();
    auto logo = Add<MeshRenderer>("logo");
    logo->Owner().AddComponent<MeshFilter>()->SetSharedMesh(quad);
    logo->SetSharedMaterial(material);
    material->SetMainTexture(Resources::Load<Texture>("logo"));
    TextureCache::LoadTexture("logo", TextureDataSource::Resources);
    TextureCache::UnloadTexture("logo");
    Step(2);
    EXPECT_EQ(PixelAt({0, 0}), (Color32{0, 255, 0}));
}

TEST_F(AtlasTest, AnAtlasThatComesLateReachesWhoeverShowsIt) {
    auto render = AddRender({0, 0, 0}, "1");
    Step(2);
    tmTextureCollectionPlatform& atlas = *render->MainTexCollection();
    tmManager::TextureWillUnloadForCollection(atlas);
    tmManager::ClearMaterials();
    auto other = AddRender({100, 0, 0}, "1");
    Step(2);
    EXPECT_NE(other->SharedMaterial(), render->SharedMaterial());
    tmManager::TextureLoadedForCollection(atlas);
    Step();
    for (float x : {0, 100}) EXPECT_EQ(PixelAt({x, 0}), (Color32{255, 0, 0})) << x;
}

TEST_F(AtlasTest, BatchesDrawManyAsOne) {
    tmSettings::Instance()->batching = true;
    std::vector<Ref<tmBatchObject>> objects;
    auto add = [&](tmBatchingType type) {
        for (int i = 0; i < 20; i++) {
            auto render =
                AddRender({-290 + 30 * i, type == tmBatchingType::Dynamic ? 100 : -100, 0}, i % 2 ? "1" : "2");
            objects.push_back(render->Owner().AddComponent<tmBatchObject>());
            objects.back()->SetBatchingType(type);
        }
    };
    add(tmBatchingType::Dynamic);
    add(tmBatchingType::Skinning);
    Step(2);
    EXPECT_EQ(Graphics::LastFrame().drawCalls, 2);
    EXPECT_EQ(PixelAt({-290, 100}), (Color32{0, 255, 0}));
    EXPECT_EQ(PixelAt({-260, -100}), (Color32{255, 0, 0}));

    // A skinned batch follows its members without being combined anew.
    objects[20]->GetTransform().SetLocalPosition({0, -300, 0});
    Step();
    EXPECT_EQ(PixelAt({0, -300}), (Color32{0, 255, 0}));
    EXPECT_EQ(PixelAt({-290, -100}), (Color32{0, 0, 0}));
    // One that leaves draws itself.
    objects[0]->SetBatchingType(tmBatchingType::None);
    Step();
    EXPECT_EQ(Graphics::LastFrame().drawCalls, 3);
    EXPECT_EQ(PixelAt({-290, 100}), (Color32{0, 255, 0}));
    // One that is destroyed has gone in the same frame.
    Destroy(&objects[0]->Owner());
    Destroy(&objects[2]->Owner());
    Destroy(&objects[22]->Owner());
    Step();
    EXPECT_EQ(PixelAt({-290, 100}), (Color32{0, 0, 0}));
    EXPECT_EQ(PixelAt({-230, 100}), (Color32{0, 0, 0}));
    EXPECT_EQ(PixelAt({-230, -100}), (Color32{0, 0, 0}));
    // One that only stops being batched is still there.
    Destroy(objects[4]);
    Step(2);
    EXPECT_EQ(PixelAt({-170, 100}), (Color32{0, 255, 0}));
    Destroy(&objects[1]->BatchInstance()->Owner());
    Step(2);
    EXPECT_EQ(PixelAt({-260, 100}), (Color32{255, 0, 0}));
}

// Some shaders draw from normals and tangents: a letter that is half visible is half as large, a lit place has an edge.
TEST_F(AtlasTest, MembersLookInABatchAsTheyDoAlone) {
    tmSettings::Instance()->batching = true;
    auto letter = Make<Material>("Text"), place = Make<Material>("GlowHint");
    letter->SetKeyword("SCALE", true);
    letter->SetMainColor({1, 1, 1, 0.5f});
    place->SetFloat("_Alpha", 1);
    auto square = Make<Mesh>();
    square->SetVertices({{-50, -50, 0}, {50, -50, 0}, {-50, 50, 0}, {50, 50, 0}});
    square->SetNormals(square->Vertices());
    square->SetTangents({{50, 50, 50, 50}, {0, 50, 50, 50}, {50, 50, 50, 50}, {0, 50, 50, 50}});
    square->SetTriangles({0, 1, 2, 1, 3, 2});
    square->RecalculateBounds();
    for (const auto& each : {letter, place}) {
        auto member = Add<tmBatchObject>("member");
        member->Owner().AddComponent<MeshFilter>()->SetSharedMesh(square);
        member->Owner().AddComponent<MeshRenderer>()->SetSharedMaterial(each);
        Step(2);
        Color32 inside = PixelAt({5, 0}), edge = PixelAt({40, 0});
        for (auto type : {tmBatchingType::Dynamic, tmBatchingType::Skinning}) {
            member->SetBatchingType(type);
            Step(2);
            EXPECT_TRUE(member->Batched());
            EXPECT_EQ(PixelAt({5, 0}), inside) << int(type);
            EXPECT_EQ(PixelAt({40, 0}), edge) << int(type);
        }
        DestroyNow(&member->Owner());
    }
}

// Whoever wants to move the parts takes them out of their batch first.
TEST_F(AtlasTest, WhatIsUnbatchedDrawsItself) {
    tmSettings::Instance()->batching = true;
    auto group = SceneObject::Create("group");
    auto add = [&](float x) {
        auto member = Add<tmBatchObject>("member", {x, 0, 0}, group);
        member->Owner().AddComponent<MeshFilter>()->SetSharedMesh(quad);
        member->Owner().AddComponent<MeshRenderer>()->SetSharedMaterial(material);
        member->SetRoot(&group->GetTransform());
        member->SetBatchingType(tmBatchingType::Dynamic);
        return member;
    };
    auto all = add(0), alone = add(50);
    Step(2);
    tmBatchingManager::Unbatch(*group);
    Step(2);
    EXPECT_FALSE(all->Batched());
    all->GetTransform().SetLocalPosition({0, 100, 0});
    Step();
    EXPECT_EQ(PixelAt({0, 100}).r, 255);
    EXPECT_EQ(PixelAt({0, 0}).r, 0);

    for (const auto& member : {all, alone}) member->Rebuild();
    Step(2);
    EXPECT_TRUE(all->Batched());
    alone->Unbatch();
    Step(2);
    EXPECT_FALSE(alone->Batched());
    EXPECT_TRUE(all->Batched());
}

TEST_F(AtlasTest, BatchesGrowFromNothing) {
    tmSettings::Instance()->batching = true;
    for (auto type : {tmBatchingType::Dynamic, tmBatchingType::Skinning}) {
        auto popup = SceneObject::Create("popup");
        std::vector<Ref<SceneObject>> members;
        for (float x : {-50.0f, 50.0f}) {
            auto render = AddRender({x, 0, 0}, "1");
            render->Owner().SetParent(popup);
            members.push_back(&render->Owner());
            render->BatchObject()->SetRoot(&popup->GetTransform());
            render->BatchObject()->SetBatchingType(type);
        }
        // All of it, and one member alone, which the others don't feel.
        popup->GetTransform().SetLocalScale(0);
        if (type == tmBatchingType::Skinning) members[0]->GetTransform().SetLocalScale(0);
        Step(2);
        EXPECT_EQ(PixelAt({0, 0}), (Color32{0, 0, 0}));
        popup->GetTransform().SetLocalScale(1);
        Step(2);
        EXPECT_EQ(PixelAt({50, 0}), (Color32{255, 0, 0})) << int(type);
        members[0]->GetTransform().SetLocalScale(1);
        Step(2);
        EXPECT_EQ(PixelAt({-50, 0}), (Color32{255, 0, 0})) << int(type);
        EXPECT_EQ(Graphics::LastFrame().drawCalls, 1);
        DestroyNow(popup);
    }
}

TEST_F(AtlasTest, AMemberMayGetItsMeshInPlaceOfSomethingElse) {
    tmSettings::Instance()->batching = true;
    auto object = SceneObject::Create("object");
    auto member = object->AddComponent<tmBatchObject>();
    member->SetBatchingType(tmBatchingType::Dynamic);
    object->AddComponent<MeshRenderer>()->SetSharedMaterial(material);
    auto collider = object->AddComponent<BoxCollider>();
    Step();
    Destroy(collider);
    Step();
    object->AddComponent<MeshFilter>()->SetSharedMesh(quad);
    Step();
    EXPECT_TRUE(member->Batched());
}

TEST_F(AtlasTest, NothingIsLeftOfABatchWhosePopupIsClosed) {
    tmSettings::Instance()->batching = true;
    isBatched = true;
    std::function<std::size_t(const std::vector<SceneObject*>&)> count = [&](const auto& objects) {
        std::size_t found = objects.size();
        for (const SceneObject* object : objects) found += count(object->Children());
        return found;
    };
    std::vector<std::size_t> counts;
    for (int opening = 0; opening < 20; opening++) {
        auto popup = SceneObject::Create("popup");
        for (int i = 0; i < 10; i++) Add<ColorQuad>("quad", {i * 20, 0, 0}, popup)->SetSize({10, 10});
        Step(2);
        Destroy(popup);
        Step(2);
        counts.push_back(count(Scene::Roots()));
    }
    EXPECT_EQ(counts.back(), counts.front());
}

TEST_F(AtlasTest, TheCopyOfAGroupHasABatchOfItsOwn) {
    tmSettings::Instance()->batching = true;
    for (auto type : {tmBatchingType::Dynamic, tmBatchingType::Skinning}) {
        auto group = SceneObject::Create("group");
        for (float x : {0.0f, 30.0f}) {
            auto render = AddRender({x, 0, 0}, "1");
            render->Owner().SetParent(group);
            auto object = render->Owner().AddComponent<tmBatchObject>();
            object->SetRoot(&group->GetTransform());
            object->SetBatchingType(type);
        }
        Step(2);
        EXPECT_EQ(Graphics::LastFrame().drawCalls, 1);
        auto copy = Instantiate(*group);
        copy->GetTransform().SetLocalPosition({0, 100, 0});
        Step(2);
        EXPECT_EQ(Graphics::LastFrame().drawCalls, 2);
        EXPECT_EQ(PixelAt({30, 100}), (Color32{255, 0, 0}));
        Destroy(group);
        Step(2);
        EXPECT_EQ(PixelAt({30, 100}), (Color32{255, 0, 0}));
        for (const auto& render : copy->GetComponentsBelow<tmTextureRender>()) Destroy(&render->Owner());
        Step(2);
        EXPECT_EQ(PixelAt({30, 100}), (Color32{0, 0, 0}));
        Destroy(copy);
    }
}

TEST_F(AtlasTest, BatchesKeepOrdersAndLayers) {
    tmSettings::Instance()->batching = true;
    auto sprites = MakeSprites();
    auto add = [&](Color color, float depth, int order) {
        auto object = SceneObject::Create("sprite");
        object->GetTransform().SetLocalPosition({0, 0, depth});
        object->AddComponent<tmBatchObject>();
        auto sprite = object->AddComponent<brimSprite>();
        sprite->SetSortingOrder(order);
        sprite->SetSprite(sprites, 0);
        sprite->SetColor(color);
        return sprite;
    };
    // The upper ones lie farther away.
    auto low = add({1, 0, 0, 1}, 0, 1), high = add({0, 1, 0, 1}, 10, 5);
    Step(2);
    EXPECT_EQ(PixelAt({0, 0}), (Color32{0, 255, 0}));
    low->SetSortingOrder(6);
    Step(2);
    EXPECT_EQ(PixelAt({0, 0}), (Color32{255, 0, 0}));
    // A layer that the camera doesn't show.
    low->Owner().SetLayer(3);
    camera->SetCullingMask(1);
    Step(2);
    EXPECT_EQ(PixelAt({0, 0}), (Color32{0, 255, 0}));

    // A copy of what a batch draws is drawn too, by itself or in a batch.
    auto copy = Instantiate(*high);
    copy->GetTransform().SetLocalPosition({100, 0, 0});
    copy->BatchObject()->SetBatchingType(tmBatchingType::None);
    Step(2);
    EXPECT_EQ(PixelAt({100, 0}), (Color32{0, 255, 0}));
}

TEST_F(AtlasTest, WhatHasGoneLeavesABatchInOrder) {
    tmSettings::Instance()->batching = true;
    isBatched = true;
    auto sprites = MakeSprites();
    auto add = [&](float x, float depth, Color color) {
        auto sprite = Add<brimSprite>("sprite", {x, 0, depth});
        sprite->SetSprite(sprites, 0);
        sprite->SetColor(color);
        sprite->BatchObject()->SetBatchingType(tmBatchingType::Static);
        return sprite;
    };
    add(150, 5, {0, 0, 1, 1});
    add(0, 4, {0, 1, 0, 1});
    auto gone = add(100, 3.5f, {0, 0, 1, 1});
    add(50, 3, {0, 0, 1, 1});
    Step(2);
    Destroy(&gone->Owner());
    add(0, 4.5f, {1, 0, 0, 1});
    Step(2);
    EXPECT_EQ(PixelAt({0, 0}), (Color32{0, 255, 0}));
}

TEST_F(AtlasTest, ABatchDrawsFromTheAtlasOfItsMembers) {
    tmSettings::Instance()->batching = true;
    auto group = SceneObject::Create("group");
    auto batch = [&](Ref<tmTextureRender> render) {
        render->BatchObject()->SetRoot(&group->GetTransform());
        render->BatchObject()->SetBatchingType(tmBatchingType::Dynamic);
    };
    auto leaving = AddRender({0, 0, 0}, "1");
    Step();
    leaving->SetMainTexCollectionGUID("");
    batch(leaving);
    Step();
    batch(AddRender({50, 0, 0}, "1"));
    Step(2);
    EXPECT_EQ(PixelAt({50, 0}), (Color32{255, 0, 0}));
}

TEST_F(AtlasTest, ARenderMayBeChangedBeforeItWakes) {
    auto original = AddRender({0, 0, 0}, "1");
    original->Owner().SetActive(false);
    auto copy = Instantiate(original->Owner());
    copy->GetComponent<tmTextureRender>()->SetMesh(MakeQuad());
    Step();
    copy->SetActive(true);
    Step();
    EXPECT_EQ(PixelAt({0, 0}), (Color32{255, 0, 0}));
}

TEST_F(AtlasTest, ParticlesShowTheirPartOfTheAtlas) {
    auto fly = Instantiate(
        *Template::Read(
            JsonNode::Parse(R"({ "components": [ { "type": "ParticleSystem", "speed": { "minimum": 0, "maximum": 0 },
        "size": { "minimum": 100, "maximum": 100 }, "lifetime": { "minimum": 9, "maximum": 9 }, "rate": 0, "bursts": [ { "count": 1 } ] },
        { "type": "tmParticleSystemRender" } ] })"),
            "particles"))
                   ->GetComponent<tmParticleSystemRender>();
    fly->SetMaterial(Make<Material>("Particle"));
    fly->SetMainTexCollectionGUID("abc");
    fly->SetMainTextureID("2");
    Step(2);
    for (Vector2 place : {Vector2(-15, -15), Vector2(15, -15), Vector2(-15, 15), Vector2(15, 15)}) {
        Color32 seen = PixelAt(place);
        EXPECT_GT(seen.g, 50);
        EXPECT_EQ(seen.r + seen.b, 0);
    }
}

TEST_F(AtlasTest, StaticObjectsBecomeOneMesh) {
    tmSettings::Instance()->batching = true;
    auto root = SceneObject::Create("root");
    for (int i = 0; i < 5; i++) {
        auto render = AddRender({i * 30, 0, 0}, "1");
        render->Owner().SetParent(root);
        render->Owner().AddComponent<tmBatchObject>()->SetBatchingType(tmBatchingType::Static);
    }
    // Nobody can put this one together with others; it is drawn by itself.
    auto unreadable = AddRender({0, 100, 0}, "1");
    Step();
    unreadable->Owner().SetParent(root);
    unreadable->SetRenderSharedMesh(Duplicate(*unreadable->RenderSharedMesh()));
    MakeUnreadable(*unreadable->RenderSharedMesh());
    unreadable->Owner().AddComponent<tmBatchObject>()->SetBatchingType(tmBatchingType::Static);
    tmBatchingManager::StaticBatch(*root);
    Step(2);
    EXPECT_EQ(Graphics::LastFrame().drawCalls, 2);
    EXPECT_EQ(PixelAt({0, 100}), (Color32{255, 0, 0}));
    EXPECT_EQ(PixelAt({120, 0}), (Color32{255, 0, 0}));
    EXPECT_EQ(root->GetComponentsBelow<tmTextureRender>().size(), 1u);
    auto made = root->GetComponentsBelow<tmBatchRender>();
    ASSERT_EQ(made.size(), 1u);
    EXPECT_EQ(made[0]->RenderSharedMesh()->Name().find("atch"), std::string::npos);
}

TEST_F(AtlasTest, AStaticRootKeepsWhatItHolds) {
    tmSettings::Instance()->batching = true;
    auto add = [&](Vector3 place, Ref<SceneObject> parent) {
        auto render = AddRender(place, "1");
        render->Owner().SetParent(parent);
        render->Owner().AddComponent<tmBatchObject>()->SetBatchingType(tmBatchingType::Static);
        return Ref<SceneObject>(&render->Owner());
    };
    auto root = add({0, 0, 0}, {}), wall = add({50, 0, 0}, root);
    auto door = SceneObject::Create("door", wall);
    add({100, 0, 0}, root);
    Step();
    tmBatchingManager::StaticBatch(*root);
    for (int i = 0; i < 2; i++) {
        Step(2);
        for (int x : {0, 50, 100}) EXPECT_EQ(PixelAt({x, 0}), (Color32{255, 0, 0})) << x;
        EXPECT_EQ(Graphics::LastFrame().drawCalls, 1);
        EXPECT_TRUE(door);
        tmBatchingManager::StaticBatch(*root);
    }
}

TEST_F(AtlasTest, ObjectsAreBatchedWithTheirNeighbours) {
    tmSettings::Instance()->batching = true;
    auto area = Instantiate(*Template::Read(
        JsonNode::Parse(
            R"({ "components": [ { "type": "tmDynamicGridParentAssigner", "extentsMarker": "marker", "gridRoot": "cells",
        "xCols": 3, "yCols": 2 } ], "children": [ { "name": "marker" }, { "name": "cells" } ] })"),
        "area"));
    area->Children()[0]->GetTransform().SetLocalScale({300, 1, 200});
    std::vector<Ref<tmBatchObject>> objects;
    for (Vector3 place : {Vector3(-100, 0, -50), Vector3(0, 0, -50), Vector3(1000, 0, 50)}) {
        auto render = AddRender(place, "1");
        render->Owner().SetParent(area);
        objects.push_back(render->BatchObject());
        Step();
        objects.back()->SetUp();
    }
    auto cells = [&] {
        std::string names;
        for (const auto& object : objects) names += object->BatchInstance()->Owner().Parent()->Name() + " ";
        return names;
    };
    // A second time the old cells are gone.
    for (int i = 0; i < 2; i++) {
        area->GetComponent<tmDynamicGridParentAssigner>()->RebuildCells();
        EXPECT_EQ(cells(), "Batch_cell_0:0 Batch_cell_1:0 Batch_cell_2:1 ");
        EXPECT_EQ(area->Children()[1]->Children().size(), 6u);
    }
    EXPECT_EQ(complaints, "");
}

TEST_F(AtlasTest, MeshesThatNobodyShowsGo) {
    auto countMeshes = [] {
        auto living = LivingObjects();
        return std::count_if(living.begin(), living.end(), [](auto* each) { return dynamic_cast<const Mesh*>(each); });
    };
    std::vector<std::ptrdiff_t> counts;
    for (int i = 0; i < 4; i++) {
        // One mesh that is kept and copied, and one that is changed itself.
        auto copied = AddRender({0, 0, 0}, i % 2 ? "1" : "2"), changed = AddRender({0, 0, 0}, "1");
        changed->SetMesh(MakeQuad());
        Step();
        Destroy(&copied->Owner());
        Destroy(&changed->Owner());
        Step(2);
        counts.push_back(countMeshes());
    }
    EXPECT_EQ(counts[3], counts[1]);
}

TEST_F(AtlasTest, AMeshIsUnloadedWithItsSecondUserAndComesBack) {
    Files::WriteSafely(folder / "Resources/roof.mesh", MeshFile::Write(*MakeQuad()));
    Resources::Refresh();
    Ref<Mesh> mesh = Resources::Load<Mesh>("roof");
    MakeUnreadable(*mesh);
    std::vector<Ref<tmBatchRender>> users;
    for (int i = 0; i < 2; i++) {
        auto object = SceneObject::Create("roof");
        object->AddComponent<MeshFilter>()->SetSharedMesh(mesh);
        object->AddComponent<MeshRenderer>()->SetSharedMaterial(material);
        users.push_back(object->AddComponent<tmBatchRender>());
    }
    for (int i = 0; i < 2; i++) {
        EXPECT_TRUE(mesh);
        users[i]->SetEnabled(false);
        Step();
    }
    EXPECT_FALSE(mesh);
    users[0]->SetEnabled(true);
    Step();
    EXPECT_EQ(PixelAt({0, 0}), (Color32{255, 255, 255}));
}

TEST_F(AtlasTest, MeshesAreChangedThemselvesUnlessTheyAreKept) {
    tmManager::Instance()->keepImMemoryMeshes.clear();
    quad->SetName("quad");
    auto green = AddRender({-50, 0, 0}, "2");
    Step();
    EXPECT_EQ(green->SharedMesh(), quad);
    EXPECT_EQ(quad->Name(), "quad_green");
    EXPECT_EQ(complaints, "");
    // Another texture on the same mesh is told, and both are right.
    AddRender({50, 0, 0}, "1");
    Step();
    EXPECT_EQ(complaints, "duplicate : quad_green  red vs green\n");
    EXPECT_EQ(PixelAt({-50, 0}), (Color32{0, 255, 0}));
    EXPECT_EQ(PixelAt({50, 0}), (Color32{255, 0, 0}));

    complaints.clear();
    auto locked = MakeQuad();
    locked->SetName("locked");
    MakeUnreadable(*locked);
    green->SetMesh(locked);
    Step();
    EXPECT_EQ(complaints, "NOT READABLE = locked\n");
    // What outlives its scene looks as before, and so does what comes in the next one.
    green->SetMesh(quad);
    DestroyNow(&tmManager::Instance()->Owner());
    AddRender({0, 50, 0}, "1");
    Step();
    EXPECT_EQ(PixelAt({-50, 0}), (Color32{0, 255, 0}));
    EXPECT_EQ(PixelAt({50, 0}), (Color32{255, 0, 0}));
    EXPECT_EQ(PixelAt({0, 50}), (Color32{255, 0, 0}));
}

TEST_F(AtlasTest, AMissingVariantOfAFontIsLookedForOnce) {
    auto font = Make<brimFontData>();
    Json::Fill(*font, JsonNode::Parse(R"({ "platforms": { ")" + brimSystem::CurrentPlatform() + R"(": "Missing" } })"));
    Add<brimTextMesh>("text")->SetFont(font);
    Step(5);
    EXPECT_EQ(complaints, "There is no resource 'Missing'.\n");
}

TEST_F(AtlasTest, NamesOfPlatformsAndApplications) {
    auto settings = tmSettings::Instance();
    EXPECT_EQ(settings->CurrentPlatform().postfix, "@fhd");
    EXPECT_EQ(settings->LightmapPlatform().name, "Android FullHD");
    const tmPlatform& dense = *settings->GetPlatformWithName("Android QuadHD");
    EXPECT_EQ(tmUtility::PathForPlatform("a.b/name@hd.png", dense), "a.b/name@qhd.png");
    EXPECT_EQ(tmUtility::PathForPlatform("0123", dense), "0123@qhd");
    EXPECT_EQ(tmUtility::PathForPlatform("", dense), "");
    using Parts = std::pair<std::string, std::string>;
    for (const auto& [name, parts] : std::map<std::string, Parts>{
             {"a.b.c.d", {"a.b", "c.d"}}, {"a.b.", {"a.b", ""}}, {"a.b", {}}, {"a", {}}, {".a.b", {}}})
        EXPECT_EQ(BundlePrefix::Parts(name), parts) << name;

    Reachability::Pretend(NetworkKind::LocalNetwork);
    std::vector<NetworkKind> heard;
    ZkInternetReachabilityManager::OnInternetReachabilityChanged += [&](NetworkKind kind) { heard.push_back(kind); };
    Add<ZkInternetReachabilityManager>("network");
    Reachability::Pretend(NetworkKind::None);
    for (int i = 0; i < 5; i++) Scene::Step(1);
    EXPECT_EQ(heard, (std::vector<NetworkKind>{NetworkKind::LocalNetwork, NetworkKind::None}));
}

TEST_F(AtlasTest, StaticObjectsGoWithTheirRoot) {
    tmSettings::Instance()->batching = true;
    auto root = SceneObject::Create("root");
    for (int x : {0, 50}) {
        auto render = AddRender({x, 0, 0}, "1");
        if (x == 0) render->Owner().SetParent(root);
        Step();
        render->BatchObject()->SetBatchingType(tmBatchingType::Static);
    }
    tmBatchingManager::StaticBatch(*root);
    root->GetTransform().SetLocalPosition({0, 100, 0});
    Step(2);
    EXPECT_EQ(PixelAt({0, 100}), (Color32{255, 0, 0}));
    EXPECT_EQ(PixelAt({0, 0}), (Color32{0, 0, 0}));
    EXPECT_EQ(PixelAt({50, 0}), (Color32{255, 0, 0}));
}

TEST_F(AtlasTest, ABatchIsChosenAnewWithItsRoot) {
    tmSettings::Instance()->batching = true;
    auto popup = SceneObject::Create("popup");
    auto render = AddRender({0, 0, 0}, "1");
    render->BatchObject()->SetBatchingType(tmBatchingType::Dynamic);
    Step(2);
    render->BatchObject()->SetRoot(&popup->GetTransform());
    Step(2);
    EXPECT_EQ(popup->Children().size(), 1u);
}

TEST_F(AtlasTest, LargePicturesComeFromAnAddress) {
    auto noise = Make<Texture>(1024, 1024);
    std::vector<Color32> pixels(1024 * 1024);
    std::uint32_t number = 1;
    for (Color32& pixel : pixels) {
        number = number * 1664525 + 1013904223;
        pixel = {std::uint8_t(number >> 24), std::uint8_t(number >> 16), std::uint8_t(number >> 8)};
    }
    noise->SetPixels(pixels);
    Bytes file = noise->EncodePng();
    LocalServer server;
    server->Get("/noise.png", [&](const httplib::Request&, httplib::Response& response) {
        response.set_content(std::string(file.begin(), file.end()), "image/png");
    });
    server.Start();
    int width = 0;
    TextureCache::LoadTextureAsync(server.Address("/noise.png"), TextureDataSource::WWW, TextureFormat::Rgba32, false,
        [&](Ref<Texture> loaded) { width = loaded ? loaded->Width() : -1; });
    Step(3);
    EXPECT_EQ(width, 1024);
    EXPECT_EQ(complaints, "");
}

TEST_F(AtlasTest, NothingIsLeftOfACancelledDownload) {
    TemporaryFolder data;
    Bytes picture = Make<Texture>(8, 8)->EncodePng();
    std::atomic<bool> isCancelled = false;
    LocalServer server;
    server->Get("/picture.png", [&](const httplib::Request&, httplib::Response& response) {
        while (!isCancelled) std::this_thread::yield();
        response.set_content(std::string(picture.begin(), picture.end()), "image/png");
    });
    server.Start();
    std::string address = server.Address("/picture.png");
    TextureCache::LoadTextureAsync(address, TextureDataSource::WWW, TextureFormat::Rgba32, false, {});
    TextureCache::UnloadTexture(address);
    isCancelled = true;
    Step(3); // each waits for what still runs
    EXPECT_TRUE(Files::List(Application::CacheFolder()).empty());
}

TEST_F(AtlasTest, CollectionsMayShareAnEmbeddedPicture) {
    auto texture = Make<Texture>(2, 2);
    texture->SetPixels(std::vector<Color32>(4));
    Files::WriteSafely(folder / "Resources/embedded.bytes", texture->EncodePng());
    for (const char* name : {"one.json", "other.json"})
        Write(name, R"({ "$type": "brimSpriteCollectionData", "pngTextures": [ "embedded" ],
            "spriteDefinitions": [ { "name": "all" } ] })");
    Resources::Refresh();
    auto one = Resources::Load<brimSpriteCollectionData>("one"),
         other = Resources::Load<brimSpriteCollectionData>("other");
    for (const auto& collection : {one, other})
        EXPECT_EQ(collection->Inst()->SpriteDefinitions()[0].materialInst->MainTexture()->Width(), 2);
    EXPECT_EQ(complaints, "");
}

// Its table is named only with the language.
TEST_F(AtlasTest, TheDefaultLanguageIsSpokenFromTheStart) {
    Write("en.csv", "title,Menu\n");
    Resources::Refresh();
    auto manager = Instantiate(*Template::Read(JsonNode::Parse(R"({ "components": [ { "type": "LocalisationManager",
        "defaultLanguageAsset": { "languages": [ "English" ], "textAsset": "en" } } ] })"),
                                   "texts"))
                       ->GetComponent<LocalisationManager>();
    manager->ChangeLanguage("English");
    EXPECT_EQ(manager->GetTextByKey("title"), "Menu");
}

TEST_F(AtlasTest, ALanguageMayBeChosenBeforeItsManagerWakes) {
    Write("Wide data.json", R"({ "$type": "brimFontData" })");
    Write("french.txt", "Wide\r\n");
    Resources::Refresh();
    auto object = Instantiate(*Template::Read(
        JsonNode::Parse(
            R"({ "active": false, "components": [ { "type": "LocalisationManager", "fontsData": [ "Wide data" ],
        "otherLanguagesAssets": [ { "languages": [ "French" ], "fontsAsset": "french" } ] } ] })"),
        "texts"));
    auto manager = object->GetComponent<LocalisationManager>();
    manager->ChangeLanguage("French");
    object->SetActive(true);
    EXPECT_EQ(manager->CurrentLanguageFonts().size(), 1u);
}

}

}
