#include <cmath>
#include <gtest/gtest.h>

#include "engine/device/Application.h"
#include "framework/general/helpers/AsyncOperationExtension.h"
#include "framework/general/helpers/ClipAnimation.h"
#include "framework/general/helpers/EngineClassesExtension.h"
#include "framework/general/helpers/SceneObjectExtension.h"
#include "framework/general/settings/TargetSettings.h"
#include "tests/engine/ui/Interface.h"

using namespace Modules::General;
using namespace Engine;

namespace {

struct Hook : Component {
    DESCRIBE(Hook, Component)
};
DESCRIBED(Hook)

struct SceneHelpersTest : testing::Test {
    Ref<SceneObject> root = SceneObject::Create("A"), child = SceneObject::Create("B", root),
                     leaf = SceneObject::Create("C", child);
    ~SceneHelpersTest() override { Scene::Clear(); }
};

Routine CountTo(int end, int& count) {
    while (++count < end) co_await Seconds(100);
}

TEST_F(SceneHelpersTest, RoutinesRunWithoutAnOwner) {
    int count = 0, ended = 0;
    Action end = [&] { ended++; };
    EXPECT_FALSE(AsyncOperationExtension::StartRoutine(CountTo(1, count), end));
    EXPECT_EQ(ended, 1);
    // What the routine waits for doesn't count: it goes on in every frame.
    count = 0;
    EXPECT_TRUE(AsyncOperationExtension::StartRoutine(CountTo(3, count), end));
    Scene::Step(0);
    Scene::Step(0);
    EXPECT_EQ(ended, 2);

    auto operation = std::make_shared<Resources::AsyncLoad>();
    AsyncOperationExtension::StartRoutine(operation, end);
    RoutineHandle stopped = AsyncOperationExtension::StartRoutine(operation, end);
    AsyncOperationExtension::StopRoutine(stopped);
    AsyncOperationExtension::StopRoutine({12345});
    operation->isDone = true;
    Scene::Step(0);
    Scene::Step(0);
    EXPECT_EQ(ended, 3);

    RoutineHandle orphan = AsyncOperationExtension::StartRoutine(std::make_shared<Resources::AsyncLoad>());
    DestroyNow(Scene::Find("AsyncOperationExtensionRoutine"));
    AsyncOperationExtension::StopRoutine(orphan);
    EXPECT_TRUE(AsyncOperationExtension::StartRoutine(std::make_shared<Resources::AsyncLoad>()));
}

TEST_F(SceneHelpersTest, AnimationsMoveWhatLiesBelow) {
    using namespace SceneObjectAnimationExtension;
    auto animation = root->AddComponent<ClipAnimation>();
    animation->SetTracks({{"B/C", ClipAnimation::Property::PositionY, Curve::Line(0, 5, 2, 9)}});
    auto height = [&] { return leaf->GetTransform().LocalPosition().y; };
    SpeedFX(root, 2);
    Scene::Step(0.5f);
    EXPECT_EQ(height(), 0);
    PlayFX(root);
    Scene::Step(0.5f);
    EXPECT_FLOAT_EQ(height(), 7);
    StopFX(root, true);
    Scene::Step(0.5f);
    EXPECT_FLOAT_EQ(height(), 7);
    PlayFX(root);
    Scene::Step(5);
    EXPECT_FLOAT_EQ(height(), 9);
    EXPECT_FALSE(animation->IsPlaying());
    PlayFX(root);
    Scene::Step(0.25f);
    EXPECT_FLOAT_EQ(height(), 6) << "what has ended can be played again";
    StopFX(root, true);
    ResetAnimationToStart(root);
    SpeedFX(root, -1);
    PlayFX(root);
    Scene::Step(0.5f);
    EXPECT_FLOAT_EQ(height(), 8) << "backwards it starts at the end";
    Scene::Step(5);
    EXPECT_FLOAT_EQ(height(), 5);
    EXPECT_FALSE(animation->IsPlaying());
    SpeedFX(root, 2);
    ResetAnimationToStart(root);
    EXPECT_FLOAT_EQ(height(), 5);
    ResetFX(root);
    Scene::Step(0.25f);
    EXPECT_FLOAT_EQ(height(), 6);
    animation->SetTracks({{"B/C", ClipAnimation::Property::PositionY, Curve::Line(0, 1, 1, 2)}});
    animation->Sample();
    EXPECT_FLOAT_EQ(height(), 1); // another clip doesn't begin where this one stands
}

TEST_F(SceneHelpersTest, AnimationsTurnThingsOverTheTop) {
    auto animation = root->AddComponent<ClipAnimation>();
    animation->SetTracks({{"", ClipAnimation::Property::AngleX, Curve::Line(0, 0, 1, 180)},
        {"", ClipAnimation::Property::AngleY, Curve::Line(0, 30, 1, 30)}});
    animation->Play();
    for (int frame = 1; frame <= 10; frame++) {
        Scene::Step(0.1f);
        Vector3 up = root->GetTransform().Up();
        EXPECT_NEAR(up.y, std::cos(frame * Pi / 10), 0.001f) << frame;
    }
}

TEST_F(SceneHelpersTest, FindsComponentsAlongTheTree) {
    child->SetActive(false);
    leaf->AddComponent<Hook>();
    leaf->AddComponent<Hook>();
    EXPECT_EQ(SceneObjectExtension::FindComponentInChildren<Hook>(root), leaf->GetComponent<Hook>());
    Ref<Hook> found;
    EXPECT_FALSE(SceneObjectExtension::TryGetComponentInChildren(root, found));
    EXPECT_FALSE(SceneObjectExtension::GetComponentOnlyInParent<Hook>(leaf));
    SceneObjectExtension::GetRequiredComponent(child, found);
    EXPECT_EQ(SceneObjectExtension::GetRequiredComponent(child, found), child->GetComponent<Hook>());
    EXPECT_EQ(child->GetComponents<Hook>().size(), 1u);
    EXPECT_FALSE(SceneObjectExtension::GetComponentOnlyInParent<Hook>(leaf)); // inactive
    child->SetActive(true);
    EXPECT_EQ(SceneObjectExtension::GetComponentOnlyInParent<Hook>(leaf), found);
    std::vector<Ref<Hook>> all;
    SceneObjectExtension::FindComponentsInChildren(root, all);
    EXPECT_EQ(all, (std::vector<Ref<Hook>>{found, leaf->GetComponent<Hook>()}));
    EXPECT_EQ(EngineClassesExtension::GetRootComponent<Hook>(), found);
    root->SetSurvivesLoads(true);
    EXPECT_FALSE(EngineClassesExtension::GetRootComponent<Hook>());
    EXPECT_FALSE(SceneObjectExtension::FindComponentInParent<Hook>({}));
}

TEST_F(SceneHelpersTest, PlacesInTheWorld) {
    Transform& place = leaf->GetTransform();
    EXPECT_EQ(TransformExtension::FullTransformName(&place), "/A/B/C");
    EXPECT_EQ(TransformExtension::FullTransformName({}), "");
    child->GetTransform().SetLocalScale({2, 0, 1});
    child->GetTransform().SetLocalPosition({10, 10, 10});
    EngineClassesExtension::SetGlobalScale(place, Vector3(1));
    EXPECT_EQ(place.LocalScale().x, 0.5f);
    EXPECT_TRUE(std::isfinite(place.LocalScale().y));
    child->GetTransform().SetLocalScale(2);
    EngineClassesExtension::GlobalReset(place, 4);
    EXPECT_EQ(place.Position(), Vector3(0, 0, 4));
    TransformExtension::SetGlobalPositionY(place, 20);
    EXPECT_EQ(place.LocalPosition(), Vector3(-5, 5, -3));
}

TEST_F(SceneHelpersTest, LightmapsHaveTwoNames) {
    Material old(Make<Shader>("uniform sampler2D _AO;")), plain;
    auto texture = Make<Texture>(1, 1);
    MaterialExtension::SetLightmapTexture(old, texture);
    MaterialExtension::SetLightmapTexture(plain, texture);
    EXPECT_TRUE(MaterialExtension::IsAOMaterial(old));
    EXPECT_EQ(MaterialExtension::GetLightmapTexture(old), texture);
    EXPECT_FALSE(MaterialExtension::GetLightmapTexture(plain));
}

TEST(TargetSettingsTest, EveryStoreHasItsOwn) {
    EXPECT_EQ(TargetSettings::ApplicationIdentifier(), Application::Identifier);
    EXPECT_EQ(TargetSettings::VersionName(), Application::Version);
    EXPECT_THROW(TargetSettings::Instance()->For(Modules::Halvex::AndroidTarget::Samsung), NotImplementedError);
}

// Draws the object a second time, elsewhere and larger, when the frame has been drawn.
TEST_F(InterfaceTest, MeshesAreDrawnElsewhere) {
    auto object = SceneObject::Create("square");
    auto mesh = Make<Mesh>();
    mesh->SetVertices({{-10, -10, 0}, {-10, 10, 0}, {10, 10, 0}, {10, -10, 0}});
    mesh->SetTriangles({0, 1, 2, 0, 2, 3});
    mesh->SetColors(std::vector<Color>(4, Color{1, 0, 0}));
    object->AddComponent<MeshFilter>()->SetSharedMesh(mesh);
    object->AddComponent<MeshRenderer>()->SetSharedMaterial(Make<Material>("Colored"));
    camera->SetFitsScreen(true);
    Graphics::DrawFrame();
    SceneObjectExtension::Render(object, {200, 100, 0}, {1, 0, 0, 0}, Vector3(4));
    auto at = [](float x, float y) { return Graphics::Screenshot()->Pixel(int((540 + x) / 2), int((960 + y) / 2)); };
    EXPECT_EQ(at(230, 130), (Color32{255, 0, 0}));
    EXPECT_EQ(at(250, 100), (Color32{0, 0, 0}));
}

}
