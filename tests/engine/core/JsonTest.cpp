/*
 * Checks how described records become JSON and how JSON becomes records again. Bed collects the
 * kinds of members in question, with Plant and Tree for pointers whose class has to be named in
 * the text. Reading is lenient about spelling and unknown parts but exact about values, and its
 * errors name the place. What couldn't be read back is refused on writing.
 */
#include "engine/core/Json.h"

#include <cmath>
#include <gtest/gtest.h>
#include <set>

#include "engine/core/Errors.h"
#include "engine/core/Type.h"

using namespace Engine;

namespace Garden {

// The values leave gaps on purpose of the tests' keys: both "Spring" and the number "4" are read,
// while writing uses the names.
ENUMERATION(Season, Spring = 1, Autumn = 4)

struct Plant {
    virtual ~Plant() = default;
    int height = 3;
    DESCRIBE(Plant, (), height)
};
DESCRIBED(Plant)
struct Tree : Plant {
    std::string fruit = "plum";
    DESCRIBE(Tree, Plant, fruit)
};
DESCRIBED(Tree)

struct Bed {
    std::string name;
    float width = 0.1f;
    // Filled by default, to show that a list that is read replaces the old entries and isn't added
    // to them.
    std::vector<int> rows{1, 2, 3};
    std::map<Season, std::string> blooms;
    std::optional<std::vector<int>> seeds;
    std::shared_ptr<Plant> plant;
    Vector2 place{0};
    DESCRIBE(Bed, (), name, width, rows, blooms, seeds, plant, place)
};
DESCRIBED(Bed)

TEST(JsonTest, WritesMembersInOrderWithNullsAndDefaults) {
    Bed bed;
    bed.name = "a\"b\n";
    bed.blooms[Season::Autumn] = "aster";
    bed.plant = std::make_shared<Tree>();
    // The plant is declared as Plant but holds a Tree, so "$type" names the class. The float is
    // written as 0.1, not with the digits it would have as a double.
    EXPECT_EQ(Json::Write(bed),
        R"({"name":"a\"b\n","width":0.1,"rows":[1,2,3],"blooms":{"Autumn":"aster"},"seeds":null,)"
        R"("plant":{"$type":"Garden.Tree","height":3,"fruit":"plum"},"place":{"x":0.0,"y":0.0}})");
}

TEST(JsonTest, ReadsWhatItWroteAndReplacesLists) {
    // Member names match in any case, the unknown "other" is skipped, "Tree" is found without its
    // namespace, and a vector may be a list of numbers.
    Bed bed = Json::Read<Bed>(R"({"NAME":"x","rows":[7],"blooms":{"4":"a","Spring":"b"},"seeds":[],"other":[{}],
        "plant":{"$type":"Tree","fruit":"fig"},"place":[1,Infinity]})");
    EXPECT_EQ(bed.name, "x");
    EXPECT_EQ(bed.rows, std::vector{7});
    EXPECT_EQ(bed.blooms.size(), 2u);
    EXPECT_TRUE(bed.seeds && bed.seeds->empty());
    EXPECT_EQ(dynamic_cast<Tree&>(*bed.plant).fruit, "fig");
    EXPECT_TRUE(std::isinf(bed.place.y));
    // A null for a member that can't be empty is no error, and reading goes on with the next
    // member.
    EXPECT_EQ(Json::Read<Bed>(R"({"place":null,"width":2})").width, 2);
    EXPECT_EQ(Json::Write(Json::Read<Bed>(Json::Write(bed))), Json::Write(bed));
}

struct Vine {
    std::shared_ptr<Vine> next;
    DESCRIBE(Vine, (), next)
};
DESCRIBED(Vine)

TEST(JsonTest, ARecordThatHoldsItselfIsAnError) {
    auto vine = std::make_shared<Vine>(), end = std::make_shared<Vine>();
    vine->next = end;
    EXPECT_EQ(Json::Write(vine), R"({"next":{"next":null}})");
    end->next = vine;
    EXPECT_THROW(Json::Write(vine), FormatError);
    // Opens the circle, which also lets the two be freed. After that the same vine twice in a list
    // is fine: only a record inside itself is an error.
    end->next = nullptr;
    EXPECT_EQ(Json::Write(std::vector{end, end}), R"([{"next":null},{"next":null}])");
}

TEST(JsonTest, ErrorsNameThePlace) {
    struct {
        const char* text;
        const char* message;
    } cases[] = {
        {R"({"rows":[1,"x"]})", "at rows[1]: \"x\" is no whole number."},
        {R"({"blooms":{"Winter":"x"}})", "at blooms.Winter: 'Winter' is no value of Season."},
        {"{\n \"name\" 1}", "JSON, line 2, column 9: ':' is missing after \"name\""},
        {R"({"name":"x)", "JSON, line 1, column 10: a text has no end"},
        {"[1,]", "JSON, line 1, column 4: a value is missing"},
        {"", "JSON, line 1, column 1: the text ends too early"},
    };
    for (const auto& [text, message] : cases) {
        try {
            Json::Read<Bed>(text);
            FAIL() << text;
        } catch (const FormatError& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
    // Nesting this deep must end in an error, not in an overflowing stack.
    EXPECT_THROW(JsonNode::Parse(std::string(100000, '[')), FormatError);
}

TEST(JsonTest, AnUnknownClassCostsOnlyItself) {
    const char* names = R"(["Garden.Tree","","Garden.Bush, Orchard"])";
    auto named = Json::Read<std::vector<TypeName>>(names);
    EXPECT_EQ(named[0], TypeOf<Tree>());
    EXPECT_FALSE(named[2].Get());
    // A name without a class keeps its text, so writing gives back what was read.
    EXPECT_EQ(Json::Write(named), names);

    const char* stored = R"({"name":"x","plant":{"$type":"Garden.Bush"},"width":2})";
    // The unknown plant becomes null and the width after it is still read; only strict reading
    // throws.
    Bed bed = Json::Read<Bed>(stored);
    EXPECT_FALSE(bed.plant);
    EXPECT_EQ(bed.width, 2);
    EXPECT_THROW(Json::Read<Bed>(stored, {.isStrict = true}), FormatError);
}

TEST(JsonTest, WhatCantBeReadBackIsntWritten) {
    using Building::CanBeStored;
    struct Weed {};
    // Decided while compiling, down to the innermost type: one part that can't be stored rules out
    // the whole container.
    static_assert(CanBeStored<std::map<Season, std::vector<std::shared_ptr<Plant>>>>());
    static_assert(!CanBeStored<std::vector<std::set<int>>>() && !CanBeStored<std::pair<int, int>>());
    static_assert(!CanBeStored<std::optional<Weed>>() && !CanBeStored<const char*>());
    EXPECT_THROW(Json::ToNode(TypeOf<Weed>(), nullptr), NotSupportedError);
    // Derived from a described class but not described itself. Written as a mere Plant it would
    // lose its thorns, so it is refused.
    struct Cactus : Plant {
        int thorns = 50;
    };
    EXPECT_THROW(Json::Write<std::shared_ptr<Plant>>(std::make_shared<Cactus>()), NotSupportedError);
}

TEST(JsonTest, KeepsTextsAndNumbersExactly) {
    const char* text = R"(["\u00e9\ud83d\ude00\t",9007199254740993,0.1,1e300,-0.0,true,null])";
    JsonNode node = JsonNode::Parse(text);
    EXPECT_EQ(node.Items()[0].Text(), "é😀\t");
    EXPECT_EQ(node.Items()[1].Integer(), 9007199254740993);
    EXPECT_EQ(JsonNode::Parse(node.Write()), node);
    EXPECT_EQ(JsonNode::Parse(node.Write(true)), node);
    // The largest value lies beyond the signed range, and as a key it is also written as text.
    std::map<std::uint64_t, std::uint64_t> largest{{UINT64_MAX, UINT64_MAX}, {1, 2}};
    EXPECT_EQ((Json::Read<std::map<std::uint64_t, std::uint64_t>>(Json::Write(largest))), largest);
    // A negative number for an unsigned type is an error and doesn't wrap round.
    EXPECT_THROW(Json::Read<std::uint64_t>("-1"), FormatError);
}

}
