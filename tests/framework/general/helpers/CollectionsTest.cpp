#include <gtest/gtest.h>

#include "engine/assets/Template.h"
#include "engine/core/Json.h"
#include "engine/scene/Instantiate.h"
#include "framework/general/helpers/ArrayExtension.h"
#include "framework/general/helpers/SerializableDictionary.h"
#include "framework/general/helpers/StackRandomizer.h"
#include "tests/framework/general/LogLines.h"

using namespace Modules::General;

namespace Hall {

struct KeyBoard : Engine::Component {
    using Pair = SerializablePair<std::string, Engine::Ref<Engine::SceneObject>>;
    SerializableDictionary<std::string, Engine::Ref<Engine::SceneObject>> hooks;
    SerializableDictionary<Pair, std::string, Engine::Ref<Engine::SceneObject>> others;
    DESCRIBE(KeyBoard, Engine::Component, hooks, others)
};
DESCRIBED(KeyBoard)

}

namespace {

using Hall::KeyBoard;

using Numbers = std::vector<int>;

TEST(ArrayExtensionTest, ListsAnswerWhatTheyAreAskedFor) {
    Numbers none, list{1, 2, 3};
    auto first = [](int minimum, int) { return minimum; };
    EXPECT_EQ(
        ArrayExtension::FirstObject(none) + ArrayExtension::LastObject(none) + ArrayExtension::RandomObject(none), 0);
    EXPECT_EQ(ArrayExtension::LastObject(list), 3);
    EXPECT_EQ(ArrayExtension::RandomObject(list, first), 1);
    ArrayExtension::Shuffle(list, first);
    EXPECT_EQ(list, (Numbers{2, 3, 1}));
    EXPECT_EQ(ArrayExtension::RandomObjects(list, 0).size(), 1u);
    EXPECT_EQ(ArrayExtension::RandomObjects(none, 4).size(), 0u);
    auto all = ArrayExtension::RandomObjects(list, 10);
    std::sort(all.begin(), all.end());
    EXPECT_EQ(all, (Numbers{1, 2, 3}));
    EXPECT_EQ(ArrayExtension::Diff(Numbers{1, 2, 2}, Numbers{2, 3}), (Numbers{1, 3}));
    EXPECT_EQ(ArrayExtension::ItemAtIndexLinear(std::unordered_set<int>{7}, 0), 7);
    EXPECT_EQ(ArrayExtension::ItemAtIndexLinear(std::unordered_set<int>{7}, -1), 0);
}

TEST(ArrayExtensionTest, ListsChangeOnlyWhereTheyMay) {
    LogLines log;
    Numbers list{1, 2};
    EXPECT_TRUE(ArrayExtension::InsertExclusive(list, 99, 3));
    EXPECT_FALSE(ArrayExtension::InsertExclusive(list, 0, 3));
    ArrayExtension::DeleteArrayElement(list, 3);
    EXPECT_EQ(log.Take(), (Lines{"w:invalid index in DeleteArrayElement: 3"}));
    ArrayExtension::DeleteArrayElement(list, 0);
    EXPECT_EQ(list, (Numbers{2, 3}));
    EXPECT_EQ(ArrayExtension::RemoveAt(list, 1), (Numbers{2}));
    ArrayExtension::EnsureLength(list, 1, true);
    EXPECT_EQ(list, (Numbers{2, 3}));
    ArrayExtension::EnsureLength(list, 1);
    EXPECT_EQ(list, (Numbers{0}));
}

TEST(ArrayExtensionTest, ListsAreFilled) {
    Numbers list;
    int next = 5;
    EXPECT_EQ(ArrayExtension::InitWith(
                  list, [](int i) { return i * i; }, 3),
        (Numbers{0, 1, 4}));
    EXPECT_EQ(ArrayExtension::FillWith(list, [&] { return next++; }), (Numbers{5, 6, 7}));
    EXPECT_EQ(ArrayExtension::InitWith(list, 3, -1), Numbers());
    // A function that is asked for the next element sees those that are there already.
    auto twice = [&] { return list.empty() ? 1 : list.back() * 2; };
    EXPECT_EQ(ArrayExtension::InitWith(list, twice, 4), (Numbers{1, 2, 4, 8}));
    ArrayExtension::InitWith(list, 0, 0);
    std::vector<Numbers> rows(2, Numbers(2));
    EXPECT_EQ(ArrayExtension::FillWith(rows, [&](int row, int column) { return next++ * 100 + row * 10 + column; }),
        (std::vector<Numbers>{{800, 1001}, {910, 1111}}));
    ArrayExtension::AddRangeExclusive(list, {1, 2, 1});
    EXPECT_EQ(list, (Numbers{1, 2}));
    ArrayExtension::ForEach(Numbers{3, 4, 5}, [&](int number) {
        list.push_back(number);
        return number == 4;
    });
    EXPECT_EQ(list, (Numbers{1, 2, 3, 4}));
    EXPECT_EQ(ListExtensions::Dequeue(list), 1);
    EXPECT_EQ(ListExtensions::Peek(list), 2);
    EXPECT_THROW(ListExtensions::Peek(Numbers()), Engine::ArgumentOutOfRangeError);
}

TEST(ArrayExtensionTest, MissingObjectsEqualWhateverIsThere) {
    using Objects = std::vector<Engine::Ref<Engine::Object>>;
    Engine::Object a, b;
    EXPECT_TRUE(ArrayExtension::ArrayEqual(Objects{&a, {}}, Objects{&a, &b}));
    EXPECT_FALSE(ArrayExtension::ArrayEqual(Objects{&a, &b}, Objects{&a, {}}));
    EXPECT_FALSE(ArrayExtension::ArrayEqual(Objects{&a}, Objects{&a, {}}));
    EXPECT_FALSE(ArrayExtension::ArrayContains<Engine::Object>({&a, {}}, {}));
    EXPECT_TRUE(ArrayExtension::ArrayContains<Engine::Object>({&a, &b}, &b));
}

TEST(SerializableDictionaryTest, TheLaterOfTwoPairsCounts) {
    LogLines log;
    using Pair = SerializablePair<std::string, int>;
    SerializableDictionary<Pair, std::string, int> dictionary({{"a", 1}, {"b", 2}, {"a", 3}});
    EXPECT_EQ(*dictionary.Find("a"), 3);
    EXPECT_FALSE(dictionary.Find("c"));
    EXPECT_EQ(log.Take(), (Lines{"e:Duplicate keys in serializable dicitonary"}));
}

TEST(SerializableDictionaryTest, TwoStoredListsBecomeADictionary) {
    using Dictionary = SerializableDictionary<std::string, int>;
    auto dictionary = Engine::Json::Read<Dictionary>(R"({"keysList":["a","b","a","c"],"valuesList":[1,2,3]})");
    EXPECT_EQ(dictionary.Count(), 2);
    EXPECT_EQ(*dictionary.Find("a"), 3);
    EXPECT_THROW(dictionary.Add("b", 5), Engine::DuplicateKeyError);
    dictionary["c"] = 7;
    EXPECT_TRUE(dictionary.Remove("a"));
    EXPECT_FALSE(dictionary.ContainsKey("a"));
    EXPECT_EQ(dictionary.Count(), 2);
    Engine::Json::Fill(dictionary, Engine::JsonNode::Parse(R"({"keysList":["d"],"valuesList":[4]})"));
    EXPECT_EQ(dictionary.Count(), 1);
    EXPECT_TRUE(dictionary.ContainsValue(4));
}

TEST(SerializableDictionaryTest, ACopyFindsItsOwnChildren) {
    auto original = Engine::Template::Read(Engine::JsonNode::Parse(R"({"children": [{"name": "Hook"}], "components": [
        {"type": "KeyBoard", "hooks": {"keysList": ["a"], "valuesList": ["Hook"]},
            "others": {"pairData": [{"pairKey": "a", "pairValue": "Hook"}]}}]})"),
        "Board");
    auto hook = [](const auto& board) { return *board->template GetComponent<KeyBoard>()->hooks.Find("a"); };
    auto other = [](const auto& board) { return *board->template GetComponent<KeyBoard>()->others.Find("a"); };
    EXPECT_EQ(hook(original).Get(), other(original).Get());
    auto copy = Engine::Instantiate(*original);
    EXPECT_EQ(hook(copy).Get(), copy->Find("Hook").Get());
    EXPECT_EQ(other(copy).Get(), copy->Find("Hook").Get());
}

TEST(StackRandomizerTest, RecentPicksDontComeBack) {
    StackRandomizer randomizer(5, 3, 5);
    int before = 0, last = 0;
    for (int i = 0; i < 100; i++) {
        int next = randomizer.GetRandomIndex();
        EXPECT_TRUE(next >= 5 && next <= 7 && next != last && next != before);
        before = std::exchange(last, next);
    }
    StackRandomizer single(1, 4);
    EXPECT_EQ(single.GetRandomIndex() + single.GetRandomIndex(), 0);
}

}
