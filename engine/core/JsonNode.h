#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace Engine {

// A piece of JSON: a plain value, a list, or an object whose members keep their order.
class JsonNode {
public:
    enum class Kind { Null, Bool, Integer, Number, Text, List, Object };
    using List = std::vector<JsonNode>;
    using Members = std::vector<std::pair<std::string, JsonNode>>;

    JsonNode() = default;
    JsonNode(std::nullptr_t) {}
    JsonNode(bool value) : value(value) {}
    JsonNode(int value) : value(std::int64_t(value)) {}
    JsonNode(std::int64_t value) : value(value) {}
    JsonNode(std::uint64_t value);
    JsonNode(float value) : value(Real{value, true}) {}
    JsonNode(double value) : value(Real{value}) {}
    JsonNode(const char* value) : value(std::string(value)) {}
    JsonNode(std::string value) : value(std::move(value)) {}
    JsonNode(std::string_view value) : value(std::string(value)) {}
    JsonNode(List items) : value(std::move(items)) {}
    JsonNode(Members members) : value(std::move(members)) {}

    // Strict, but for comments after "//" and for Infinity and NaN. Forgiving also takes names and texts without
    // quotes, comments between "/*" and "*/", a comma too many, a text that ends within its quotes or where a member
    // might follow, and anything after the first value; nothing is null, and a slash alone an empty text.
    enum class Reading { Strict, Forgiving };
    // Throws FormatError naming the line and column.
    static JsonNode Parse(std::string_view text, Reading reading = Reading::Strict);
    // One line, or indented for people.
    std::string Write(bool indented = false) const;

    Kind GetKind() const { return static_cast<Kind>(value.index()); }
    bool IsNull() const { return GetKind() == Kind::Null; }
    bool IsObject() const { return GetKind() == Kind::Object; }
    bool IsList() const { return GetKind() == Kind::List; }
    bool IsText() const { return GetKind() == Kind::Text; }
    bool IsNumber() const { return GetKind() == Kind::Integer || GetKind() == Kind::Number; }

    // Each also reads the other kinds where they mean something: "3" is 3, 1.5 is rounded to the whole number 2, and
    // any whole number but 0 is true. Else these throw FormatError.
    bool Bool() const;
    std::int64_t Integer() const;
    double Number() const;
    std::string Text() const;

    const List& Items() const;
    List& Items();
    const Members& GetMembers() const;
    Members& GetMembers();
    // Null when there is no such member, or this is no object.
    const JsonNode* Find(std::string_view name) const;
    // The first member of this name at any depth, in the order of the text.
    const JsonNode* FindDeep(std::string_view name) const;
    // The member of this name, made at the end when missing.
    JsonNode& operator[](std::string_view name);
    void Add(JsonNode item);

    bool operator==(const JsonNode& other) const { return value == other.value; }

private:
    struct Real {
        double number;
        bool isFloat = false;    // written with the few digits that a float needs
        std::uint64_t whole = 0; // the same number, when it has more digits than fit
        bool operator==(const Real& other) const { return number == other.number; }
    };
    void WriteTo(std::string& out, int indent) const;
    std::variant<std::nullptr_t, bool, std::int64_t, Real, std::string, List, Members> value;
};

}
