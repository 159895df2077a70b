#include <fmt/format.h>

#include "engine/core/Json.h"
#include "engine/core/Text.h"
#include "engine/scene/Instantiate.h"
#include "legacy/toolkit/LocalisationManager.h"
#include "legacy/toolkit/brimTextMeshClickable.h"
#include "legacy/tweens/TweenComponents.h"
#include "tests/legacy/LegacyFixture.h"

namespace Modules::Legacy {

namespace {

// Commands as "place:RRGGBBAA".
std::string Describe(const brimColoredText& text) {
    std::string result = text.ToText();
    for (const auto& [index, command] : text.GetCommands()) {
        result += " " + std::to_string(index) + ":";
        result += command.texU ? "u" + std::to_string(*command.texU) : Text::FromColor(command.topColor);
        if (!command.texU && command.bottomColor != command.topColor)
            result += "-" + Text::FromColor(command.bottomColor);
    }
    return result;
}

TEST(ColoredTextTest, MarkupBecomesColours) {
    auto colour = [](Color32 value) { return Text::FromColor(value); };
    std::string white = colour({255, 255, 255}), red = colour({255, 0, 0}), error = colour({255, 0, 255});
    const std::pair<const char*, std::string> cases[] = {{"plain", "plain"},
        {"Press <color=rgb(255;0;0)>Start</color> now", "Press Start now 0:" + white + " 6:" + red + " 11:" + white},
        {"<color=hex(FF;00;00)>a", "a 0:" + red}, {"<color=flt(0.5;0.5;0.5)>a", "a 0:" + colour({127, 127, 127})},
        {"<color=rgb(x;0;0)>a", "a 0:" + error}, {"<color=odd(1;2;3)>a", "a 0:" + white}, {"a^^b^", "a^b"},
        {"^cF00Fred", "red 0:" + red}, {"^Gff0000ffffffffffx", "x 0:" + red + "-" + white}, {"a^3b", "ab 1:u3"},
        {"^C12", " 0:" + error}, {"^Xabc", "Xabc"}};
    for (const auto& [source, expected] : cases) EXPECT_EQ(Describe(brimColoredText(source)), expected) << source;

    // Colours and numbers that become shorter.
    brimColoredText price("cost ^cF00F15000^c0F0F gold of 1^c00FF000000");
    price.ApplyShortNumber();
    EXPECT_EQ(
        Describe(price), "cost 15k gold of 1M 5:" + red + " 8:" + colour({0, 255, 0}) + " 18:" + colour({0, 0, 255}));

    brimColoredText text("abc^cF00Fdefg");
    text.Insert(3, U"12");
    EXPECT_EQ(Describe(text), "abc12defg 5:" + red);
    text.Remove(1, 2);
    EXPECT_EQ(Describe(text), "a12defg 3:" + red);
    text.Remove(2, 3);
    EXPECT_EQ(Describe(text), "a1fg");
    text.Remove(3, 9);
    EXPECT_EQ(Describe(text), "a1f");
}

struct TextMeshTest : LegacyTest {
    TextMeshTest() {
        // Every letter is 10 wide and 20 high.
        JsonNode chars = JsonNode::Parse(
            R"({ "lineHeight": 20, "version": 1, "chars": { "0": { "p0": [0, 20], "p1": [10, 0], "advance": 10 } } })");
        font = Make<brimFontData>();
        Json::Fill(*font, chars);
        data.font = font;
    }
    std::string Format(std::string text) {
        data.text = std::move(text);
        data.ClearFormattedText();
        return data.FormattedText().ToText();
    }
    Ref<brimFontData> font;
    brimTextMeshData data;
};

TEST_F(TextMeshTest, TextsAreFittedIntoTheirRoom) {
    EXPECT_EQ(Format("Score 1234567"), "Score 1 234 567");
    data.useShortNumbers = true;
    EXPECT_EQ(Format("1500"), "1.5k");
    data.useShortNumbers = false;

    struct Case {
        LineBreakMode mode;
        float length;
        const char* text;
        const char* shown;
        float scale;
    };
    const Case cases[] = {{LineBreakMode::LineBreak, 40, "Hello big world", "Hello\nbig\nworld", 1},
        {LineBreakMode::LineBreak, 110, "Hello big world", "Hello big\nworld", 1},
        {LineBreakMode::LineBreak, 95, "number 1234567", "number\n1 234 567", 1},
        {LineBreakMode::ThreeDots, 60, "Hello world", "Hel...", 1},
        {LineBreakMode::ScaleDown, 50, "0123456789", "0 123 456 789", 50 / 130.0f},
        {LineBreakMode::DoNothing, 10, "Hello", "Hello", 1}, {LineBreakMode::ScaleDown, 0, "Hello", "Hello", 1}};
    for (const Case& each : cases) {
        data.breakMode = each.mode;
        data.maxTextLength = each.length;
        EXPECT_EQ(Format(each.text), each.shown);
        EXPECT_FLOAT_EQ(data.TotalScale().x, each.scale) << each.text;
    }
    // The gaps between a number's groups count too.
    data.font = brimFontData::FromFont(Font::Bold(), 40);
    data.breakMode = LineBreakMode::ScaleDown;
    data.maxTextLength = 50;
    Format("1234567890");
    EXPECT_NEAR(data.Measure(data.FormattedText()).x, 50, 0.01f);
    data.font = font;
    // Both limits hold together.
    data.breakMode = LineBreakMode::ScaleDown;
    data.maxTextLength = 25;
    data.maxTextHeight = 8;
    Format("Hello");
    Vector2 size = data.Measure(data.FormattedText());
    EXPECT_LE(size.x, 25);
    EXPECT_NEAR(-size.y, 8, 0.001f);
}

TEST_F(TextMeshTest, ATextIsWhereItIsMeasured) {
    auto mesh = Add<brimTextMesh>("text");
    mesh->SetFont(font);
    mesh->SetLineSpacing(50);
    for (const char* text : {"one", "one\ntwo\nthree"})
        for (int anchor = 0; anchor < 9; anchor++) {
            mesh->SetText(text);
            mesh->SetAnchor(TextAnchor(anchor));
            Step();
            Bounds drawn = mesh->CachedMesh().GetBounds(), measured = mesh->CurrentMeshBounds();
            EXPECT_EQ(drawn.min, measured.min) << text << anchor;
            EXPECT_EQ(drawn.max, measured.max) << text << anchor;
        }
}

TEST_F(TextMeshTest, AFadingTextMayChange) {
    auto mesh = Add<brimTextMesh>("text");
    mesh->SetFont(brimFontData::FromFont(Font::Bold(), 40));
    mesh->SetText("a");
    Step();
    mesh->CachedRenderer().OwnMaterial()->SetMainColor({1, 1, 1, 0.25f});
    for (const char* text : {"b", "Many more letters than there were"}) {
        mesh->SetText(text);
        mesh->SetColor({1, 0, 0, 1});
        Step();
        EXPECT_EQ(mesh->CurrentMaterial()->MainColor().a, 0.25f);
        // The new letters are there too.
        EXPECT_EQ(mesh->CurrentMaterial()->MainTexture(), mesh->GetFont()->MaterialInst()->MainTexture());
    }
}

TEST_F(TextMeshTest, LettersStandInAlignedLines) {
    auto mesh = Add<brimTextMesh>("text");
    mesh->SetFont(font);
    mesh->SetText("abcd\n^cF00Fef");
    mesh->SetAnchor(TextAnchor::UpperCenter);
    mesh->SetColor({1, 1, 1, 0.5f});
    Step();
    auto shown = mesh->GetComponent<MeshFilter>()->SharedMesh();
    ASSERT_EQ(shown->VertexCount(), 6 * 4);
    EXPECT_EQ(shown->Vertices()[0], Vector3(-20, 0, 0));
    EXPECT_EQ(shown->Vertices()[4 * 4], Vector3(-10, -20, 0));
    EXPECT_EQ(shown->Vertices()[4 * 4 + 3], Vector3(0, -40, 0));
    EXPECT_EQ(shown->Colors()[4 * 4], (Color{1, 0, 0, 0.5f}));
    // A gradient fades as a whole, and is seen again with its text.
    mesh->SetUseGradient(true);
    mesh->SetColor2({0, 1, 0, 1});
    Step();
    EXPECT_EQ(shown->Colors()[2], (Color{0, 1, 0, 0.5f}));
    TweenColor::SetColor(mesh->Owner(), {1, 1, 1, 0}, 0.1f);
    Step(20);
    EXPECT_FALSE(mesh->CachedRenderer().IsEnabled());
    mesh->SetColor(Color::White);
    Step();
    EXPECT_TRUE(mesh->CachedRenderer().IsEnabled());

    // A shorter text keeps the room and shows nothing in it.
    mesh->SetText("a");
    Step();
    EXPECT_EQ(shown->VertexCount(), 6 * 4);
    EXPECT_EQ(shown->Colors()[4], Color::Clear);
    EXPECT_EQ(mesh->LastLetterVertices()[3], Vector3(5, -20, 0));

    mesh->RepositionForCell({GUILayouterType::Horizontal, AnchorType::Left, {0, 0, 200, 50}});
    EXPECT_EQ(mesh->GetTransform().LocalPosition().x, -100);
    EXPECT_EQ(mesh->GetAnchor(), TextAnchor::MiddleLeft);
}

TEST_F(TextMeshTest, TextsAreTranslated) {
    EXPECT_EQ(Format("title"), "title");
    auto manager = Add<LocalisationManager>("texts");
    auto table = [](std::string_view text) { return Make<TextAsset>(Bytes(text.begin(), text.end())); };
    manager->SetKeysFile(table("title,Hello%tag_comma% world%tag_line%!\ntitle,again\nempty\n"));
    EXPECT_EQ(Format("title"), "Hello, world\n!");
    EXPECT_EQ(Format("other"), "other");
    EXPECT_EQ(Format("two\r\nlines"), "two\nlines");
    EXPECT_EQ(complaints, "KEY ALLREADY EXISTS = title\nNull ref in key : empty\n");
    auto mesh = Add<brimTextMesh>("text");
    mesh->SetFont(font);
    mesh->SetText("title");
    EXPECT_EQ(mesh->FormattedText().ToText(), "Hello, world\n!");
    manager->SetKeysFile(table("title,Bonjour\n"));
    EXPECT_EQ(Format("title"), "Bonjour");
    // A text that has been written already is translated anew when it gets its font again.
    mesh->SetFont(font);
    EXPECT_EQ(mesh->FormattedText().ToText(), "Bonjour");
}

TEST_F(TextMeshTest, LettersAreDrawnAsTheyAreNeeded) {
    auto drawn = brimFontData::FromFont(Font::Bold(), 40);
    auto write = [&](const char* text, Vector3 place) {
        auto mesh = Add<brimTextMesh>("text", place);
        mesh->SetFont(drawn);
        mesh->SetText(text);
        return mesh;
    };
    auto picture = [&] { return Look()->Pixels(); };
    auto english = write("Size", {0, 200, 0});
    Step(2);
    auto before = picture();
    auto german = write("Größe", {0, 0, 0});
    german->Owner().SetActive(false);
    EXPECT_GT(german->CurrentMeshBounds().Size().x, write("Gre", {0, 5000, 0})->CurrentMeshBounds().Size().x + 20);
    // What was written before stays as it was.
    for (const char* text : {"Größe", "Привет", "Ελλάδα"}) {
        write(text, {0, 5000, 0});
        Step();
    }
    EXPECT_EQ(picture(), before);
    auto russian = write("Привет", {0, -200, 0});
    Step();
    Shoot("letters");
    EXPECT_NE(picture(), before);
    EXPECT_GT(russian->CurrentMeshBounds().Size().x, 100);
}

// What is drawn, and the places of the links as "x,y,width" for each of their lines.
std::string Describe(brimTextMeshClickable& mesh) {
    mesh.Commit();
    std::string result = mesh.FormattedText().ToText();
    for (const auto& link : mesh.Clickables()) {
        result += " |";
        for (Rect line : link.lines) result += fmt::format(" {},{},{}", line.x, line.y, line.width);
    }
    return result;
}

TEST_F(TextMeshTest, LinksAreFoundInThePlainText) {
    auto manager = Add<LocalisationManager>("texts");
    std::string_view table = "rules_text,Lies die Regeln\nrules_link,Regeln\n";
    manager->SetKeysFile(Make<TextAsset>(Bytes(table.begin(), table.end())));
    struct Case {
        const char* text;
        std::vector<const char*> phrases;
        float length;
        const char* expected;
    };
    const Case cases[] = {{"See the rules", {"rules"}, 0, "See the rules | 80,0,50"},
        {"See 1 or 2", {"1", "2"}, 0, "See 1 or 2 | 40,0,10 | 90,0,10"},
        {"In 2026 a", {"2026", "a"}, 0, "In 2 026 a | 30,0,50 | 90,0,10"},
        {"See the rules", {"the rules"}, 80, "See the\nrules | 40,20,30 0,0,50"},
        {"See the rules", {"terms"}, 0, "See the rules |"},
        {"See <color=rgb(1;2;3)>the</color> rules", {"the rules"}, 0, "See the rules | 40,0,90"},
        {"a, a", {"a"}, 0, "a, a | 0,0,10"}, {"See the rules", {"the rules", "rules"}, 0, "See the rules | 40,0,90 |"},
        {"rules_text", {"rules_link"}, 0, "Lies die Regeln | 90,0,60"}};
    for (const Case& each : cases) {
        auto mesh = Add<brimTextMeshClickable>("text");
        mesh->SetFont(font);
        mesh->SetAnchor(TextAnchor::LowerLeft);
        mesh->SetBreakMode(LineBreakMode::LineBreak);
        mesh->SetMaxTextLength(each.length);
        mesh->SetText(each.text);
        for (const char* phrase : each.phrases)
            mesh->AddClickable(phrase, AddItem("touch", Vector3(0), {1, 1})->GetComponent<BoxCollider>());
        EXPECT_EQ(Describe(*mesh), each.expected);
        EXPECT_EQ(mesh->GetText(), each.text);
    }
    // A font may lie higher than its line.
    font->resultMeshCustomOffset = {0, 7};
    auto mesh = Add<brimTextMeshClickable>("text");
    mesh->SetFont(font);
    mesh->SetAnchor(TextAnchor::LowerLeft);
    mesh->SetText("rules");
    mesh->AddClickable("rules", {});
    EXPECT_EQ(Describe(*mesh), "rules | 0,7,50");
}

TEST_F(TextMeshTest, LinksMoveWithTheirText) {
    auto popup = SceneObject::Create("popup");
    popup->GetTransform().SetLocalScale(0);
    auto mesh = Add<brimTextMeshClickable>("text", Vector3(0), popup);
    mesh->GetTransform().SetLocalScale(2);
    mesh->SetFont(font);
    mesh->SetText("See the rules");
    mesh->AddClickable("rules", AddItem("touch", {7, 9, 0}, {1, 1}, popup)->GetComponent<BoxCollider>());
    Step();
    popup->GetTransform().SetLocalScale(1);
    auto isHit = [](Vector2 place) { return bool(Raycast({place, -500}, {0, 0, 1}, 1000, -1)); };
    // From 15 to 65, twice as large.
    EXPECT_TRUE(isHit({32, 15}) && isHit({128, -15}));
    EXPECT_FALSE(isHit({28, 0}) || isHit({132, 0}) || isHit({60, 22}) || isHit({60, -22}));
    mesh->SetText("The rules");
    Step();
    EXPECT_TRUE(isHit({-8, 0}));
    mesh->SetText("Nothing");
    Step();
    EXPECT_FALSE(isHit({-8, 0}) || isHit({0, 0}) || isHit({7, 9}));
    mesh->SetText("The rules");
    Step();

    // A copy has lines of its own, which outlive those of the original.
    auto copy = Instantiate(*mesh);
    Destroy(&mesh->Owner());
    Step(2);
    ASSERT_EQ(copy->Owner().Children().size(), 1u);
    auto lines = copy->Owner().Children()[0]->GetComponent<MeshFilter>();
    ASSERT_TRUE(lines->SharedMesh());
    EXPECT_EQ(lines->SharedMesh()->VertexCount(), 4);
}

TEST_F(TextMeshTest, ATextHasItsMaterialWithItsFont) {
    auto mesh = Add<brimTextMesh>("text");
    mesh->SetFont(brimFontData::FromFont(Font::Bold(), 40));
    ASSERT_TRUE(mesh->CurrentMaterial());
    auto gold = Make<Material>("Text");
    gold->SetMainColor({1, 0.8f, 0, 1});
    mesh->CachedRenderer().SetSharedMaterial(gold);
    mesh->SetText("gold");
    Step(2);
    EXPECT_EQ(mesh->CurrentMaterial()->MainColor(), gold->MainColor());
}

TEST_F(TextMeshTest, TheCopyOfALiftedTextLiesAsHigh) {
    auto mesh = Add<brimTextMesh>("text");
    mesh->SetFont(font);
    mesh->CachedRenderer().SetSortingOrder(7);
    EXPECT_EQ(Instantiate(*mesh)->SortingOrder(), 7);
}

TEST_F(TextMeshTest, LettersMoveTogetherInAnEnginesFontToo) {
    auto drawn = brimFontData::FromFont(Font::Bold(), 40);
    auto mesh = Add<brimTextMesh>("text");
    mesh->SetFont(drawn);
    mesh->SetText("AVAVA");
    float width = mesh->CurrentMeshBounds().Size().x;
    mesh->SetKerning(true);
    EXPECT_NEAR(mesh->CurrentMeshBounds().Size().x,
        width + 2 * (Font::Bold()->Kerning('A', 'V', 40) + Font::Bold()->Kerning('V', 'A', 40)), 0.01f);
    EXPECT_LT(mesh->CurrentMeshBounds().Size().x, width);
}

TEST_F(TextMeshTest, AGradientBehindTheLastOneIsTheFirst) {
    Json::Fill(*font, JsonNode::Parse(R"({ "textureGradients": true, "gradientCount": 4 })"));
    auto mesh = Add<brimTextMesh>("text");
    mesh->SetTextureGradient(5);
    mesh->SetFont(font);
    mesh->SetText("a");
    Step();
    EXPECT_EQ(mesh->CachedMesh().TexCoords(1)[0].x, 0.25f);
}

TEST_F(TextMeshTest, AnEstimateKnowsNothingOfTheTextThatIsShown) {
    auto mesh = Add<brimTextMesh>("text");
    mesh->SetFont(font);
    mesh->SetMaxTextLength(50);
    mesh->SetText("far too much for its room");
    Step();
    EXPECT_EQ(mesh->GetEstimatedMeshBoundsForString("abc").Size().x, 30);
}

TEST_F(TextMeshTest, ALineIsWholeBelowOneThatIsTooLong) {
    brimTextMeshData data;
    data.font = font;
    data.breakMode = LineBreakMode::LineBreak;
    data.maxTextLength = 130;
    data.text = "Congratulation\nyou have won it";
    EXPECT_EQ(data.FormattedText().ToText(), "Congratulation\nyou have won\nit");
}

// The next scene is there before the last one has gone.
TEST_F(TextMeshTest, ASceneIsTranslatedByItsOwnManager) {
    auto add = [](const char* name, std::string_view texts) {
        auto manager = Add<LocalisationManager>(name);
        manager->SetKeysFile(Make<TextAsset>(Bytes(texts.begin(), texts.end())));
        return manager;
    };
    auto last = add("last", "title,Menu\n"), next = add("next", "title,Shop\n");
    Destroy(&last->Owner());
    Step(2);
    EXPECT_EQ(LocalisationManager::LocalizedStringOrSource("title"), "Shop");
}

TEST_F(TextMeshTest, LanguagesMayComeInAnyOrder) {
    auto table = [](std::string_view text) { return Make<TextAsset>(Bytes(text.begin(), text.end())); };
    auto manager = Add<LocalisationManager>("texts");
    manager->SetKeysFile(table("title,Hello\r\nend,Bye\r\n"));
    auto mesh = Add<brimTextMesh>("text");
    mesh->SetFont(font);
    mesh->SetText("title");
    EXPECT_EQ(mesh->FormattedText().ToText(), "Hello");
    manager->SetKeysFile(table("title,Bonjour\r\n"));
    EXPECT_EQ(Instantiate(*mesh)->FormattedText().ToText(), "Bonjour");
}

}

}
