#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/JsonNode.h"
#include "engine/core/Type.h"

namespace Engine {

// Writes and reads the values of some types in a form of its own. Each function answers false to leave the value alone.
struct JsonConverter {
    std::function<bool(const Type& type, const void* value, JsonNode& node)> write;
    std::function<bool(const Type& type, void* value, const JsonNode& node)> read;
};

struct JsonOptions {
    std::vector<JsonConverter> converters;
    // Turns what stands for an object, component or asset into it, and back. Without them such members are null.
    std::function<Object*(const Type& wanted, const JsonNode& node)> findObject;
    std::function<JsonNode(const Object& object)> nameObject;
    // For files that people write: members that the type lacks are errors instead of being passed over, and so are
    // records of unknown classes, which are else left out with a line in the log.
    bool isStrict = false;
    // Records are read into what is there, instead of taking its place.
    bool mergesRecords = true;
    // A shared record of a derived type starts with "$type", which may name described types only.
    bool namesTypes = true;
};

// Described values as JSON: members in the order of their declaration, nulls and defaults included. Names are matched
// exactly, else without regard to case. Wrong input throws FormatError that names the place in it.
namespace Json {

JsonNode ToNode(const Type& type, const void* value, const JsonOptions& options = {});
// Changes only the members present in the node; lists and maps are replaced. Null empties what can be empty and leaves
// records as they are.
void Fill(const Type& type, void* value, const JsonNode& node, const JsonOptions& options = {});

inline JsonNode ToNode(Described object, const JsonOptions& options = {}) {
    return ToNode(*object.type, object.address, options);
}
inline void Fill(Described object, const JsonNode& node, const JsonOptions& options = {}) {
    Fill(*object.type, object.address, node, options);
}

// A shared record while it is being written. Throws for one that holds itself, and for one whose class isn't described,
// since a part of it would be lost.
class OpenRecord {
public:
    explicit OpenRecord(const Described& record);
    ~OpenRecord();
};

template <class T> JsonNode ToNode(const T& value, const JsonOptions& options = {}) {
    return ToNode(StoredTypeOf<T>(), &value, options);
}
template <class T> std::string Write(const T& value, const JsonOptions& options = {}) {
    return ToNode(value, options).Write();
}
template <class T> T FromNode(const JsonNode& node, const JsonOptions& options = {}) {
    T value{};
    Fill(StoredTypeOf<T>(), &value, node, options);
    return value;
}
template <class T> T Read(std::string_view text, const JsonOptions& options = {}) {
    return FromNode<T>(JsonNode::Parse(text), options);
}
template <class T> void Fill(T& value, const JsonNode& node, const JsonOptions& options = {}) {
    Fill(StoredTypeOf<T>(), &value, node, options);
}

}

}
