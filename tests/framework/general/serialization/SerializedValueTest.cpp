#include "framework/general/serialization/SerializedValue.h"

#include <gtest/gtest.h>

#include "engine/assets/Asset.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/scene/Instantiate.h"
#include "framework/general/serialization/JsonConvert.h"
#include "framework/general/serialization/SerializeUtility.h"
#include "tests/framework/general/LogLines.h"

using namespace Modules::General::Serialization;
using Engine::TypeOf;
using Engine::Vector2;
using Engine::Vector3;

namespace Kitchen {

constexpr unsigned Tunable = 1 << 8;
enum class Heat { Low, High };

struct Lid {
    std::optional<int> crack;
    Engine::Ref<Engine::Asset> knob;
    DESCRIBE(Lid, (), crack, knob)
};
DESCRIBED(Lid)
struct Pot {
    virtual ~Pot() = default;
    int size = 1;
    std::vector<int> dents;
    Lid lid;
    DESCRIBE(Pot, (), Engine::Named(size, "size", Tunable), Engine::Named(dents, "dents", Tunable),
        Engine::Named(lid, "lid", Tunable))
};
DESCRIBED(Pot)
struct Kettle : Pot {
    float size = 0.5f; // hides the pot's
    std::string whistle = "high";
    int age = 0;
    DESCRIBE(Kettle, Pot, Engine::Named(size, "size", Tunable), Engine::Named(whistle, "whistle", Tunable), age)
};
DESCRIBED(Kettle)

TEST(SerializedValueTest, HoldsOneKind) {
    SerializedValue value(TypeOf<Vector3>(), "place");
    value.SetValue(Vector3{1, 2, 3});
    EXPECT_THROW(value.SetValue(Vector2{4, 5}), Engine::InvalidCastError);
    EXPECT_THROW(value.SetValue({}), Engine::InvalidCastError);
    EXPECT_EQ(std::get<Vector3>(value.Value()), (Vector3{1, 2, 3}));

    SerializedValue number(3, "number");
    number.SetValue(Heat::High);
    EXPECT_EQ(std::get<int>(number.Value()), 1);
    EXPECT_EQ(std::get<int>(Engine::Json::Read<SerializedValue>(Engine::Json::Write(number)).Value()), 1);
    EXPECT_THROW(SerializedValue(TypeOf<Heat>(), ""), Engine::KeyNotFoundError);

    auto asset = Engine::Make<Engine::Asset>();
    EXPECT_THROW(SerializedValue(asset, ""), Engine::KeyNotFoundError);
    SerializedValue reference(TypeOf<Engine::Object>(), "asset");
    reference.SetValue(asset);
    EXPECT_TRUE(std::get<Engine::Ref<Engine::Object>>(reference.Value()) == asset);
    reference.SetValue({});
    EXPECT_TRUE(std::get<Engine::Ref<Engine::Object>>(reference.Value()).IsEmpty());

    SerializedValue none;
    none.SetValue(5);
    EXPECT_EQ(none.Value().index(), 0u);
}

TEST(JSONSerializedValueTest, SurvivesBeingStored) {
    JSONSerializedValue value;
    EXPECT_FALSE(value.Value<int>());
    value.SetValue(std::vector{1, 2});
    auto stored = Engine::Json::Read<JSONSerializedValue>(Engine::Json::Write(value));
    EXPECT_EQ(stored.Value<std::vector<int>>(), (std::vector{1, 2}));
    EXPECT_FALSE(stored.Value<std::string>());
    EXPECT_FALSE(stored.Value<std::vector<float>>());
}

struct Cupboard : Engine::Component {
    std::vector<SerializedValue> things;
    DESCRIBE(Cupboard, Engine::Component, things)
};
DESCRIBED(Cupboard)

TEST(SerializedValueTest, ATemplateNamesAnyObject) {
    auto cupboard = Engine::Template::Read(Engine::JsonNode::Parse(R"({"children": [{"name": "Jar"}], "components": [
        {"type": "Cupboard", "things": [
            {"parameterType": "ObjectReference", "objectValue": "Jar"},
            {"parameterType": "ObjectReference", "objectValue": "Palette"}]}]})"),
        "Cupboard");
    auto copy = Engine::Instantiate(*cupboard);
    auto thing = [&](int index) {
        return std::get<Engine::Ref<Engine::Object>>(copy->GetComponent<Cupboard>()->things[index].Value());
    };
    EXPECT_EQ(thing(0).Get(), copy->Find("Jar").Get());
    EXPECT_TRUE(dynamic_cast<Engine::TextAsset*>(thing(1).Get()));
}

TEST(JsonConvertTest, AnOptionalValueStaysUnlessAnotherOneComes) {
    Lid lid;
    const std::pair<const char*, int> texts[] = {{R"({"crack":4})", 4}, {R"({"crack":"wide"})", 4},
        {R"({"crack":null})", 4}, {R"({"crack":[5]})", 4}, {R"({"crack":6})", 6}};
    for (const auto& [text, crack] : texts) {
        EXPECT_TRUE(Modules::General::JsonConvert::DeserializeObject(text, TypeOf<Lid>(), &lid));
        EXPECT_EQ(lid.crack, crack) << text;
    }
}

TEST(SerializeUtilityTest, FindsDifferencesAndAppliesThem) {
    LogLines log;
    Kettle original, changed;
    original.dents = changed.dents = {1, 2};
    changed.age = 7;
    EXPECT_TRUE(SerializeUtility::DiffFields(&original, &changed, Tunable).empty());
    changed.size = 2;
    changed.Pot::size = 9;
    changed.dents = {3};
    original.lid.crack = 4;
    auto knob = Engine::Make<Engine::Asset>();
    original.lid.knob = knob;
    Pot* pot = &changed;
    auto differences = SerializeUtility::DiffFields(&original, pot, Tunable);
    EXPECT_EQ(log.Take(), (Lines{"i:size : 2", "i:dents : [3]", "i:lid : {}"}));
    EXPECT_TRUE(SerializeUtility::DiffFields(&original, pot, 0).empty());

    for (const SerializedField& difference : differences) difference.ApplyValue(&original);
    EXPECT_EQ(original.size, 2);
    EXPECT_EQ(original.Pot::size, 1);
    EXPECT_EQ(original.dents, std::vector{3});
    EXPECT_FALSE(original.lid.crack) << "the new value has none";
    EXPECT_TRUE(original.lid.knob == knob);
    for (SerializedField wrong : {SerializedField{"whistle", "5"}, {"whistle", "null"}, {"dents", "[1"}, {"lid", "1"},
             {"handle", "1"}, {"whistle", ""}})
        wrong.ApplyValue(&original);
    SerializedField{"size", "1"}.ApplyValue(static_cast<Kettle*>(nullptr));
    EXPECT_EQ(original.whistle, "high");
    EXPECT_EQ(original.dents, std::vector{3});
}

struct Rack {
    std::map<std::string, Lid> lids{{"small", {}}};
    DESCRIBE(Rack, (), Engine::Named(lids, "lids", Tunable))
};
DESCRIBED(Rack)

TEST(SerializeUtilityTest, WhatAMapRefersToStays) {
    Rack rack, changed;
    auto knob = Engine::Make<Engine::Asset>();
    rack.lids["small"].knob = knob;
    changed.lids["small"].crack = 2;
    for (const SerializedField& difference : SerializeUtility::DiffFields(&rack, &changed, Tunable))
        difference.ApplyValue(&rack);
    EXPECT_EQ(rack.lids["small"].crack, 2);
    EXPECT_TRUE(rack.lids["small"].knob == knob);
}

}
