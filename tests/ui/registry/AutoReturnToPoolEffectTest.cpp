#include "ui/registry/AutoReturnToPoolEffect.h"

#include <gtest/gtest.h>

#include "engine/core/Json.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "ui/registry/ObjectCreator.h"

using namespace Game;
using namespace Engine;

TEST(AutoReturnToPoolEffectTest, PlaysFadesAndGoesBackEveryTime) {
    auto prefab = CreateTemplate("sparks");
    prefab->AddComponent<ParticleSystem>();
    auto original = prefab->AddComponent<AutoReturnToPoolEffect>();
    Json::Fill(TypeOf<AutoReturnToPoolEffect>(), original.Get(),
        JsonNode::Parse(R"({"lifeTime":1,"beforeMoveToPoolDelay":0.5})"));
    auto anchor = SceneObject::Create("anchor");
    auto wait = [](float seconds) {
        for (int i = 0; i < seconds * 60; i++) Scene::Step(1 / 60.0f);
    };
    int returned = 0;
    Ref<AutoReturnToPoolEffect> first;
    for (int use = 1; use <= 2; use++) {
        auto effect = ObjectCreator::TakeFromPool<AutoReturnToPoolEffect>(prefab, anchor);
        if (!first) effect->OnEffectReturnedToPool += [&] { returned++; };
        EXPECT_TRUE(!first || first == effect) << "the same object is used again";
        first = effect;
        wait(1.4f);
        EXPECT_TRUE(effect->Owner().IsActive());
        EXPECT_EQ(effect->Owner().Parent(), anchor.Get());
        wait(0.3f);
        EXPECT_FALSE(effect->Owner().IsActive());
        EXPECT_EQ(returned, use);
    }
    Scene::Clear();
}

TEST(AutoReturnToPoolEffectTest, WithoutAPoolItGoesForGood) {
    auto effect = SceneObject::Create("sparks")->AddComponent<AutoReturnToPoolEffect>();
    Json::Fill(TypeOf<AutoReturnToPoolEffect>(), effect.Get(), JsonNode::Parse(R"({"beforeMoveToPoolDelay":0.1})"));
    int returned = 0;
    effect->OnEffectReturnedToPool += [&] { returned++; };
    for (int i = 0; i < 30; i++) Scene::Step(1 / 60.0f);
    EXPECT_FALSE(effect);
    EXPECT_EQ(returned, 1);
    Scene::Clear();
}
