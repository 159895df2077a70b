#include "engine/animation/Ease.h"

#include <gtest/gtest.h>

#include "engine/animation/Curve.h"
#include "engine/core/Json.h"

namespace Ease {

template <auto Curve> float Swing(float t, float b, float c, float d) { return Curve(t, b, c, d, 1.7f); }

TEST(EaseTest, EveryCurveStartsAndEndsWhereItShould) {
    EaseDelegate curves[] = {Linear::EaseNone, Quad::EaseIn, Quad::EaseOut, Quad::EaseInOut, Cubic::EaseIn,
        Cubic::EaseOut, Cubic::EaseInOut, Quart::EaseIn, Quart::EaseOut, Quart::EaseInOut, Quint::EaseIn,
        Quint::EaseOut, Quint::EaseInOut, Sine::EaseIn, Sine::EaseOut, Sine::EaseInOut, Expo::EaseOut, Expo::EaseInOut,
        Circ::EaseIn, Circ::EaseOut, Circ::EaseInOut, Bounce::EaseIn, Bounce::EaseOut, Bounce::EaseInOut,
        Swing<Back::EaseIn>, Swing<Back::EaseOut>, Swing<Back::EaseInOut>, Elastic::EaseIn, Elastic::EaseOut,
        Elastic::EaseInOut};
    for (const EaseDelegate& curve : curves) {
        int number = static_cast<int>(&curve - curves);
        EXPECT_NEAR(curve(0, 10, 5, 2), 10, 1e-4) << number;
        EXPECT_NEAR(curve(2, 10, 5, 2), 15, 1e-4) << number;
    }
}

TEST(CurveTest, AFileMayNameItsKeysInAnyOrder) {
    auto curve = Engine::Json::Read<Engine::Curve>(
        R"({"keys":[{"time":1,"value":10},{"time":0,"value":0},{"time":0.5,"value":2}]})");
    EXPECT_EQ(curve.Evaluate(0), 0);
    EXPECT_EQ(curve.Evaluate(0.5f), 2);
}

TEST(EaseTest, SinglePoints) {
    EXPECT_FLOAT_EQ(Expo::EaseIn(2, 10, 5, 2), 14.995f);
    EXPECT_FLOAT_EQ(Quad::EaseOut(1, 0, 8, 2), 6);
    EXPECT_FLOAT_EQ(Quart::EaseInOut(1.5f, 0, 8, 2), 7.75f);
    EXPECT_FLOAT_EQ(Sine::EaseInOut(1, 3, 4, 2), 5);
    EXPECT_FLOAT_EQ(Bounce::EaseOut(0.5f, 0, 1, 1), 0.765625f);
    EXPECT_FLOAT_EQ(Back::EaseIn(1, 0, 1, 2, 0), Cubic::EaseIn(1, 0, 1, 2));
    EXPECT_EQ(Elastic::EaseOut(0.3f, 7, 0, 1), 7);
    EXPECT_FLOAT_EQ(Elastic::EaseIn(0.5f, 0, 1, 1, 0.5f, 0.3f), Elastic::EaseIn(0.5f, 0, 1, 1));
}

}
