/*
 * Writes described records to bytes and reads them back, for the engine's own binary form and for
 * BSON. Shelf gathers the kinds of members worth trying, and Wine adds shared pointers, derived
 * classes and circles. Apart from round trips, the tests cut and alter the bytes, where
 * FormatError is the one exception allowed.
 */
#include "engine/core/Binary.h"

#include <gtest/gtest.h>

#include "engine/core/Bson.h"
#include "engine/core/DateTime.h"
#include "engine/core/Errors.h"
#include "engine/core/Math.h"

using namespace Engine;

namespace Cellar {

// Being polymorphic, a Wine pointer may hold a RedWine, and reading has to restore that class. The
// neighbour makes chains and circles possible.
struct Wine {
    virtual ~Wine() = default;
    int year = 1990;
    std::shared_ptr<Wine> neighbour;
    DESCRIBE(Wine, (), year, neighbour)
};
DESCRIBED(Wine)
struct RedWine : Wine {
    std::string grape;
    DESCRIBE(RedWine, Wine, grape)
};
DESCRIBED(RedWine)
struct Shelf {
    std::map<int, std::shared_ptr<Wine>> bottles;
    std::vector<float> heights;
    std::vector<Vector2> places;
    std::vector<Vector3> nails;
    std::vector<std::string> labels;
    // One has no list, the other has a list without entries; the two must stay distinct.
    std::optional<std::vector<int>> absent, empty = std::vector<int>();
    DateTime bought = DateTime::Maximum(), opened;
    std::uint8_t small = 200;
    DESCRIBE(Shelf, (), bottles, heights, places, nails, labels, absent, empty, bought, opened, small)
};
DESCRIBED(Shelf)

Shelf MakeShelf() {
    Shelf shelf;
    auto red = std::make_shared<RedWine>();
    red->grape = "merlot";
    // Points to itself. Whoever calls this has to cut the link, or the shared pointers keep the
    // bottle alive forever.
    red->neighbour = red;
    shelf.bottles = {{-1, red}, {7, red}, {9, nullptr}};
    shelf.heights = {1, 0.1f, -3};
    shelf.places = {{1, 2}, {3, 4}};
    shelf.nails = {{5, 6, 7}};
    shelf.labels = {"a", ""};
    shelf.opened = DateTime(2026, 12, 24, 1, 2, 3, 4, DateTimeKind::Utc);
    return shelf;
}

TEST(BinaryTest, KeepsWholeGraphs) {
    Shelf shelf = MakeShelf();
    Bytes bytes = Binary::Write(shelf);
    Shelf read = Binary::Read<Shelf>(bytes);
    EXPECT_EQ(read.heights, shelf.heights);
    EXPECT_EQ(read.places, shelf.places);
    EXPECT_EQ(read.nails, shelf.nails);
    EXPECT_EQ(read.labels, shelf.labels);
    EXPECT_FALSE(read.absent);
    EXPECT_TRUE(read.empty);
    EXPECT_EQ(read.bought, DateTime::Maximum());
    EXPECT_EQ(read.opened, shelf.opened);
    EXPECT_EQ(read.small, 200);
    ASSERT_EQ(read.bottles.size(), 3u);
    // One bottle under two keys must come back as one object, not as two equal ones.
    EXPECT_EQ(read.bottles[-1], read.bottles[7]);
    EXPECT_EQ(read.bottles[7]->neighbour, read.bottles[7]);
    EXPECT_EQ(dynamic_cast<RedWine&>(*read.bottles[7]).grape, "merlot");
    EXPECT_FALSE(read.bottles[9]);
    // Cuts the circle in both graphs so that they can be freed.
    read.bottles[7]->neighbour = nullptr;
    shelf.bottles[7]->neighbour = nullptr;
}

TEST(BinaryTest, WhatIsWrittenCanBeRead) {
    auto chain = [](int length) {
        std::shared_ptr<Wine> first;
        for (int i = 0; i < length; i++) {
            auto next = std::make_shared<Wine>();
            // Puts the new bottle in front: it gets the former first as its neighbour and becomes
            // the first itself.
            next->neighbour = std::exchange(first, next);
        }
        return first;
    };
    int length = 0;
    for (auto bottle = Binary::Read<std::shared_ptr<Wine>>(Binary::Write(chain(450))); bottle;
         bottle = bottle->neighbour)
        length++;
    EXPECT_EQ(length, 450);
    // Too deep a chain is refused on writing, so no one finds out only on reading that the data is
    // lost.
    EXPECT_THROW(Binary::Write(chain(1000)), NotSupportedError);
}

TEST(BinaryTest, DamagedBytesNeverDoMoreThanThrow) {
    Shelf shelf = MakeShelf();
    shelf.bottles[7]->neighbour = nullptr;
    Bytes bytes = Binary::Write(shelf);
    // A cut at any place must be noticed, even between two members.
    for (std::size_t length = 0; length < bytes.size(); length++)
        EXPECT_THROW(Binary::Read<Shelf>(std::span(bytes).first(length)), FormatError) << length;
    for (std::size_t place = 0; place < bytes.size(); place++)
        for (int change : {1, 0x80, 0xFF}) {
            Bytes damaged = bytes;
            damaged[place] ^= std::uint8_t(change);
            Shelf read;
            try {
                Binary::Read(TypeOf<Shelf>(), &read, damaged);
            } catch (const FormatError&) {}
        }
}

TEST(BsonTest, MatchesThePublishedForm) {
    JsonNode node = JsonNode::Parse(R"({"hello":"world"})");
    // Fixed bytes are needed besides the round trip, which wouldn't notice a writer and a reader
    // that are wrong in the same way.
    EXPECT_EQ(Digest::ToHexadecimal(Bson::Write(node)), "160000000268656c6c6f0006000000776f726c640000");
    // 5000000000 doesn't fit in 32 bits, so the larger whole number is tried too.
    JsonNode all = JsonNode::Parse(R"({"a":[1,2.5,null,true,{"b":"ä"}],"big":5000000000,"c":{}})");
    EXPECT_EQ(Bson::Read(Bson::Write(all)), all);
    Bytes bytes = Bson::Write(all);
    for (std::size_t length = 0; length < bytes.size(); length++)
        EXPECT_THROW(Bson::Read(std::span(bytes).first(length)), FormatError);
}

}
