#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/scene/Scene.h"
#include "framework/container/Assertions.h"
#include "framework/container/CompositeDisposable.h"
#include "framework/container/PlatformInfo.h"
#include "framework/container/ReflectionHelper.h"
#include "framework/container/Serializers.h"

using namespace Modules::Halvex;

namespace Paint {

struct Can {
    Engine::Color color{0.25f, 0.5f, 0.75f, 1};
    Engine::Color32 lid{1, 2, 3, 4};
    std::vector<int> dents{1};
    DESCRIBE(Can, (), color, lid, dents)
};
DESCRIBED(Can)

TEST(SerializersTest, ColoursTravelInTheirOwnForm) {
    Serialization::LibraryJsonSerializer json;
    std::string text = json.Serialize(Can());
    EXPECT_EQ(text, R"({"color":{"a":1.0,"r":0.25,"g":0.5,"b":0.75},"lid":{"a":4,"r":1,"g":2,"b":3},"dents":[1]})");
    Can read = json.Deserialize<Can>(R"({"color":{"b":0,"a":1,"r":1,"g":0},"lid":null,"dents":[5,6]})");
    EXPECT_EQ(read.color, (Engine::Color{1, 0, 0, 1}));
    EXPECT_EQ(read.lid, (Engine::Color32{0, 0, 0, 0}));
    EXPECT_EQ(read.dents, (std::vector{5, 6}));
    EXPECT_THROW(json.Deserialize<Can>(R"({"color":{"b":0,"r":1,"g":0}})"), Engine::FormatError);
    EXPECT_THROW(json.Deserialize<Can>(R"({"lid":{"a":1,"b":0,"r":999,"g":0}})"), Engine::FormatError);
    Engine::Bytes inUtf16 = Engine::Encoding::ToUtf16BigEndian("\uFEFF{\"dents\":[7]}");
    json.FromBytes(Engine::TypeOf<Can>(), &read, inUtf16);
    EXPECT_EQ(read.dents, std::vector{7});
    Serialization::LibraryBsonSerializer bson;
    EXPECT_EQ(json.Serialize(bson.Deserialize<Can>(bson.Serialize(Can()))), text);
    EXPECT_THROW(bson.Deserialize<Can>("###"), Engine::FormatError);
}

struct Board {
    int length = 1, width = 2;
    DESCRIBE(Board, (), length, width)
};
DESCRIBED(Board)
struct Lid {
    virtual ~Lid() = default;
    int dents = 0;
    DESCRIBE(Lid, (), dents)
};
DESCRIBED(Lid)
struct TightLid : Lid {
    int turns = 3;
    DESCRIBE(TightLid, Lid, turns)
};
DESCRIBED(TightLid)
struct Shelf {
    Board board{7, 7};
    std::array<Board, 1> sides{board};
    std::shared_ptr<Lid> lid = std::make_shared<TightLid>();
    DESCRIBE(Shelf, (), board, sides, lid)
};
DESCRIBED(Shelf)

TEST(SerializersTest, WhatIsReadTakesTheOldOnesPlaceAndNamesNoTypes) {
    Serialization::LibraryJsonSerializer json;
    EXPECT_EQ(json.Serialize(Shelf()),
        R"({"board":{"length":7,"width":7},"sides":[{"length":7,"width":7}],"lid":{"dents":0,"turns":3}})");
    Shelf shelf = json.Deserialize<Shelf>(
        R"({"board":{"length":5},"sides":[{"length":4}],"lid":{"$type":"Paint.TightLid","dents":4}})");
    EXPECT_EQ(json.Serialize(shelf),
        R"({"board":{"length":5,"width":2},"sides":[{"length":4,"width":2}],"lid":{"dents":4}})");
    EXPECT_EQ(json.Serialize<Lid>(TightLid()), R"({"dents":0,"turns":3})");
}

struct Drawer {
    std::unique_ptr<int> lock; // can't be copied
    Board board{7, 7};
    DESCRIBE(Drawer, (), board)
};
DESCRIBED(Drawer)
struct Cupboard {
    Drawer drawer;
    Cupboard() { drawer.board.width = 9; }
    DESCRIBE(Cupboard, (), drawer)
};
DESCRIBED(Cupboard)

TEST(SerializersTest, WhatCantBeCopiedIsReadAnewToo) {
    Cupboard cupboard;
    Serialization::LibraryJsonSerializer().FromText(Engine::TypeOf<Cupboard>(), &cupboard, R"({"drawer":{}})");
    EXPECT_EQ(cupboard.drawer.board.width, 7);
}

TEST(ExtendedVersionTest, OrdersByValueAndEqualsByText) {
    const char* ascending[] = {"1", "1.0", "1.02", "1.2", "1.10", "2.0.1"};
    for (int i = 0; i + 1 < 6; i++) {
        EXPECT_EQ(ExtendedVersion(ascending[i]).CompareTo(ExtendedVersion(ascending[i + 1])), -1) << ascending[i];
        EXPECT_EQ(ExtendedVersion(ascending[i + 1]).CompareTo(ExtendedVersion(ascending[i])), 1) << ascending[i];
    }
    EXPECT_FALSE(ExtendedVersion("1.02") == ExtendedVersion("1.2"));
    EXPECT_EQ(ExtendedVersion("1.02").Clone().ToText(), "1.2");
    for (const char* wrong : {"", " ", "2..1", "1.-2", "a"})
        EXPECT_THROW(ExtendedVersion(std::string(wrong)), Engine::ArgumentError) << wrong;
}

TEST(PlatformSplashTest, DescribesItself) {
    EXPECT_EQ((PlatformSplash{"", "Phone", 640, 960, 0, PlatformSplashOrientation::Portrait}.ToText()),
        "Phone (640x960, Portrait)");
    EXPECT_EQ(
        (PlatformSplash{"", "Tablet", 0, 0, 0, PlatformSplashOrientation::Landscape}.ToText()), "Tablet (Landscape)");
    EXPECT_EQ((PlatformSplash{"", "", 640, 960}.ToText()), "(640x960)");
}

TEST(AssertTest, ThrowsInEveryBuild) {
    EXPECT_THROW(Assertions::Assert::IsTrue(false), Assertions::AssertionException);
    EXPECT_NO_THROW(Assertions::Checks<false>::IsTrue(false));
}

TEST(ReflectionHelperTest, ReachesMembersByName) {
    Can can;
    const Engine::Type* type = &Engine::TypeOf<Can>();
    ReflectionHelper::SetFieldValue(type, &can, "dents", std::vector{7});
    ReflectionHelper::SetFieldValue(type, &can, "handle", 7);
    EXPECT_EQ(*ReflectionHelper::GetField<std::vector<int>>(type, &can, "dents"), (std::vector{7}));
    EXPECT_THROW(ReflectionHelper::GetField<int>(type, &can, "dents"), Engine::InvalidCastError);
    EXPECT_FALSE(ReflectionHelper::GetField<int>(nullptr, &can, "dents"));
    EXPECT_FALSE(ReflectionHelper::CreateDelegateToMethod(type, nullptr, "Open"));
}

struct Bucket {
    int litres = 1;
    static inline int count = 3;
    int Litres() const { return litres; }
    void SetLitres(int value) { litres = value; }
    std::string Pour(float part, const std::string& color) { return color + std::to_string(int(litres * part)); }
    static int Half(int litres) { return litres / 2; }
    DESCRIBE(Bucket, ())
    static void DescribeAttributes(Engine::Type& type) {
        type.AddAttribute(ReflectionHelper::Callables()
                              .Property("Litres", &Bucket::Litres, &Bucket::SetLitres)
                              .Method("Pour", &Bucket::Pour)
                              .Method("Half", &Bucket::Half)
                              .Static("Count", count));
    }
};
DESCRIBED(Bucket)
struct Barrel : Can, Bucket {
    DESCRIBE(Barrel, (Can, Bucket))
};
DESCRIBED(Barrel)

struct Pump : Engine::Component {
    static inline int strokes = 0;
    void Stroke() { strokes++; }
    int Count(int from) { return from + ++strokes; }
    DESCRIBE(Pump, Engine::Component)
    static void DescribeAttributes(Engine::Type& type) {
        type.AddMethod("Stroke", &Pump::Stroke);
        type.AddAttribute(ReflectionHelper::Callables().Method("Count", &Pump::Count));
    }
};
DESCRIBED(Pump)

TEST(ReflectionHelperTest, AComponentThatHasGoneIsNotCalled) {
    auto pump = Engine::SceneObject::Create("pump")->AddComponent<Pump>();
    const Engine::Type* type = &Engine::TypeOf<Pump>();
    auto stroke = ReflectionHelper::CreateDelegateToMethod(type, pump.Get(), "Stroke");
    auto count = ReflectionHelper::CreateDelegateToMethod<int(int)>(type, pump.Get(), "Count");
    stroke();
    EXPECT_EQ(count(10), 12);
    Engine::Scene::Clear();
    stroke();
    EXPECT_EQ(count(10), 0);
    EXPECT_EQ(Pump::strokes, 2);
}

TEST(ReflectionHelperTest, CallsPropertiesAndMethodsByName) {
    using namespace ReflectionHelper;
    Barrel barrel;
    const Engine::Type* type = &Engine::TypeOf<Barrel>();
    SetPropertyValue(type, &barrel, "Litres", 8);
    EXPECT_EQ(GetPropertyValue<int>(type, &barrel, "Litres"), 8);
    EXPECT_FALSE(GetPropertyValue<int>(type, &barrel, "Depth"));
    EXPECT_THROW(GetPropertyValue<float>(type, &barrel, "Litres"), Engine::InvalidCastError);
    EXPECT_EQ(
        (CreateDelegateToMethod<std::string(float, const std::string&)>(type, &barrel, "Pour")(0.5f, "red")), "red4");
    EXPECT_FALSE((CreateDelegateToMethod<std::string(float, const std::string&)>(type, nullptr, "Pour")));
    EXPECT_EQ(CreateDelegateToMethod<int(int)>(type, nullptr, "Half")(6), 3);
    SetPropertyValue(type, nullptr, "Count", 4);
    EXPECT_EQ(GetPropertyValue<int>(type, nullptr, "Count"), 4);
    EXPECT_EQ(GetField<int>(type, nullptr, "Count"), &Bucket::count);
    EXPECT_FALSE(GetPropertyInfo(type, &barrel, "Count")) << "belongs to no target";
    EXPECT_THROW((CreateDelegateToMethod<void(int)>(type, &barrel, "Pour", true)), Engine::ArgumentError);
}

struct Brush : Ioc::IDisposable {
    Brush(std::string& washed, char name) : washed(washed), name(name) {}
    std::string& washed;
    char name;
    void Dispose() override {
        washed += name;
        if (name == 'x') throw std::runtime_error("stiff");
    }
};

TEST(CompositeDisposableTest, EndsEverythingOnce) {
    std::string washed;
    auto brush = [&](char name) { return std::make_shared<Brush>(washed, name); };
    auto second = brush('b');
    CompositeDisposable brushes({brush('a'), nullptr, second});
    brushes.Add(brush('c'));
    EXPECT_TRUE(brushes.Remove(second));
    EXPECT_FALSE(brushes.Contains(second));
    brushes.Dispose();
    brushes.Dispose();
    EXPECT_EQ(washed, "ac");
    EXPECT_THROW(brushes.Add(second), Engine::ObjectDisposedError);
    EXPECT_THROW(CompositeDisposable({brush('x'), brush('d')}).Dispose(), Engine::AggregateError);
    EXPECT_EQ(washed, "acxd");
}

TEST(CompositeDisposableTest, WhatEndsMayLeaveAndBringOthers) {
    struct Guest : Ioc::IDisposable {
        std::function<void()> leave;
        explicit Guest(std::function<void()> leave) : leave(std::move(leave)) {}
        void Dispose() override { leave(); }
    };
    auto party = std::make_unique<CompositeDisposable>();
    std::string left;
    CompositeDisposable::Item first, second, late = std::make_shared<Guest>([&] { left += "late "; });
    first = std::make_shared<Guest>([&] {
        party->Remove(first);
        party->Remove(second);
        party->Add(late);
        left += "first ";
    });
    second = std::make_shared<Guest>([&] { left += "never "; });
    party->Add(first);
    party->Add(second);
    party->Add(std::make_shared<Guest>([&] { left += "third "; }));
    party->Dispose();
    EXPECT_EQ(left, "first third late ");
    EXPECT_THROW(party->Items(), Engine::ObjectDisposedError);

    party = std::make_unique<CompositeDisposable>();
    party->Add(std::make_shared<Guest>([&] { party.reset(); }));
    party->Add(late);
    party->Dispose();
    EXPECT_FALSE(party);
}

}
