#include "game/spare/Help.h"

#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/spare/TextLabel.h"

using namespace Game;

TEST(HelpTest, MoneyIsReadable) {
    for (auto [money, text] : {std::pair(0, "0"), {999, "999"}, {1000, "1.000"}, {9999999, "9.999.999"},
             {10000000, "10KK"}, {2147483647, "2.147KK"}, {-999, "-999"}, {-1234567, "-1.234.567"}})
        EXPECT_EQ(Help::FormatMoney(money), text);
}

TEST(HelpTest, ABounceEndsWhereItBegan) {
    auto& place = Engine::SceneObject::Create("bounce")->GetTransform();
    Help::BounceOuter(place);
    for (int i = 0; i < 10; i++) Engine::Scene::Step(1 / 60.0f);
    // The second bounce cuts the first one short.
    Help::BounceInner(place);
    for (int i = 0; i < 7; i++) Engine::Scene::Step(1 / 60.0f);
    EXPECT_NEAR(place.LocalScale().x, 0.8f, 0.01f);
    for (int i = 0; i < 40; i++) Engine::Scene::Step(1 / 60.0f);
    EXPECT_EQ(place.LocalScale(), Engine::Vector3(1));
}

TEST(HelpTest, WordsFlyAway) {
    Help::FlyAway("+1", Engine::Font::Bold(), 40, {1, 0, 0, 1}, {10, 20, 0}, 100);
    auto label = Engine::Scene::Find("FlyAwayText")->GetComponent<TextLabel>();
    for (int i = 0; i < 60; i++) Engine::Scene::Step(1 / 60.0f);
    EXPECT_NEAR(label->GetTransform().Position().y, 119, 2);
    EXPECT_NEAR(label->GetColor().a, 0.33f, 0.05f);
    for (int i = 0; i < 40; i++) Engine::Scene::Step(1 / 60.0f);
    EXPECT_FALSE(label);
}

TEST(HelpTest, TheNewestSamplesAreAveraged) {
    Help::SignalSmootherVector3 smoother(3);
    EXPECT_EQ(smoother.GetAverage(), Engine::Vector3(0));
    for (float x : {100.0f, 1.0f, 2.0f, 6.0f}) smoother.AddInputSample({x, 0, 0});
    EXPECT_EQ(smoother.GetAverage(), Engine::Vector3(3, 0, 0));
}
