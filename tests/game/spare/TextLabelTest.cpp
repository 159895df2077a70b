#include "game/spare/TextLabel.h"

#include "engine/core/Text.h"
#include "engine/ui/Image.h"
#include "tests/engine/ui/Interface.h"

using namespace Game;

namespace {

class TextLabelTest : public InterfaceTest {
protected:
    TextLabelTest() { label->SetFont(Engine::Font::Bold()); }
    std::string Lines() const {
        std::string lines;
        for (const auto& line : label->GetWrappedText().lines) lines += "[" + Engine::Text::ToUtf8(line) + "]";
        return lines;
    }
    int WidthOf(const std::string& text) {
        label->SetText(text);
        label->SetMaxSize(0, 0);
        label->ForceRebuildAndUpdate();
        return static_cast<int>(std::ceil(label->Size().x));
    }
    Engine::Ref<TextLabel> label = Engine::SceneObject::Create("label")->AddComponent<TextLabel>();
};

TEST_F(TextLabelTest, BreaksLinesBetweenWords) {
    label->SetFontSize(60);
    int width = WidthOf("one two ");
    const std::pair<const char*, const char*> texts[] = {{"one two six ten", "[one two][six ten]"},
        {"one\n\ntwo", "[one][][two]"}, {"one\n", "[one][]"}, {"one", "[one]"}, {"", ""}};
    for (const auto& [text, lines] : texts) {
        label->SetText(text);
        label->SetMaxSize(width, 0);
        EXPECT_EQ(Lines(), lines) << text;
    }
    // Wider than a line, it is cut.
    label->SetText("onetwosixten");
    label->SetMaxSize(width, 0);
    std::string cut = Lines();
    EXPECT_EQ(std::count(cut.begin(), cut.end(), '['), 2) << cut;
    // What begins beyond the height isn't shown, but the first line always is.
    label->SetText("one\ntwo\nsix\nten");
    for (auto [height, lines] :
        {std::pair(1, "[one]"), {60, "[one][two]"}, {150, "[one][two][six]"}, {0, "[one][two][six][ten]"}}) {
        label->SetMaxSize(0, height);
        EXPECT_EQ(Lines(), lines) << height;
    }
    // Numbers keep what follows them.
    label->SetMaxSize(WidthOf("10 pieces") + 2, 0);
    label->SetText("a 10 pieces");
    EXPECT_EQ(Lines(), "[a][10 pieces]");
    label->SetBreakDigits(false);
    EXPECT_EQ(Lines(), "[a 10][pieces]");
}

TEST_F(TextLabelTest, KnowsItsSizeBeforeItIsBuilt) {
    label->SetText("Lantern\nstreet");
    label->SetFontSize(80);
    Engine::Vector2 expected = label->Size();
    EXPECT_GT(expected.y, 80);
    Step(2);
    EXPECT_EQ(label->Size(), expected);
}

TEST_F(TextLabelTest, FitsItsRectangle) {
    label->SetRectBind(TextLabel::RectBindMode::FitIn);
    EXPECT_EQ(label->RectBind(), TextLabel::RectBindMode::None) << "it has none yet";
    label->SetFontSize(80);
    int width = WidthOf("Lantern street");
    Engine::RectOf(*label).SetSizeDelta({static_cast<float>(width) / 2, 200});
    label->SetRectBind(TextLabel::RectBindMode::Downscale);
    label->ForceRebuildAndUpdate();
    EXPECT_LE(label->Size().x, static_cast<float>(width) / 2);
    EXPECT_NEAR(label->FontSize(), 40, 2);
    label->SetText("Lamp");
    label->ForceRebuildAndUpdate();
    EXPECT_EQ(label->FontSize(), 80);
    label->SetRectBind(TextLabel::RectBindMode::DriveSize);
    label->SetFontSize(90);
    label->ForceRebuildAndUpdate();
    EXPECT_EQ(Engine::RectOf(*label).SizeDelta(), label->Size());
}

TEST_F(TextLabelTest, CanBeLookedAt) {
    label->SetText("Lantern\nstreet");
    label->SetFontSize(200);
    label->SetColor({1, 1, 1, 1});
    label->SetEffect(TextLabel::TextEffect::OutlineAndShadow);
    label->SetOutline(6, {0.9f, 0.2f, 0.3f, 1});
    label->SetShadow({10, -14}, {1, 1, 1, 0.3f});
    Step(2);
    Shoot("text-label");
}

TEST_F(TextLabelTest, LettersComeOneAfterTheOther) {
    label->SetText("IIIIII");
    label->SetFontSize(200);
    auto ink = [&](TextLabel::ShaderVariant variant, float opacity, int part) {
        label->SetFxVariant(variant);
        label->SetColor({1, 1, 1, opacity});
        Step(2);
        Shoot("text-label-" + std::to_string(static_cast<int>(variant)));
        auto picture = Look();
        int count = 0;
        for (int y = 0; y < picture->Height(); y++)
            for (int x = part * picture->Width() / 2; x < (part + 1) * picture->Width() / 2; x++)
                count += picture->Pixel(x, y).r > 40;
        return count;
    };
    using enum TextLabel::ShaderVariant;
    int full = ink(Alpha, 0.5f, 0);
    EXPECT_NEAR(ink(Alpha, 0.5f, 1), full, full / 10);
    EXPECT_LT(ink(AlphaScaleFX, 0.5f, 0), full / 2);
    EXPECT_GT(ink(AlphaAriseScaleFX, 0.5f, 0), ink(AlphaAriseScaleFX, 0.5f, 1) * 1.2f);
    EXPECT_NEAR(ink(AlphaAriseScaleFX, 1, 1), full, full / 10);
}

TEST_F(TextLabelTest, FitsIntoARectangleThatIsStretched) {
    auto frame = Add<Engine::Image>("frame", {0, 0}, {600, 100});
    auto stretched = Add<TextLabel>("stretched", {0, 0}, {0, 0}, &frame->Owner());
    Engine::RectOf(*stretched).SetAnchors({0, 0}, {1, 1});
    Engine::RectOf(*stretched).SetSizeDelta({0, 0});
    stretched->SetFont(Engine::Font::Bold());
    stretched->SetText("Lantern street");
    stretched->SetFontSize(200);
    stretched->SetRectBind(TextLabel::RectBindMode::Downscale);
    Step(2);
    EXPECT_LE(stretched->Size().x, 600);
    EXPECT_GT(stretched->Size().x, 550);
    stretched->SetRectBind(TextLabel::RectBindMode::DriveSize);
    Step(2);
    EXPECT_NEAR(Engine::RectOf(*stretched).Size().x, stretched->Size().x, 0.5f);
}

}
