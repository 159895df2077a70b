#include <csignal>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/device/KeptFile.h"
#include "game/pictures/ArtworkCollection.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Game;
using namespace Engine;
using GameFramework::Core::StorageManager;

namespace {

struct Toy {
    virtual ~Toy() = default;
    int age = 0;
    DESCRIBE(Toy, (), age)
};
DESCRIBED(Toy)
struct Train : Toy {
    int wagons = 0;
    DESCRIBE(Train, Toy, wagons)
};
DESCRIBED(Train)

class StorageTest : public testing::Test {
protected:
    static std::shared_ptr<SerializedStateData> Started(Artwork& artwork, int pieces) {
        auto mesh = Make<Mesh>();
        mesh->SetVertices(std::vector<Vector3>(pieces * 3));
        artwork.AddValue(std::make_shared<MeshData>(mesh));
        return SerializedStateData::Create(artwork);
    }
    TemporaryFolder folder;
    StorageManager& store = StorageManager::Instance();
};

}

TEST_F(StorageTest, NamesStandForTheSameNumbersEverywhere) {
    EXPECT_EQ(StorageManager::HashOf(""), 371857150);
    EXPECT_EQ(StorageManager::HashOf("abc"), 1099313834);
}

TEST_F(StorageTest, KeepsPlainValuesToo) {
    store.AddValue(std::make_shared<int>(7), 1);
    store.AddValue(std::make_shared<std::string>("seven"), 1);
    EXPECT_TRUE(store.Save());
    store.Load();
    EXPECT_EQ(store.LoadValue<int>(1), 7);
    EXPECT_EQ(*store.LoadValue<std::string>(1), "seven");
}

TEST_F(StorageTest, ListsOfEachKindHaveTheirOwnNumbers) {
    using Numbers = std::vector<int>;
    using Words = std::vector<std::string>;
    store.AddValue(std::make_shared<Numbers>(Numbers{1, 2, 3}), 5);
    EXPECT_FALSE(store.LoadValue<Words>(5));
    store.AddValue(std::make_shared<Words>(Words{"a", "b"}), 5);
    for (int start = 0; start < 2; start++) {
        ASSERT_TRUE(store.LoadValue<Numbers>(5) && store.LoadValue<Words>(5));
        EXPECT_EQ(*store.LoadValue<Numbers>(5), (Numbers{1, 2, 3}));
        EXPECT_EQ(*store.LoadValue<Words>(5), (Words{"a", "b"}));
        EXPECT_TRUE(store.Save());
        store.Load();
    }
}

// It named all lists alike.
TEST_F(StorageTest, AListOfAnEarlierVersionIsFound) {
    using Numbers = std::vector<int>;
    store.AddValue(std::make_shared<Numbers>(Numbers{1, 2, 3}), 5);
    EXPECT_TRUE(store.Save());
    Bytes content = KeptFile::ContentOf(StorageManager::GetStorageFilePath());
    std::string text(content.begin(), content.end()), before = "std.vector`1",
                                                      now = before + " " + typeid(Numbers).name();
    auto place = text.find(now);
    ASSERT_NE(place, text.npos);
    text.replace(place - 1, now.size() + 1, static_cast<char>(before.size()) + before);
    KeptFile file(StorageManager::GetStorageFilePath());
    file.Write(Bytes(text.begin(), text.end()));
    EXPECT_TRUE(file.Finish());
    for (int start = 0; start < 2; start++) {
        store.Load();
        ASSERT_TRUE(store.LoadValue<Numbers>(5));
        EXPECT_EQ(*store.LoadValue<Numbers>(5), (Numbers{1, 2, 3}));
        EXPECT_TRUE(store.Save());
    }
}

TEST_F(StorageTest, AValueStaysWhatItIsWhateverItIsStoredAs) {
    auto train = std::make_shared<Train>();
    train->wagons = 7;
    store.AddValue<Toy>(train, 1);
    EXPECT_EQ(store.LoadValue<Toy>(1), train);
    EXPECT_TRUE(store.Save());
    store.Load();
    auto again = std::dynamic_pointer_cast<Train>(store.LoadValue<Toy>(1));
    ASSERT_TRUE(again);
    EXPECT_EQ(again->wagons, 7);
    again->wagons = 8;
    EXPECT_TRUE(store.Save());
    store.Load();
    EXPECT_EQ(std::dynamic_pointer_cast<Train>(store.LoadValue<Toy>(1))->wagons, 8);
}

TEST_F(StorageTest, ProgressComesBackInAnotherProcess) {
    Artwork fox("Fox");
    EXPECT_FALSE(fox.GetValue<SerializedStateData>());
    auto state = Started(fox, 4);
    ASSERT_EQ(state->Progress.size(), 4u);
    state->Progress[2] = 1;
    state->startedDate = DateTime(2026, 12, 24, 10, 30);
    EXPECT_EQ(fox.GetValue<SerializedStateData>(), state);
    store.Save();

    store.Load();
    auto again = fox.GetValue<SerializedStateData>();
    ASSERT_TRUE(again);
    EXPECT_NE(again, state);
    EXPECT_EQ(again->Progress, (std::vector<float>{0, 0, 1, 0}));
    EXPECT_EQ(again->startedDate, state->startedDate);
    EXPECT_EQ(again->shownAsNewDate, DateTime::Maximum());
    EXPECT_EQ(store.LoadValue<int>(5), 0);
}

TEST_F(StorageTest, OnlyWhatHasChangedIsWritten) {
    std::vector<Artwork> pictures;
    for (int i = 0; i < 50; i++) Started(pictures.emplace_back("Picture " + std::to_string(i)), 100);
    EXPECT_TRUE(store.Save());
    auto size = [] { return std::filesystem::file_size(StorageManager::GetStorageFilePath()); };
    auto whole = size();
    pictures[7].GetValue<SerializedStateData>()->Progress[3] = 1;
    EXPECT_TRUE(store.Save());
    EXPECT_TRUE(store.Save());
    EXPECT_GT(size(), whole);
    EXPECT_LT(size(), whole + whole / 25);
    store.Load();
    EXPECT_EQ(pictures[7].GetValue<SerializedStateData>()->Progress[3], 1);
    EXPECT_TRUE(pictures[8].GetValue<SerializedStateData>());
    // Also what has gone.
    EXPECT_TRUE(store.Save());
    pictures[8].SetValueDynamic<SerializedStateData>(nullptr);
    EXPECT_TRUE(store.Save());
    store.Load();
    EXPECT_FALSE(pictures[8].GetValue<SerializedStateData>());
}

TEST_F(StorageTest, ADamagedFileIsSetAsideForTheOneBefore) {
    Artwork fox("Fox");
    auto state = Started(fox, 2);
    state->SecInMatch = 7;
    store.Save();
    store.Load(); // as the next start of the game, which writes everything anew
    store.Save();
    for (auto damage : {"", "short", "this is long enough for a digest but it isn't a store at all"}) {
        Files::WriteSafely(StorageManager::GetStorageFilePath(), std::string_view(damage));
        store.Load();
        ASSERT_TRUE(fox.GetValue<SerializedStateData>()) << damage;
        EXPECT_EQ(fox.GetValue<SerializedStateData>()->SecInMatch, 7);
        store.Save();
        EXPECT_EQ(Files::ReadText(folder.Path() / "Storage.sav.damaged"), damage);
    }
    StorageManager::DeleteData();
    store.Load();
    EXPECT_FALSE(fox.GetValue<SerializedStateData>());
}

TEST_F(StorageTest, AFullDiskKeepsWhatWasSaved) {
    Artwork fox("Fox");
    auto state = Started(fox, 2);
    state->SecInMatch = 7;
    EXPECT_TRUE(store.Save());
    // A limit on the size of files fails writes as a full disk does.
    signal(SIGXFSZ, SIG_IGN);
    rlimit before, small{10, RLIM_INFINITY};
    getrlimit(RLIMIT_FSIZE, &before);
    setrlimit(RLIMIT_FSIZE, &small);
    state->SecInMatch = 8;
    EXPECT_FALSE(store.Save());
    store.Load();
    ASSERT_TRUE(fox.GetValue<SerializedStateData>());
    EXPECT_EQ(fox.GetValue<SerializedStateData>()->SecInMatch, 7);
    setrlimit(RLIMIT_FSIZE, &before);
}

TEST(GalleryMatcherTest, ListsSelectCollections) {
    Ref<GalleryTag> a = Make<GalleryTag>(), b = Make<GalleryTag>(), c = Make<GalleryTag>();
    using Tags = std::vector<Ref<GalleryTag>>;
    struct Case {
        decltype(GalleryMatcher::allOf) allOf, noneOf, anyOf;
        Tags container;
        bool matches;
    } cases[] = {
        {Tags{a}, {}, Tags{b}, {b}, true},
        {Tags{a}, {}, Tags{b}, {a}, true},
        {Tags{a}, {}, Tags{b}, {c}, false},
        {Tags{a, b}, {}, {}, {a}, false},
        {{}, Tags{c}, {}, {a}, false},
        {{}, {}, {}, {a}, true},
        {Tags{}, Tags{c}, {}, {a}, true},
        {Tags{}, Tags{c}, {}, {a, c}, false},
        {{}, {}, Tags{}, {a}, false},
    };
    for (const auto& test : cases) {
        GalleryMatcher matcher;
        matcher.allOf = test.allOf;
        matcher.noneOf = test.noneOf;
        matcher.anyOf = test.anyOf;
        GalleryTagContainer container;
        container.SetTags(test.container);
        EXPECT_EQ(matcher.Match(container), test.matches) << &test - cases;
    }
}

TEST(CalendarDataTest, ComparesWithDates) {
    CalendarData day(DateTime(2021, 3, 5));
    EXPECT_EQ(day.month, "March");
    EXPECT_EQ(day.CompareDates(DateTime(2021, 3, 5, 20)), 0);
    EXPECT_EQ(day.CompareDates(DateTime(2021, 3, 6)), -1);
    EXPECT_EQ(day.CompareDates(DateTime(2021, 2, 28)), 1);
    EXPECT_EQ(day.CompareDates(DateTime(2020, 12, 31)), 1);
    day.month = "Nivose";
    EXPECT_EQ(day.CompareDates(DateTime(2021, 1, 1)), -1);
}
