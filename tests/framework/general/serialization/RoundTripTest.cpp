#include <gtest/gtest.h>

#include "engine/animation/Curve.h"
#include "engine/core/Binary.h"
#include "engine/core/Errors.h"
#include "engine/core/Type.h"
#include "framework/container/storage/DataSourceHub.h"
#include "framework/container/storage/FileSystemStorage.h"
#include "framework/general/storage/CustomPreferences.h"
#include "tests/engine/core/RandomValues.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;
namespace Halvex = Modules::Halvex;

namespace Museum {

enum class Mood : std::int8_t { Bad = -3, Good = 2 };
DESCRIBE_ENUM(Mood, Bad, Good)
enum class Rights : std::uint64_t { None, Look = 1, Own = 1ull << 63 };
DESCRIBE_ENUM(Rights, None, Look, Own)

struct Place {
    std::int64_t room = 0;
    std::string wall;
    auto operator<=>(const Place&) const = default;
    DESCRIBE(Place, (), room, wall)
};
DESCRIBED(Place)

// One member of every kind.
struct Exhibit {
    bool isOld = false;
    std::int8_t tiny = 0;
    std::uint8_t small = 0;
    std::int16_t low = 0;
    std::uint16_t height = 0;
    std::int32_t year = 0;
    std::uint32_t number = 0;
    std::int64_t value = 0;
    std::uint64_t largest = 0;
    float width = 0;
    double weight = 0;
    std::string title;
    Mood mood{};
    Rights rights{};
    DateTime made;
    Guid id;
    TypeName kind;
    Vector2 corner{0};
    Vector3 centre{0};
    Vector4 edges{0};
    Quaternion turn;
    Color paint;
    Color32 frame;
    Rect area;
    Curve light;
    Place place;
    std::optional<int> price;
    std::optional<std::vector<std::string>> owners;
    std::shared_ptr<Exhibit> neighbour;
    std::vector<std::shared_ptr<Exhibit>> copies;
    std::vector<std::vector<double>> scratches;
    std::vector<std::optional<float>> offers;
    std::array<std::uint64_t, 2> seals{};
    std::vector<char> marks;
    std::map<std::string, int> votes;
    DESCRIBE(Exhibit, (), isOld, tiny, small, low, height, year, number, value, largest, width, weight, title, mood,
        rights, made, id, kind, corner, centre, edges, turn, paint, frame, area, light, place, price, owners, neighbour,
        copies, scratches, offers, seals, marks, votes)
};
DESCRIBED(Exhibit)

struct Collection : Halvex::DataModel {
    std::vector<Exhibit> exhibits;
    std::map<bool, int> byBool;
    std::map<std::int8_t, int> byTiny;
    std::map<std::uint64_t, int> byLargest;
    std::map<float, float> byFloat;
    std::map<double, double> byDouble;
    std::map<std::string, std::string> byText;
    std::map<Mood, Mood> byMood;
    std::map<Rights, Rights> byRights;
    std::map<DateTime, DateTime> byDate;
    std::map<Guid, Guid> byId;
    std::map<Place, Place> byPlace;
    std::map<std::vector<int>, std::map<Place, std::vector<Place>>> byList;
    std::map<std::optional<int>, std::string> byOptional;
    DESCRIBE(Collection, (DataModel), exhibits, byBool, byTiny, byLargest, byFloat, byDouble, byText, byMood, byRights,
        byDate, byId, byPlace, byList, byOptional)
};
DESCRIBED(Collection)

// Each may stand in another one.
struct Doll {
    std::vector<Doll> inside;
    DESCRIBE(Doll, (), inside)
};
DESCRIBED(Doll)

struct Format {
    const char* name;
    std::function<void(const Collection& written, Collection& read)> travel;
};

// Where two texts part, with what stands around it.
std::string Difference(const std::string& written, const std::string& read) {
    if (written == read) return "";
    auto place = std::mismatch(written.begin(), written.end(), read.begin(), read.end()).first - written.begin();
    std::size_t start = static_cast<std::size_t>(std::max<std::ptrdiff_t>(place - 60, 0));
    return written.substr(start, 90) + " came back as " + read.substr(std::min(start, read.size()), 90);
}

// A collection, and how it looks.
struct Sample {
    explicit Sample(Collection collection)
        : collection(std::move(collection)), text(Json::Write(this->collection)),
          bytes(Binary::Write(this->collection)) {}
    Collection collection;
    std::string text;
    Bytes bytes;
};

void Compare(const Sample& written, const Format& format, int round) {
    Collection read;
    try {
        format.travel(written.collection, read);
    } catch (const std::exception& error) {
        FAIL() << format.name << ", round " << round << ": " << error.what();
    }
    Bytes bytes = Binary::Write(read);
    ASSERT_EQ(bytes == written.bytes ? "" : Difference(written.text, Json::Write(read)) + ".", "")
        << format.name << ", round " << round;
}

TEST(RoundTripTest, WhateverIsWrittenComesBackThroughEveryFormat) {
    using namespace Modules::General;
    namespace Serialization = Halvex::Serialization;
    TemporaryFolder folder;
    Serialization::LibraryBsonSerializer bson;
    Serialization::LibraryJsonSerializer json;
    const Type& type = TypeOf<Collection>();
    auto source = [&] {
        return Halvex::IDataSourceFactory().CreateDefaultFileSystemDataSource(
            type, folder.Path() / "Collection.dat", Halvex::StorageScope::Undefined);
    };
    Format formats[] = {
        {"binary", [&](auto& written, auto& read) { Binary::Read(type, &read, Binary::Write(written)); }},
        {"JSON",
            [&](auto& written, auto& read) { Json::Fill(read, JsonNode::Parse(Json::ToNode(written).Write(true))); }},
        {"JSON of the container",
            [&](auto& written, auto& read) { json.FromText(type, &read, json.ToText(type, &written)); }},
        {"BSON", [&](auto& written, auto& read) { bson.FromBytes(type, &read, bson.ToBytes(type, &written)); }},
        {"preferences",
            [&](auto& written, auto& read) {
                CustomPreferences::SetObjectValue("collection", written, true);
                Preferences::Reload();
                read = CustomPreferences::GetObjectValue<Collection>("collection");
            }},
        {"a data source",
            [&](auto& written, auto& read) {
                auto before = source(), after = source();
                before->Load();
                *before->template Model<Collection>() = written;
                EXPECT_TRUE(before->Save());
                after->Load();
                read = *after->template Model<Collection>();
            }},
    };
    Format plain = {"JSON of the framework", [&](auto& written, auto& read) {
                        EXPECT_TRUE(JsonConvert::DeserializeObject(JsonConvert::SerializeObject(written), type, &read));
                    }};
    for (int round : Rounds(100)) {
        if (HasFatalFailure()) return;
        RandomValues random(static_cast<unsigned>(round));
        Sample collection(random.Make<Collection>());
        for (const Format& format : formats) Compare(collection, format, round);
        random.isPlain = true;
        Compare(Sample(random.Make<Collection>()), plain, round);
    }
}

TEST(RoundTripTest, WhatIsNestedTooDeeplyIsRefusedAtOnce) {
    namespace JsonConvert = Modules::General::JsonConvert;
    Halvex::Serialization::LibraryBsonSerializer bson;
    std::function<Doll(const Doll&)> formats[] = {
        [](const Doll& doll) { return Binary::Read<Doll>(Binary::Write(doll)); },
        [](const Doll& doll) { return Json::Read<Doll>(Json::Write(doll)); },
        [&](const Doll& doll) { return bson.Deserialize<Doll>(bson.Serialize(doll)); },
        [](const Doll& doll) { return JsonConvert::DeserializeObject<Doll>(JsonConvert::SerializeObject(doll)); },
    };
    for (int count : {0, 1, 101, 240, 249, 250, 251, 255, 256, 257, 20000}) {
        Doll all;
        for (int i = 0; i < count; i++) {
            Doll outer;
            outer.inside.push_back(std::move(all));
            all = std::move(outer);
        }
        for (const auto& travel : formats) {
            try {
                Doll read = travel(all);
                int found = 0;
                for (const Doll* doll = &read; !doll->inside.empty(); doll = &doll->inside[0]) found++;
                EXPECT_EQ(found, count) << "format " << &travel - formats;
            } catch (const NotSupportedError&) {
                EXPECT_GT(count, 240) << "format " << &travel - formats;
            }
        }
    }
}

}
