#include "engine/core/Bson.h"

#include <cstring>
#include <limits>

#include "engine/core/Errors.h"

namespace Engine::Bson {

namespace {

enum Element : std::uint8_t {
    Double = 1,
    Text = 2,
    Document = 3,
    Array = 4,
    Binary = 5,
    Boolean = 8,
    Date = 9,
    Null = 10,
    Int32 = 16,
    Int64 = 18
};

template <class T> void Put(Bytes& bytes, T value) {
    auto* data = reinterpret_cast<const std::uint8_t*>(&value);
    bytes.insert(bytes.end(), data, data + sizeof value);
}

void PutName(Bytes& bytes, Element element, const std::string& name) {
    if (name.find('\0') != std::string::npos) throw FormatError("A member's name can't hold a zero byte.");
    bytes.push_back(element);
    bytes.insert(bytes.end(), name.begin(), name.end());
    bytes.push_back(0);
}

void PutDocument(Bytes& bytes, const JsonNode& node);

void PutElement(Bytes& bytes, const std::string& name, const JsonNode& node) {
    switch (node.GetKind()) {
    case JsonNode::Kind::Null: PutName(bytes, Null, name); break;
    case JsonNode::Kind::Bool:
        PutName(bytes, Boolean, name);
        bytes.push_back(node.Bool());
        break;
    case JsonNode::Kind::Integer: {
        std::int64_t value = node.Integer();
        bool isSmall =
            value >= std::numeric_limits<std::int32_t>::min() && value <= std::numeric_limits<std::int32_t>::max();
        PutName(bytes, isSmall ? Int32 : Int64, name);
        isSmall ? Put(bytes, static_cast<std::int32_t>(value)) : Put(bytes, value);
        break;
    }
    case JsonNode::Kind::Number:
        // These documents have no room for the largest whole numbers: they are kept by their digits.
        if (node.Number() >= 0x1p63 && node.Text().find_first_not_of("0123456789") == std::string::npos)
            return PutElement(bytes, name, node.Text());
        PutName(bytes, Double, name);
        Put(bytes, node.Number());
        break;
    case JsonNode::Kind::Text: {
        std::string text = node.Text();
        PutName(bytes, Text, name);
        Put(bytes, static_cast<std::int32_t>(text.size() + 1));
        bytes.insert(bytes.end(), text.begin(), text.end());
        bytes.push_back(0);
        break;
    }
    case JsonNode::Kind::List:
        PutName(bytes, Array, name);
        PutDocument(bytes, node);
        break;
    case JsonNode::Kind::Object:
        PutName(bytes, Document, name);
        PutDocument(bytes, node);
        break;
    }
}

void PutDocument(Bytes& bytes, const JsonNode& node) {
    std::size_t start = bytes.size();
    Put(bytes, std::int32_t(0));
    if (node.IsList())
        for (std::size_t i = 0; i < node.Items().size(); i++) PutElement(bytes, std::to_string(i), node.Items()[i]);
    else
        for (const auto& [name, member] : node.GetMembers()) PutElement(bytes, name, member);
    bytes.push_back(0);
    auto length = static_cast<std::int32_t>(bytes.size() - start);
    std::memcpy(&bytes[start], &length, sizeof length);
}

class Reader {
public:
    explicit Reader(std::span<const std::uint8_t> bytes) : bytes(bytes) {}

    JsonNode ReadDocument(bool isList, int depth = 0) {
        if (depth > 512) Fail(); // as in texts
        std::size_t start = at;
        auto length = Take<std::int32_t>();
        if (length < 5 || start + static_cast<std::size_t>(length) > bytes.size()) Fail();
        JsonNode::List items;
        JsonNode::Members members;
        while (std::uint8_t element = Take<std::uint8_t>()) {
            std::string name = TakeName();
            JsonNode value = ReadElement(element, depth);
            if (isList)
                items.push_back(std::move(value));
            else
                members.emplace_back(std::move(name), std::move(value));
        }
        if (at != start + static_cast<std::size_t>(length)) Fail();
        return isList ? JsonNode(std::move(items)) : JsonNode(std::move(members));
    }

private:
    [[noreturn]] static void Fail() { throw FormatError("These bytes are no whole BSON document."); }

    template <class T> T Take() {
        if (bytes.size() - at < sizeof(T)) Fail();
        T value;
        std::memcpy(&value, bytes.data() + at, sizeof value);
        at += sizeof value;
        return value;
    }

    std::string TakeName() {
        std::string name;
        while (char c = static_cast<char>(Take<std::uint8_t>())) name += c;
        return name;
    }

    JsonNode ReadElement(std::uint8_t element, int depth) {
        switch (element) {
        case Double: return Take<double>();
        case Text: {
            auto length = Take<std::int32_t>();
            if (length < 1 || static_cast<std::size_t>(length) > bytes.size() - at ||
                bytes[at + static_cast<std::size_t>(length) - 1] != 0)
                Fail();
            std::string text(reinterpret_cast<const char*>(bytes.data() + at), static_cast<std::size_t>(length) - 1);
            at += static_cast<std::size_t>(length);
            return text;
        }
        case Document: return ReadDocument(false, depth + 1);
        case Array: return ReadDocument(true, depth + 1);
        case Binary: {
            auto length = Take<std::int32_t>();
            Take<std::uint8_t>();
            if (length < 0 || static_cast<std::size_t>(length) > bytes.size() - at) Fail();
            auto content = bytes.subspan(at, static_cast<std::size_t>(length));
            at += static_cast<std::size_t>(length);
            return Encoding::ToBase64(content);
        }
        case Boolean: return Take<std::uint8_t>() != 0;
        case Date:
        case Int64: return Take<std::int64_t>();
        case Null: return {};
        case Int32: return std::int64_t(Take<std::int32_t>());
        default: Fail();
        }
    }

    std::span<const std::uint8_t> bytes;
    std::size_t at = 0;
};

}

Bytes Write(const JsonNode& document) {
    if (!document.IsObject()) throw FormatError("Only an object can be written as a BSON document.");
    Bytes bytes;
    PutDocument(bytes, document);
    return bytes;
}

JsonNode Read(std::span<const std::uint8_t> bytes) { return Reader(bytes).ReadDocument(false); }

}
