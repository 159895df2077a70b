/*
 * Checks that objects can be explored, edited, stored and copied through their descriptions alone.
 * The small types each bring one difficulty: private fields, a base that isn't at the front, a
 * class template in the middle of a hierarchy, a record held by its second base. Tests find a
 * Field by name and let In turn the object's address into the field's, or reach into containers
 * through Access. Those addresses are untyped, so each cast has to name the exact type of the
 * member.
 */
#include "engine/core/Type.h"

#include <gtest/gtest.h>

#include "engine/core/Binary.h"
#include "engine/core/Json.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/SceneObject.h"

namespace Harbour {

// The gap before Green keeps position and value apart: it is the third entry, but its value is 4.
ENUMERATION(Flag, None = 0, Red = 1, Green = 4)

struct Cargo {
    std::string label = "salt";
    float weight = 2;
    // The name w is for JSON only; FindField still knows the field as weight.
    DESCRIBE(Cargo, (), label, Engine::Named(weight, "w", Engine::OmitWhenAbsent))
};
DESCRIBED(Cargo)

struct IFloats {
    virtual ~IFloats() = default;
    int depth = 3;
    DESCRIBE(IFloats, (), depth)
};
DESCRIBED(IFloats)

class Ship : public Engine::Object, public IFloats {
public:
    std::vector<Cargo> hold;
    std::map<std::string, int> crew;
    std::optional<Flag> flag;
    Engine::Ref<Ship> tug;

private:
    int knots = 7;
    // Only IFloats is named as a base, so its depth joins the five fields listed here.
    DESCRIBE(Ship, (IFloats), hold, crew, flag, tug, knots)
};
DESCRIBED(Ship)

// A class template between two classes that have a file of their own.
template <class T> struct Towing : IFloats {
    T rope{};
    // The template has no DESCRIBED line of its own. Its rope is reached through the description
    // of Ferry, which names Towing<int> as its base.
    DESCRIBE_GENERIC(Towing, IFloats, rope)
};
struct Ferry : Towing<int> {
    int bell = 1;
    DESCRIBE(Ferry, Towing<int>, bell)
};
DESCRIBED(Ferry)

TEST(TypeTest, FindsMembersOfClassTemplates) {
    Ferry ferry;
    ferry.rope = 5;
    for (const char* name : {"depth", "rope", "bell"}) EXPECT_TRUE(Engine::TypeOf<Ferry>().FindField(name)) << name;
    // Finding the name isn't enough: the address has to be that of rope inside this very ferry.
    EXPECT_EQ(*static_cast<int*>(Engine::TypeOf<Ferry>().FindField("rope")->In(&ferry)), 5);
}

TEST(TypeTest, FindsMembersOfBasesAndPrivateOnesWhereTheyAre) {
    const Engine::Type& type = Engine::TypeOf<Ship>();
    Ship ship;
    ship.depth = 9;
    // Five of its own and depth from IFloats.
    ASSERT_EQ(type.AllFields().size(), 6u);
    // In takes the address of the whole ship, even for a field that belongs to a base further back
    // in it.
    EXPECT_EQ(*static_cast<int*>(type.FindField("depth")->In(&ship)), 9);
    EXPECT_EQ(*static_cast<int*>(type.FindField("knots")->In(&ship)), 7);
    EXPECT_EQ(type.FindField("nothing"), nullptr);
}

TEST(TypeTest, FindsTypesByNameAndByObject) {
    EXPECT_EQ(Engine::Type::Find("Harbour.Ship"), &Engine::TypeOf<Ship>());
    // A name is found with its namespace, joined by a dot, and also without it.
    EXPECT_EQ(Engine::Type::Find("Ship"), &Engine::TypeOf<Ship>());
    EXPECT_EQ(Engine::Type::Find("Boat"), nullptr);
    Ship ship;
    const Engine::Object& object = ship;
    // The reference only says Object, so the type has to come from the object itself.
    EXPECT_EQ(Engine::Type::Of(object), &Engine::TypeOf<Ship>());
    EXPECT_EQ(Engine::TypeOf<Ship>().Namespace(), "Harbour");
    // The number after the backtick counts the type arguments.
    EXPECT_EQ(Engine::TypeOf<std::vector<int>>().Name(), "vector`1");
}

TEST(TypeTest, KnowsBasesAndMovesToTheirAddress) {
    Ship ship;
    EXPECT_TRUE(Engine::TypeOf<Ship>().IsAssignableTo(Engine::TypeOf<IFloats>()));
    EXPECT_FALSE(Engine::TypeOf<IFloats>().IsAssignableTo(Engine::TypeOf<Ship>()));
    // IFloats comes after Object in a Ship, so the upcast has to move the pointer just as the
    // compiler's own cast does. Passing on the same address would be wrong.
    EXPECT_EQ(Engine::TypeOf<Ship>().Upcast(&ship, Engine::TypeOf<IFloats>()),
        static_cast<void*>(static_cast<IFloats*>(&ship)));
}

TEST(TypeTest, ValuesCanBeEditedThroughTheirDescription) {
    Ship ship;
    const Engine::Type& holdType = Engine::TypeOf<Ship>().FindField("hold")->type();
    void* hold = Engine::TypeOf<Ship>().FindField("hold")->In(&ship);
    // After this the hold has two default cargoes, and the second one is edited below through its
    // address.
    ASSERT_TRUE(holdType.Access().resize(hold, 2));
    const Engine::Type& cargo = holdType.Access().element();
    *static_cast<float*>(cargo.FindField("weight")->In(holdType.Access().at(hold, 1))) = 5;
    EXPECT_EQ(ship.hold[1].weight, 5);
    EXPECT_EQ(cargo.FindField("weight")->jsonName, "w");
    EXPECT_EQ(cargo.FindField("weight")->marks, Engine::OmitWhenAbsent);

    // The key is passed as an untyped address, so it has to be a real std::string; a literal would
    // be misread. What comes back is the address of the value for that key.
    std::string name = "cook";
    *static_cast<int*>(Engine::TypeOf<Ship>().FindField("crew")->type().Access().insert(&ship.crew, &name)) = 2;
    EXPECT_EQ(ship.crew["cook"], 2);

    Ship tug;
    Cargo cargoOnly;
    EXPECT_TRUE(Engine::TypeOf<Engine::Ref<Ship>>().Access().refer(&ship.tug, &tug));
    EXPECT_EQ(ship.tug.Get(), &tug);
}

TEST(TypeTest, EnumerationsHaveNamedValues) {
    const auto& values = Engine::TypeOf<Flag>().Values();
    ASSERT_EQ(values.size(), 3u);
    EXPECT_EQ(values[2].name, "Green");
    EXPECT_EQ(values[2].value, 4);
}

struct Named {
    // The virtual destructor makes the type polymorphic, so that its real type can be found from a
    // pointer to a base.
    virtual ~Named() = default;
    std::string name = "?";
    DESCRIBE(Named, (), name)
};
DESCRIBED(Named)

struct Item {
    virtual ~Item() = default;
    int price = 0;
    DESCRIBE(Item, (), price)
};
DESCRIBED(Item)

struct Wine : Named, Item {
    // Item lies behind Named here, so an Item pointer to a Wine doesn't point to the start of the
    // record. Whoever takes it for the start reads the wrong fields.
    int year = 0;
    DESCRIBE(Wine, (Named, Item), year)
};
DESCRIBED(Wine)

struct Cellar {
    // The declared type is only Item; that the record is a Wine must be learned from the object.
    std::shared_ptr<Item> best;
    DESCRIBE(Cellar, (), best)
};
DESCRIBED(Cellar)

struct Shop : Engine::Component {
    std::shared_ptr<Item> best;
    DESCRIBE(Shop, Engine::Component, best)
};
DESCRIBED(Shop)

// A record that lies behind another base is seen whole by every reader of descriptions.
TEST(TypeTest, ARecordHeldByItsSecondBaseIsWrittenReadAndCopied) {
    auto wine = std::make_shared<Wine>();
    wine->name = "Gamay";
    wine->price = 9;
    wine->year = 2019;
    Cellar cellar{wine}, fromJson, fromBytes;

    fromJson = Engine::Json::Read<Cellar>(Engine::Json::Write(cellar));
    fromBytes = Engine::Binary::Read<Cellar>(Engine::Binary::Write(cellar));
    auto shop = Engine::SceneObject::Create("shop")->AddComponent<Shop>();
    shop->best = wine;
    // Copying the owner copies its components, and with them the record that best points to.
    auto copy = Engine::Instantiate(shop->Owner())->GetComponent<Shop>();

    for (const auto& item : {fromJson.best, fromBytes.best, copy->best}) {
        // The cast gives null if a reader made a bare Item.
        auto read = std::dynamic_pointer_cast<Wine>(item);
        ASSERT_TRUE(read);
        // A copy has to be a record of its own, not another pointer to the first one.
        EXPECT_NE(read, wine);
        EXPECT_EQ(read->name + " " + std::to_string(read->price) + " " + std::to_string(read->year), "Gamay 9 2019");
    }
    EXPECT_EQ(Engine::Described(cellar.best.get()).type, &Engine::TypeOf<Wine>());
}

}
