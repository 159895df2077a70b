#include <malloc.h>
#include <map>
#include <string>
#include <vector>

#include "benchmarks/Compare.h"
#include "engine/core/Json.h"
#include "framework/general/serialization/JsonConvert.h"

using namespace Modules::General;

namespace {

struct House {
    int number = 0;
    float height = 0;
    std::string name;
    bool isLit = false;
    std::vector<int> floors;
    DESCRIBE(House, (), number, height, name, isLit, floors)
};
DESCRIBED(House)

std::string street, part;

// As many houses as fit into a text of this size.
std::string Build(std::size_t size) {
    std::vector<House> houses;
    for (std::size_t i = 0; i < size / 90; i++)
        houses.push_back({int(i), 12.25f, "The house \"number\" " + std::to_string(i), i % 2 == 0, {1, 2, 3, 14}});
    return JsonConvert::SerializeObject(houses);
}

const Comparison typed(
    "reading typed JSON against the platform's library", 2, [] { street = Build(200000); },
    [] { Keep(JsonConvert::DeserializeObject<std::vector<House>>(street)); },
    [] { Keep(Engine::Json::Read<std::vector<House>>(street)); });

const Comparison large(
    "reading 1 MB of typed JSON against ten times 100 kB", 2,
    [] {
        // Memory that is given back and fetched anew at every turn would count for the longer text alone.
        mallopt(M_TRIM_THRESHOLD, 1 << 30);
        mallopt(M_MMAP_THRESHOLD, 1 << 30);
        street = Build(1000000);
        part = Build(100000);
    },
    [] { Keep(JsonConvert::DeserializeObject<std::vector<House>>(street)); },
    [] {
        for (int i = 0; i < 10; i++) Keep(JsonConvert::DeserializeObject<std::vector<House>>(part));
    });

std::string BuildMembers(int count) {
    std::map<std::string, int> members;
    for (int i = 0; i < count; i++) members["member " + std::to_string(i)] = i;
    return JsonConvert::SerializeObject(members);
}

const Comparison members(
    "reading an object of 50,000 members against ten of 5,000", 3,
    [] {
        street = BuildMembers(50000);
        part = BuildMembers(5000);
    },
    [] { Keep(JsonConvert::Deserialize(street)); },
    [] {
        for (int i = 0; i < 10; i++) Keep(JsonConvert::Deserialize(part));
    });

}
