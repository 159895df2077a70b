#include <gtest/gtest.h>

#include "engine/animation/Curve.h"
#include "framework/general/serialization/JsonConvert.h"
#include "framework/general/storage/DataStateService.h"
#include "framework/general/storage/StatisticsManager.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Modules::General;
using Engine::DateTime;
using Engine::DateTimeKind;

namespace Pond {

ENUMERATION(Fish, Carp = 2, Trout = 5)
struct Water {
    int depth = 3;
    float cold = 1.5f;
    std::string name = "old";
    std::optional<int> leak;
    std::vector<std::uint8_t> bytes;
    std::map<int, std::string> boats;
    Fish fish = Fish::Carp;
    DateTime frozen;
    Engine::Curve wave;
    std::array<int, 2> banks{};
    DESCRIBE(Water, (), depth, cold, name, leak, bytes, boats, fish, frozen, wave, banks)
};
DESCRIBED(Water)

TEST(CustomPreferencesTest, EveryKindComesBackAfterARestart) {
    TemporaryFolder folder;
    DateTime utc(2026, 12, 24, 1, 2, 3, 0, DateTimeKind::Utc);
    CustomPreferences::SetBool("bool", true);
    CustomPreferences::SetInt("two", 2);
    CustomPreferences::SetDouble("double", 0.1);
    CustomPreferences::SetEnumValue("fish", Fish::Trout);
    CustomPreferences::SetDateTime("utc", utc);
    CustomPreferences::SetDateTime("local", utc.ToLocal());
    CustomPreferences::SetObjectValue("object", Water{.depth = 8}, true);
    Engine::Preferences::Reload();
    EXPECT_TRUE(CustomPreferences::GetBool("bool"));
    EXPECT_FALSE(CustomPreferences::GetBool("two", true));
    EXPECT_TRUE(CustomPreferences::GetBool("missing", true));
    EXPECT_EQ(CustomPreferences::GetDouble("double"), 0.1);
    EXPECT_EQ(CustomPreferences::GetEnumValue("fish", Fish::Carp), Fish::Trout);
    EXPECT_EQ(CustomPreferences::GetDateTime("utc").Kind(), DateTimeKind::Utc);
    EXPECT_EQ(CustomPreferences::GetDateTime("local").ToUniversal(), utc);
    EXPECT_EQ(CustomPreferences::GetDateTime("missing"), DateTime::Minimum());
    EXPECT_EQ(CustomPreferences::GetObjectValue<Water>("object").depth, 8);
    CustomPreferences::SetString("object", R"({"depth":"x","name":"new"})"); // refused by the strict reader
    EXPECT_EQ(CustomPreferences::GetObjectValue<Water>("object").name, "new");
}

TEST(JsonConvertTest, ForgivesWhatTheStrictReaderRefuses) {
    Water water = JsonConvert::DeserializeObject<Water>(
        R"({"depth":1.5,"cold":"2","name":5,"bytes":[1,300,7],"boats":{"5":"a","6":null},"fish":"Trout","other":{"x":[1]},"leak":4,"banks":[8,9]})");
    EXPECT_EQ(water.depth, 0);
    EXPECT_EQ(water.cold, 1.5f);
    EXPECT_EQ(water.name, "old");
    EXPECT_EQ(water.bytes, (std::vector<std::uint8_t>{1, 0, 7}));
    EXPECT_EQ(water.boats[5], "a");
    EXPECT_EQ(water.fish, Fish::Trout);
    EXPECT_EQ(water.leak, 4);
    EXPECT_EQ(water.banks, (std::array{8, 9}));
    JsonConvert::DeserializeObject(R"({"leak":null,"depth":2,"banks":[1]})", Engine::TypeOf<Water>(), &water);
    EXPECT_EQ(water.banks, (std::array{8, 9}));
    EXPECT_EQ(water.leak, 4);
    EXPECT_EQ(water.depth, 2);
    EXPECT_EQ(JsonConvert::DeserializeObject<Water>(R"({"depth":9,"name" "x"})").depth, 3);
    EXPECT_EQ(int(JsonConvert::DeserializeObject<Fish>("\"Carp, Trout\"")), 7);
    EXPECT_THROW(JsonConvert::DeserializeObject<Fish>("\"trout\""), Engine::ArgumentError);
    EXPECT_THROW(JsonConvert::DeserializeObject<Water>(""), Engine::FormatError);
    EXPECT_TRUE(JsonConvert::Deserialize("  ").IsNull());
    EXPECT_EQ(JsonConvert::Deserialize(R"([1,2.5,"a",true,null])").Write(), R"([1,2.5,"a",true,null])");
    for (const char* broken : {"[1", "{\"a\":", "{\"a\"", "[[[", "\"x", "{\"depth\":[}"})
        EXPECT_NO_THROW(JsonConvert::DeserializeObject<Water>(broken)) << broken;
}

TEST(JsonConvertTest, WritesItsOwnForms) {
    Water water;
    water.name = "a/é";
    water.boats[5] = "x";
    water.frozen = DateTime(2026, 1, 2, 3, 4, 5, 600, DateTimeKind::Utc);
    water.wave = Engine::Curve({{0, 1}, {1, 2}});
    std::string text = JsonConvert::SerializeObject(water, true);
    EXPECT_EQ(text.substr(0, 120),
        R"({"depth":3,"cold":1.5,"name":"a/\u00e9","bytes":[],"boats":{"5":"x"},"fish":"Carp","frozen":{"__type":"DateTime","iso":")");
    Water read = JsonConvert::DeserializeObject<Water>(text);
    EXPECT_EQ(read.wave, water.wave);
    EXPECT_EQ(read.frozen.ToUniversal(), DateTime(2026, 1, 2, 3, 4, 5));
    EXPECT_EQ(read.name, water.name);
}

TEST(JsonConvertTest, EveryNumberAndEveryKeyComesBack) {
    auto comesBack = [](const auto& value) {
        using Value = std::decay_t<decltype(value)>;
        std::string text = JsonConvert::SerializeObject(value);
        EXPECT_EQ(JsonConvert::DeserializeObject<Value>(text), value) << text;
    };
    comesBack(std::map<float, int>{{0.5f, 1}, {1.5f, 2}, {3, 3}});
    comesBack(std::map<bool, int>{{false, 1}, {true, 2}});
    comesBack(std::map<std::uint64_t, std::uint64_t>{{UINT64_MAX, UINT64_MAX}, {1ull << 63, 1}});
    comesBack(std::map<std::string, int>{{"", 1}, {"true", 2}});
    EXPECT_EQ(JsonConvert::DeserializeObject<std::uint64_t>("-1"), 0u);
}

struct Path {
    int length = 1, width = 2;
    DESCRIBE(Path, (), length, width)
};
DESCRIBED(Path)
struct Bank {
    virtual ~Bank() = default;
    Path path{3, 3};
    std::shared_ptr<Bank> other;
    DESCRIBE(Bank, (), path, other)
};
DESCRIBED(Bank)
struct SteepBank : Bank {
    int steps = 5;
    DESCRIBE(SteepBank, Bank, steps)
};
DESCRIBED(SteepBank)

TEST(JsonConvertTest, SharedRecordsAreWrittenAsWhatTheyAre) {
    auto bank = std::make_shared<Bank>();
    bank->other = std::make_shared<SteepBank>();
    EXPECT_EQ(JsonConvert::SerializeObject(bank),
        R"({"path":{"length":3,"width":3},"other":{"path":{"length":3,"width":3},"steps":5}})");
    bank->other->other = bank;
    EXPECT_THROW(JsonConvert::SerializeObject(bank), Engine::FormatError);
    bank->other = nullptr;
    EXPECT_EQ(JsonConvert::DeserializeObject<Bank>(R"({"path":{"length":9},"path":{"width":8}})").path.length, 1);
    auto paths = JsonConvert::DeserializeObject<std::map<std::string, Path>>(R"({"a":{"length":9},"a":{"width":8}})");
    EXPECT_EQ(paths["a"].length, 1);
}

TEST(DataStateTest, TextsInQuotesAreTexts) {
    TemporaryFolder folder;
    auto service = DataStateService::Instance();
    service->Set("name", "Fox", true);
    EXPECT_EQ(service->Get("name", "none"), "Fox");
    EXPECT_EQ(CustomPreferences::GetString("name"), "Fox");
}

TEST(DataStateTest, MirrorsIntoThePreferencesAndTellsListeners) {
    TemporaryFolder folder;
    auto service = DataStateService::Instance();
    EXPECT_EQ(DataStateService::Instance(), service);
    std::string heard;
    auto listen = [&](const char* mark) {
        return [&heard, mark](const std::any& old, const std::any& now) {
            heard += mark + std::to_string(std::any_cast<int>(old)) + std::to_string(std::any_cast<int>(now)) + " ";
        };
    };
    service->AddListener("a", listen("x"));
    service->AddListener("a", listen("y"));
    service->AddListener("a.b", listen("z"));
    EXPECT_EQ(service->Get("a", 5), 5);
    EXPECT_EQ(service->Get("a", 7), 5);
    service->Set("a", 6, true);
    service->Set("a.b", 1, true);
    EXPECT_EQ(heard, "x05 y05 x56 y56 z01 ");
    EXPECT_EQ(CustomPreferences::GetInt("a.b"), 1);
    service->Remove("a");
    EXPECT_FALSE(CustomPreferences::HasKey("a.b"));
    EXPECT_EQ(service->Get("a.b", 9), 9);
    int value;
    EXPECT_FALSE(service->TryGet("c", value));
    // After a restart the tree doesn't know yet what the preferences hold below the path.
    CustomPreferences::SetInt("d", 1);
    CustomPreferences::SetInt("d.e", 2);
    service->Remove("d");
    EXPECT_EQ(service->Get("d.e", 9), 9);
}

TEST(StatisticsManagerTest, TellsOnlyRealChanges) {
    TemporaryFolder folder;
    StatisticsManager statistics;
    int told = 0;
    statistics.OnCurrentLevelChanged += [&](int level) { told = told * 10 + level; };
    EXPECT_TRUE(statistics.IsMusicEnabled());
    statistics.SetCurrentLevelNumber(1);
    statistics.SetCurrentLevelNumber(4);
    EXPECT_EQ(told, 4);
    EXPECT_EQ(statistics.CurrentLevelNumber(), 4);
}

}
