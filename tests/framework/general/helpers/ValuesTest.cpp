#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "framework/general/helpers/BaseExtension.h"
#include "framework/general/helpers/Bezier.h"
#include "framework/general/helpers/ColorExtension.h"
#include "framework/general/helpers/NumericExtension.h"
#include "framework/general/helpers/PolynomialRoots.h"
#include "framework/general/helpers/StringExtension.h"
#include "framework/general/helpers/Vector2i.h"
#include "framework/general/helpers/VectorExtension.h"

using namespace Modules::General;
using Engine::Color;
using Engine::TimeSpan;
using Engine::Vector3;
using testing::FloatNear;
using testing::Pointwise;

namespace {

ENUMERATION(Floor, Attic = 2, Ground = 0, Cellar = -1)

TEST(ColorExtensionTest, HueSaturationAndNumbers) {
    const std::pair<Color, float> hues[] = {
        {{1, 0, 0}, 0}, {{0, 1, 0}, 120}, {{0, 0, 1}, 240}, {{1, 0, 1}, 300}, {{0.3f, 0.3f, 0.3f}, 0}};
    for (const auto& [color, hue] : hues) EXPECT_FLOAT_EQ(ColorExtension::GetHue(color), hue);
    EXPECT_EQ(ColorExtension::GetHue({1, 0.5f, std::nextafter(0.5f, 1.0f)}), 0); // 360 would be the same
    EXPECT_FLOAT_EQ(ColorExtension::GetSaturation({0.2f, 0.4f, 0.6f}), 0.5f);
    EXPECT_FLOAT_EQ(ColorExtension::GetBrightness({0.2f, 0.4f, 0.6f}), 0.4f);
    EXPECT_EQ(Color32Extension::Shift({250, 128, 0, 7}, 10), (Engine::Color32{255, 138, 10, 7}));
    EXPECT_EQ(ColorExtension::Shift({0.5f, 1, 0, 0.5f}, -0.25f), (Color{0.25f, 0.75f, 0, 0.5f}));
    EXPECT_EQ(ColorExtension::RandomColor().a + Color32Extension::RandomColor().a, 256);
    EXPECT_EQ(Color32Extension::ToHex({255, 128, 0, 255}), "#FF8000FF");
    EXPECT_EQ(Color32Extension::ToUInt({1, 2, 3, 4}), 0x04010203u);
    EXPECT_EQ(Color32Extension::ToColor32(0x04010203u), (Engine::Color32{1, 2, 3, 4}));
}

TEST(PolynomialRootsTest, RootsComeInTheirOrder) {
    auto near = [](std::vector<float> expected) { return Pointwise(FloatNear(1e-4f), expected); };
    EXPECT_THAT(CubicFunction::Solutions(1, -6, 11, -6), near({1, 3, 2}));
    EXPECT_THAT(CubicFunction::Solutions(1, 0, -3, 2), near({-2, 1}));
    EXPECT_THAT(CubicFunction::Solutions(2, 0, -6, -4), near({2, -1}));
    EXPECT_THAT(CubicFunction::Solutions(1, 3, 3, 1), near({-1}));
    EXPECT_THAT(CubicFunction::Solutions(1, 0, 1, 0), near({0}));
    EXPECT_THAT(QuadraticFunction::Solutions(1, 4, 6, 4, 1), near({-1, -1, -1, -1}));
    EXPECT_THAT(QuadraticFunction::Solutions(1, 0, -5, 0, 4), near({2, -2, 1, -1}));
    EXPECT_THAT(QuadraticFunction::Solutions(1, -8, 17, 2, -24), near({3, 2, 4, -1}));
    // Pairs with one middle, 0.1 and 0.4 around 0.2 and 0.3, and a root that is there twice.
    EXPECT_THAT(QuadraticFunction::Solutions(1, -1, 0.35f, -0.05f, 0.0024f), near({0.4f, 0.1f, 0.3f, 0.2f}));
    for (float root : QuadraticFunction::Solutions(1, -1.3f, 0.59f, -0.107f, 0.006f)) EXPECT_FALSE(std::isnan(root));
    // (x - 2) (x + 1) (x² + 1), and (x - 1000) (x - 1) (x² + 1)
    for (auto [half, first, second] : {std::tuple(QuadraticFunction::Solutions(1, -1, -1, -1, -2), 2.0f, -1.0f),
             std::tuple(QuadraticFunction::Solutions(1, -1001, 1001, -1001, 1000), 1000.0f, 1.0f)}) {
        EXPECT_NEAR(half[0], first, 1e-3);
        EXPECT_NEAR(half[1], second, 1e-3);
        EXPECT_TRUE(std::isnan(half[2]) && std::isnan(half[3]));
    }
    // (x + 1)² (x² - 4 x + 8), and (x + 7)² x (x - 3)
    for (auto [roots, twice] : {std::pair(QuadraticFunction::Solutions(1, -2, 1, 12, 8), -1.0f),
             std::pair(QuadraticFunction::Solutions(1, 11, 7, -147, 0), -7.0f)}) {
        auto isTwice = [twice = twice](float root) { return std::abs(root - twice) < 1e-3f; };
        EXPECT_EQ(std::count_if(roots.begin(), roots.end(), isTwice), 2) << twice;
    }
}

TEST(BezierTest, CurvesLeaveTheStartOut) {
    auto line = Bezier::GetLinearCurve({0, 0, 0}, {4, 0, 0}, 4);
    ASSERT_EQ(line.size(), 4u);
    for (int i = 0; i < 4; i++) EXPECT_FLOAT_EQ(line[i].x, i + 1.0f);
    EXPECT_EQ(
        Bezier::GetQuadraticCurve({0, 0, 0}, {4, 0, 0}, 1.0f, 2)[0], Vector3(2, -1, 0)); // the pivot lies 2 to the side
    EXPECT_EQ(Bezier::GetQuadraticCurve({1, 1, 0}, {1, 1, 0}, 1.0f, 1)[0], Vector3(1, 1, 0));
    EXPECT_EQ(Bezier::GetCubicCurve({0, 0, 0}, {4, 0, 0}, {0, 4, 0}, {4, 4, 0}, 2)[0], Vector3(2, 3, 0));
    // Whoever moves along a curve stops where its last point is the end; 1 / 49 * 49 is a little less than 1.
    Vector3 start{10, 20, 0}, end{500.1f, 333, 0}, pivot{100, 900, 0};
    EXPECT_EQ(Bezier::GetLinearCurve(start, end, 49).back(), end);
    EXPECT_EQ(Bezier::GetQuadraticCurve(start, end, pivot, 49).back(), end);
    EXPECT_EQ(Bezier::GetCubicCurve(start, end, pivot, start, 49).back(), end);
}

TEST(VectorExtensionTest, PartsChangeAlone) {
    using namespace VectorExtension;
    EXPECT_EQ(Clamp(Vector3(-1, 0.5f, 3), 0, 1), Vector3(0, 0.5f, 1));
    EXPECT_FALSE(CompareTo(Vector3(1, 2, 3), Vector3(1, 2, 3.5f), 0.5f));
    EXPECT_TRUE(CompareTo(Vector2(1, 2), Vector2(1, 2.25f), 0.5f));
    EXPECT_EQ(Sub(Vector3(1, 2, 3), Vector2(1, 1)), Vector3(0, 1, 3));
    EXPECT_EQ(Add(Vector2(1, 2), Vector3(1, 1, 9)), Vector2(2, 3));
    EXPECT_EQ(Translate(Vector2(1, 2), 1, 1, 1), Vector3(2, 3, 1));
    EXPECT_EQ(FlipY(SetX(Vector2(1, 2), 5)), Vector2(5, -2));
    EXPECT_EQ(RectExtension::ScaleSizeBy({0, 0, 4, 2}, 2), (Engine::Rect{-2, -1, 8, 4}));
    EXPECT_EQ(RectExtension::ScaleSizeBy({2, 2, 4, 2}, 2, {0, 0}), (Engine::Rect{4, 4, 8, 4}));
}

TEST(NumbersTest, AreCutAndReadBack) {
    EXPECT_TRUE(NumericExtension::IsOdd(-3) && NumericExtension::IsEven(0));
    EXPECT_EQ(NumericExtension::Clamp(0, 5, 3), 5);
    EXPECT_EQ(Vector2i::up + Vector2i::left, (Vector2i{-1, 1}));
    EXPECT_EQ(BaseExtension::GetEnumValues<Floor>(), (std::vector{Floor::Cellar, Floor::Ground, Floor::Attic}));
    EXPECT_EQ(BaseExtension::ToVersion("1.20.3").ToText(), "1.20.3");
    EXPECT_THROW(BaseExtension::ToVersion("1"), Engine::FormatError);
    EXPECT_FLOAT_EQ(NumericExtension::Cut(-1.29f, 1), -1.2f);
    EXPECT_EQ(Vector2i::Parse("3  -4"), (Vector2i{3, -4}));
    EXPECT_EQ(Vector2i::Parse(Vector2i{3, -4}.ToText()), (Vector2i{3, -4}));
    EXPECT_EQ(Vector2i::Parse("3"), Vector2i());
}

TEST(StringExtensionTest, NumbersAndNamesTakeTheirForms) {
    const std::pair<const char*, const char*> numbers[] = {{"", ""}, {"999", "999"}, {"1000", "1k"}, {"1034", "1k"},
        {"1234", "1.2k"}, {"12345", "12.3k"}, {"100500", "100k"}, {"999999", "999k"}, {"1000000", "1M"},
        {"12345678", "12.3M"}, {"1234567890", "1234M"}, {"-1500 of 1234.5678", "-1.5k of 1.2k.5.6k"}};
    for (const auto& [text, form] : numbers) EXPECT_EQ(StringExtension::GetShortNumberForm(text), form);
    EXPECT_EQ(StringExtension::PascalToSnakeCase("ABCName"), "a_b_c_name");
    EXPECT_EQ(StringExtension::PascalToSnakeCase("ПервыйШаг"), "первый_шаг");
    EXPECT_EQ(StringExtension::RemoveCharsWhiteSpace(" a b\t"), "ab\t");
    EXPECT_EQ(StringExtension::ReplaceLastOccurrence("a.b.c", ".", "--"), "a.b--c");
    EXPECT_EQ(StringExtension::ReplaceLastOccurrence("abc", ".", "-"), "abc");
    for (const auto& [text, number] : {std::pair("1,000.5", 1000.5f), {" -2.5 ", -2.5f}, {"1.0,5", 7}, {"", 7}})
        EXPECT_EQ(StringExtension::ParseFloat(text, 7), number) << text;
    EXPECT_EQ(StringExtension::ParseUShort("65536", 7) + StringExtension::ParseUShort("-1", 7) +
            StringExtension::ParseUShort("12", 7),
        26);
    auto isDot = [](char letter) { return letter == '.'; };
    EXPECT_EQ(StringExtension::IndexOf("a.b.c", isDot), 1);
    EXPECT_EQ(StringExtension::LastIndexOf("a.b.c", isDot), 3);
    EXPECT_EQ(StringExtension::LastIndexOf("abc", isDot), -1);
    EXPECT_EQ(StringExtension::RemoveCharsControl("a\tb\r\nй"), "ab\nй");
}

TEST(TimeSpanExtensionTest, TimersShowWhatTheyHaveRoomFor) {
    auto time = [](int days, int hours, int minutes, int seconds) {
        return TimeSpan::FromSeconds(((days * 24 + hours) * 60 + minutes) * 60 + seconds);
    };
    EXPECT_EQ(TimeSpanExtension::ToHHMMSS(time(0, 25, 0, 0)), "01:00:00");
    EXPECT_EQ(TimeSpanExtension::ToHHMMSS(time(0, 0, 0, -5)), "00:00:00");
    EXPECT_EQ(TimeSpanExtension::ToMMSS(time(0, 1, 2, 3)), "02:03");
    EXPECT_EQ(TimeSpanExtension::ToTimerString(time(0, 1, 5, 7)), "65:07");
    EXPECT_EQ(TimeSpanExtension::ToTimerString(time(0, 0, -1, -5)), "-01:-05");
    EXPECT_EQ(TimeSpanExtension::ToShortTimeString(time(1, 2, 3, 4)), "26:03:04");
}

}
