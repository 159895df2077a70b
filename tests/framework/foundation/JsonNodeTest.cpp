#include "framework/foundation/JsonNode.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"

using Halvex::JsonNode;

namespace {

TEST(JsonNodeTest, ReadsWhatIsMeant) {
    const std::pair<const char*, const char*> cases[] = {
        {"", "null"},
        {" /* only */ // this", "null"},
        {"/* open", "null"},
        {"/*/", "null"},
        {"{a: 1, b: two}", R"({"a":1,"b":"two"})"},
        {"[1, 2,]", "[1,2]"},
        {"[1,", "[1]"},
        {"{", "{}"},
        {"[3000000000,1.5,1e40,-2,-,infinity]", R"([3000000000,1.5,1e+40,-2,"-","infinity"])"},
        {R"([NULL,"NULL",TRUE,"true",null1])", R"([null,"NULL",true,"true","null1"])"},
        {R"({a:"null","null":1})", R"({"a":null,"null":1})"},
        {"[18446744073709551615,9223372036854775807]", "[18446744073709551615,9223372036854775807]"},
        {" / x", "\"\""},
        {"{/* first */ \"a b\" : x // last\n}", R"({"a b":"x"})"},
        {"[1 // one\r, 2]", "[1,2]"},
        {R"("say \"\u0041\ud83d\ude00\/\q\"" rest)", R"("say \"A😀/q\"")"},
        {R"("open)", R"("open")"},
    };
    for (const auto& [text, tree] : cases) EXPECT_EQ(JsonNode::ParseJsonString(text).Write(), tree) << text;
}

TEST(JsonNodeTest, RefusesBrokenStructures) {
    std::string deep(100000, '[');
    for (const char* text : {"[1 2]", "[1", "{a 1}", "{:1}", "{\"\":1}", "{a:}", "{a:1", "{[1]:1}", "{[a:1}", "{{a:1}}",
             ",", "[/]", "[\"\\u00", deep.c_str()})
        EXPECT_THROW(JsonNode::ParseJsonString(text), Engine::FormatError) << std::string(text).substr(0, 30);
    EXPECT_THROW(JsonNode::ParseJsonString("{a:1,b:2,a:3}"), Engine::DuplicateKeyError);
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
    EXPECT_THROW(node.Add("yes", JsonNode()), Engine::DuplicateKeyError);
}

}
