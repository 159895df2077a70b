#include "framework/foundation/ValueProviders.h"

#include <gtest/gtest.h>

#include "engine/graphics/Camera.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "tests/framework/general/LogLines.h"

using namespace Halvex;
using namespace Engine;

namespace {

struct Dimmer : Component, IValueProvider<float> {
    float light = 1;
    float Value() const override { return light; }
    void SetValue(float value) override { light = value; }
    DESCRIBE(Dimmer, Component)
};
DESCRIBED(Dimmer)

struct ValueProvidersTest : testing::Test {
    ValueProviderFactory& factory = ValueProviderFactory::Instance();
    Ref<SceneObject> object = SceneObject::Create("object");
    ~ValueProvidersTest() override { Scene::Clear(); }
};

TEST_F(ValueProvidersTest, ReadAndWriteOneValue) {
    auto position = factory.GetProvider<Vector3>("Vector3_TransformLocalPosition", object);
    position->SetValue({1, 2, 3});
    EXPECT_EQ(object->GetTransform().LocalPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(std::any_cast<Vector3>(position->ValueObj()), Vector3(1, 2, 3));
    EXPECT_THROW(position->SetValueObj(1.0f), InvalidCastError);
    EXPECT_FALSE(factory.GetProvider<float>("Vector3_TransformLocalPosition", object));

    auto camera = object->AddComponent<Camera>();
    std::dynamic_pointer_cast<IValueProvider<Vector2>>(ValueProviders::CameraRectSize(object))->SetValue({0.5f, 0.25f});
    EXPECT_EQ(camera->Viewport(), (Rect{0, 0, 0.5f, 0.25f}));
    auto rotation = factory.GetProviders<Quaternion>(ValueKind::Quaternion_TransformLocalAngle, {object}).at(0);
    DestroyNow(object);
    EXPECT_EQ(rotation->Value(), Quaternion(1, 0, 0, 0));
    position->SetValue({4, 5, 6});
    EXPECT_EQ(position->Value(), Vector3(0));
}

TEST_F(ValueProvidersTest, AnObjectMayProvideAValueItself) {
    auto dimmer = object->AddComponent<Dimmer>();
    auto light = factory.GetProvider<float>("Float_Anything", dimmer);
    light->SetValue(0.5f);
    EXPECT_EQ(dimmer->light, 0.5f);
    EXPECT_FALSE(factory.GetProvider<Color>("Color_Main", dimmer));
    // What it doesn't provide itself comes from the object that it is on.
    factory.GetProvider<Vector3>("Vector3_TransformLocalPosition", dimmer)->SetValue({1, 2, 3});
    EXPECT_EQ(object->GetTransform().LocalPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(std::any_cast<float>(ValueProviders::AudioSourceVolume(object)->ValueObj()), 0);
    Scene::Clear();
    light->SetValue(0.25f);
    EXPECT_EQ(light->Value(), 0);
}

template <class T> struct Held : IValueProvider<T> {
    T held{};
    T Value() const override { return held; }
    void SetValue(T value) override { held = value; }
};
struct Lantern : Component, Held<float>, Held<Color> {
    DESCRIBE(Lantern, Component)
};
DESCRIBED(Lantern)

TEST_F(ValueProvidersTest, AnObjectThatProvidesTwoValuesAnswersEach) {
    auto lantern = object->AddComponent<Lantern>();
    factory.GetProvider<float>("Float_Light", lantern)->SetValue(0.5f);
    factory.GetProvider<Color>("Color_Light", lantern)->SetValue({1, 0, 0});
    EXPECT_EQ(lantern->Held<float>::held, 0.5f);
    EXPECT_EQ(lantern->Held<Color>::held, (Color{1, 0, 0}));
}

TEST_F(ValueProvidersTest, TheMainColourLiesWhereThereIsOne) {
    EXPECT_FALSE(factory.GetProvider("Color_Main", object));
    auto sprite = object->AddComponent<SpriteRenderer>();
    factory.GetProvider<float>("Float_MainColorAlpha", object)->SetValue(0.5f);
    EXPECT_EQ(sprite->GetColor(), (Color{1, 1, 1, 0.5f}));
    auto mesh = Make<Mesh>();
    mesh->SetVertices({{0, 0, 0}, {1, 0, 0}});
    mesh->SetColors({{1, 0, 0}, {0, 1, 0}});
    object->AddComponent<MeshFilter>()->SetSharedMesh(mesh);
    factory.GetProvider<float>("Float_MainColorAlpha", object)->SetValue(0.25f);
    EXPECT_EQ(object->GetComponent<MeshFilter>()->OwnMesh()->Colors(),
        (std::vector<Color>{{1, 0, 0, 0.25f}, {0, 1, 0, 0.25f}}));
    EXPECT_EQ(sprite->GetColor().a, 0.5f);
    auto color = factory.GetProvider<Color>("Color_Main", object);
    object->GetComponent<MeshFilter>()->SetSharedMesh(Make<Mesh>()); // which has no colours
    color->SetValue({1, 0, 0});
    EXPECT_EQ(color->Value(), Color());
    EXPECT_EQ(factory.GetProviders("Color_Main", {object, {}}).size(), 2u);
}

TEST_F(ValueProvidersTest, AKnownKindIsReplacedOnlyByForce) {
    LogLines log;
    EXPECT_FALSE(factory.RegisterValueProviderMediator("Color_Main", {}));
    EXPECT_EQ(log.Take(),
        (Lines{"e:Error! ValueProviderFactory.RegisterValueKindMediator() - mediator dublicate for valueKind = "
               "'Color_Main'"}));
    EXPECT_TRUE(factory.RegisterValueProviderMediator("Color_Main", {}, true));
    EXPECT_FALSE(factory.RegisterValueProviderMediators(
        {{"Color_Main", {}}, {"Float_Own", {[](auto) { return ValueProvider(); }}}}));
    EXPECT_TRUE(factory.RegisterValueProviderMediator("Float_Own", {}, true));
    EXPECT_TRUE(factory.RegisterValueProviderMediator("Float_Other", {}));
}

}
