#include "framework/foundation/JsonNode.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"

using Halvex::JsonNode;

namespace {

// The tree as a text that shows each value's type.
std::string Show(const JsonNode& node) {
    constexpr const char* types[] = {"null", "bool ", "int ", "uint ", "long ", "ulong ", "float ", "double ", ""};
    std::string text;
    if (auto* array = node.AsArray()) {
        for (const JsonNode& item : *array) text += Show(item) + ";";
        return "[" + text + "]";
    }
    if (auto* object = node.AsObject()) {
        for (const auto& [key, member] : *object) text += key + "=" + Show(member) + ";";
        return "{" + text + "}";
    }
    return types[node.Value().index()] + (node.IsNull() ? "" : node.ToString());
}

TEST(JsonNodeTest, ReadsWhatIsMeant) {
    const std::pair<const char*, const char*> cases[] = {
        {"", "null"},
        {" /* only */ // this", "null"},
        {"/* open", "null"},
        {"/*/", "null"},
        {"{a: 1, b: two}", "{a=int 1;b=two;}"},
        {"[1, 2,]", "[int 1;int 2;]"},
        {"[1,", "[int 1;]"},
        {"{", "{}"},
        {"[3000000000,-3000000000,18446744073709551615]",
            "[uint 3000000000;long -3000000000;ulong 18446744073709551615;]"},
        {"[1.5,1e40,-2,+7,-,infinity]", "[float 1.5;double 1E+40;int -2;int 7;-;infinity;]"},
        {R"([NULL,"null","NULL",TRUE,"true",null1])", "[null;null;NULL;bool True;true;null1;]"},
        {"{/* first */ \"a b\" : x // last\n}", "{a b=x;}"},
        {R"("say \"\u0041\ud83d\ude00\/\n\"" rest)", "say \"A😀/\n\""},
        {R"("open)", "open"},
        {"/", ""},
    };
    for (const auto& [text, tree] : cases) EXPECT_EQ(Show(JsonNode::ParseJsonString(text)), tree) << text;
}

TEST(JsonNodeTest, RefusesBrokenStructures) {
    std::string deep(100000, '[');
    for (const char* text : {"[1 2]", "[1", "{a 1}", "{:1}", "{a:}", "{a:1", "{\"\":1}", "{[1]:1}", ",", "[/]",
             "18446744073709551616", "1e400", "[\"\\u00", deep.c_str()})
        EXPECT_THROW(JsonNode::ParseJsonString(text), Engine::FormatError) << std::string(text).substr(0, 30);
    EXPECT_THROW(JsonNode::ParseJsonString("{a:1,a:2}"), Engine::DuplicateKeyError);
}

TEST(JsonNodeTest, AnswersNumbersOrTheDefault) {
    JsonNode node =
        JsonNode::ParseJsonString("{text:\"12\", word:abc, none:null, half:2.5, large:3000000000, list:[1], yes:true}");
    const std::pair<const char*, int> members[] = {{"text", 12}, {"word", -1}, {"none", -1}, {"half", 2}, {"large", -1},
        {"list", -1}, {"yes", 1}, {"missing", -1}};
    for (auto [name, number] : members) EXPECT_EQ(node.OptInt32(name, -1), number) << name;
    EXPECT_EQ(JsonNode().OptInt32("a", 5), 5);
    EXPECT_EQ(node.AsInt32(), 0);
    EXPECT_THROW(JsonNode().ToString(), Engine::InvalidCastError);
    EXPECT_THROW(JsonNode().Add(JsonNode()), Engine::InvalidCastError);
    EXPECT_THROW(node.Add(JsonNode()), Engine::InvalidCastError);
}

}
