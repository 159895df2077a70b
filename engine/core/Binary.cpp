#include "engine/core/Binary.h"

#include <cstring>
#include <deque>
#include <unordered_map>

#include "engine/core/Errors.h"

namespace Engine::Binary {

namespace {

// Every value starts with what it is, so that a reader can pass over what it doesn't know.
enum Tag : std::uint8_t {
    Nothing,
    Fixed1,
    Fixed2,
    Fixed4,
    Fixed8,
    Text,
    List,
    PackedList,
    Map,
    Record,
    SharedNew,
    SharedAgain
};

// Writing and reading go down one call for each record inside another, so that deeper ones would exhaust the stack.
constexpr int MaximumDepth = 500;

Tag FixedTag(const Type& type) {
    switch (type.Size()) {
    case 1: return Fixed1;
    case 2: return Fixed2;
    case 4: return Fixed4;
    default: return Fixed8;
    }
}
std::size_t SizeOf(std::uint8_t tag) { return std::size_t(1) << (tag - Fixed1); }
bool IsFixed(const Type& type) {
    return !type.Access().toText && type.Kind() >= TypeKind::Bool && type.Kind() <= TypeKind::Enumeration &&
        type.Kind() != TypeKind::Text;
}

class Writer {
public:
    Bytes bytes;

    void Put(const Type& type, const void* value, int depth = 0) {
        if (depth > MaximumDepth)
            throw NotSupportedError("'" + type.FullName() + "' is nested too deeply to be stored.");
        const TypeAccess& access = type.Access();
        if (access.toText) return PutText(access.toText(value));
        switch (type.Kind()) {
        case TypeKind::Bool:
        case TypeKind::Integer:
        case TypeKind::Float:
        case TypeKind::Enumeration:
            PutTag(FixedTag(type));
            PutRaw(value, type.Size());
            break;
        case TypeKind::Text: PutText(*static_cast<const std::string*>(value)); break;
        case TypeKind::List: PutList(access, value, depth); break;
        case TypeKind::Map:
            PutTag(Map);
            PutCount(access.size(value));
            access.forEach(value, [&](const void* key, const void* element) {
                Put(access.key(), key, depth + 1);
                Put(access.element(), element, depth + 1);
            });
            break;
        case TypeKind::Optional:
            if (const void* held = access.get(value))
                Put(access.element(), held, depth + 1);
            else
                PutTag(Nothing);
            break;
        case TypeKind::Shared: PutShared(access, value, depth); break;
        case TypeKind::Record: PutRecord(type, value, depth); break;
        default: throw NotSupportedError("'" + type.FullName() + "' can't be stored.");
        }
    }

private:
    void PutTag(Tag tag) { bytes.push_back(tag); }
    void PutRaw(const void* data, std::size_t size) {
        bytes.insert(
            bytes.end(), static_cast<const std::uint8_t*>(data), static_cast<const std::uint8_t*>(data) + size);
    }
    void PutCount(std::size_t count) {
        for (; count >= 128; count >>= 7) bytes.push_back(std::uint8_t(count | 128));
        bytes.push_back(std::uint8_t(count));
    }
    void PutName(std::string_view text) {
        PutCount(text.size());
        PutRaw(text.data(), text.size());
    }
    void PutText(std::string_view text) {
        PutTag(Text);
        PutName(text);
    }

    void PutList(const TypeAccess& access, const void* value, int depth) {
        std::size_t size = access.size(value);
        const Type& element = access.element();
        bool isPacked = IsFixed(element);
        PutTag(isPacked ? PackedList : List);
        PutCount(size);
        auto at = [&](std::size_t i) { return access.at(const_cast<void*>(value), i); };
        if (isPacked) {
            PutTag(FixedTag(element));
            if (size > 0) PutRaw(at(0), size * element.Size()); // they lie side by side
        } else {
            for (std::size_t i = 0; i < size; i++) Put(element, at(i), depth + 1);
        }
    }

    void PutShared(const TypeAccess& access, const void* value, int depth) {
        Described held = access.held(value);
        if (!held.type) return PutTag(Nothing);
        auto [place, isNew] = shared.try_emplace(held.address, shared.size());
        PutTag(isNew ? SharedNew : SharedAgain);
        if (!isNew) return PutCount(place->second);
        if (!held.isWhole) throw NotSupportedError("A stored record must be of a described type.");
        Put(*held.type, held.address, depth);
    }

    // The first record of a type brings its name and members; later ones only its number.
    void PutRecord(const Type& type, const void* value, int depth) {
        PutTag(Record);
        auto [place, isNew] = types.try_emplace(&type, types.size());
        PutCount(place->second);
        const auto& fields = type.AllFields();
        if (isNew) {
            PutName(type.FullName());
            PutCount(fields.size());
            for (const Field& field : fields) PutName(field.name);
        }
        for (const Field& field : fields) Put(field.type(), field.In(value), depth + 1);
    }

    std::unordered_map<const void*, std::size_t> shared;
    std::unordered_map<const Type*, std::size_t> types;
};

class Reader {
public:
    explicit Reader(std::span<const std::uint8_t> bytes) : bytes(bytes) {}

    // Without a target the value is passed over.
    void Take(const Type* type, void* value, int depth = 0) {
        if (depth > MaximumDepth) Fail("nested too deeply");
        std::uint8_t tag = TakeByte();
        const TypeAccess* access = type ? &type->Access() : nullptr;
        if (type && type->Kind() == TypeKind::Optional) {
            if (tag == Nothing) return access->clear(value);
            at--;
            return Take(&access->element(), access->emplace(value), depth + 1);
        }
        switch (tag) {
        case Nothing:
            if (access && access->clear) access->clear(value);
            return;
        case Fixed1:
        case Fixed2:
        case Fixed4:
        case Fixed8: {
            const std::uint8_t* data = TakeRaw(SizeOf(tag));
            if (type && IsFixed(*type) && type->Size() == SizeOf(tag)) std::memcpy(value, data, type->Size());
            return;
        }
        case Text: {
            std::string text = TakeName();
            if (access && access->fromText)
                access->fromText(value, text);
            else if (type && type->Kind() == TypeKind::Text)
                *static_cast<std::string*>(value) = std::move(text);
            return;
        }
        case List:
        case PackedList:
            return TakeList(tag == PackedList, type && type->Kind() == TypeKind::List ? access : nullptr, value, depth);
        case Map: return TakeMap(type && type->Kind() == TypeKind::Map ? access : nullptr, value, depth);
        case Record: return TakeRecord(type && type->Kind() == TypeKind::Record ? type : nullptr, value, depth);
        case SharedNew:
        case SharedAgain:
            return TakeShared(
                tag == SharedNew, type && type->Kind() == TypeKind::Shared ? access : nullptr, value, depth);
        default: Fail("unknown content");
        }
    }

    const Type* TakeRecordType() { return TakeByte() == Record ? TakeType().type : nullptr; }

    void End() const {
        if (at != bytes.size()) Fail("text behind the end");
    }

private:
    struct KnownType {
        std::string name;
        std::vector<std::string> members;
        const Type* type = nullptr;
        std::vector<const Field*> fields; // null for members that are gone

        void Take(const Type* found) {
            type = found;
            fields.clear();
            for (const auto& member : members) fields.push_back(type ? type->FindField(member) : nullptr);
        }
    };

    [[noreturn]] static void Fail(const char* what) { throw FormatError(std::string("Damaged data: ") + what + "."); }

    std::uint8_t TakeByte() { return *TakeRaw(1); }
    const std::uint8_t* TakeRaw(std::size_t size) {
        if (bytes.size() - at < size) Fail("it ends too early");
        at += size;
        return bytes.data() + at - size;
    }
    // No more things can follow than there are bytes left.
    std::size_t TakeCount(bool isLength = true) {
        std::size_t count = 0;
        for (int shift = 0;; shift += 7) {
            std::uint8_t byte = TakeByte();
            if (shift > 56) Fail("a wrong length");
            count |= std::size_t(byte & 127) << shift;
            if (byte < 128) break;
        }
        if (isLength && count > bytes.size() - at) Fail("a wrong length");
        return count;
    }
    std::string TakeName() {
        std::size_t size = TakeCount();
        return {reinterpret_cast<const char*>(TakeRaw(size)), size};
    }

    void TakeList(bool isPacked, const TypeAccess* access, void* value, int depth) {
        std::size_t count = TakeCount();
        std::uint8_t packedTag = isPacked ? TakeByte() : 0;
        if (isPacked && (packedTag < Fixed1 || packedTag > Fixed8)) Fail("unknown content");
        const Type* element = access ? &access->element() : nullptr;
        if (isPacked && count * SizeOf(packedTag) > bytes.size() - at) Fail("a wrong length");
        if (access && !access->resize(value, count)) access = nullptr;
        if (isPacked) {
            const std::uint8_t* data = TakeRaw(count * SizeOf(packedTag));
            if (access && count > 0 && IsFixed(*element) && element->Size() == SizeOf(packedTag))
                std::memcpy(access->at(value, 0), data, count * element->Size());
            return;
        }
        for (std::size_t i = 0; i < count; i++)
            Take(access ? element : nullptr, access ? access->at(value, i) : nullptr, depth + 1);
    }

    void TakeMap(const TypeAccess* access, void* value, int depth) {
        std::size_t count = TakeCount();
        if (access) access->clear(value);
        for (std::size_t i = 0; i < count; i++) {
            auto key = access ? access->key().Make() : nullptr;
            Take(access ? &access->key() : nullptr, key.get(), depth + 1);
            Take(access ? &access->element() : nullptr, access ? access->insert(value, key.get()) : nullptr, depth + 1);
        }
    }

    KnownType& TakeType() {
        std::size_t number = TakeCount(false);
        if (number < types.size()) return types[number];
        if (number != types.size()) Fail("an unknown type");
        KnownType known{TakeName()};
        for (std::size_t i = 0, count = TakeCount(); i < count; i++) known.members.push_back(TakeName());
        known.Take(Type::Find(known.name));
        return types.emplace_back(std::move(known));
    }

    void TakeRecord(const Type* type, void* value, int depth) {
        KnownType& known = TakeType();
        // Class templates, such as vectors, aren't found by their names, which several of them share.
        if (type && known.type != type && known.name == type->FullName()) known.Take(type);
        TakeMembers(known, type && known.type == type ? value : nullptr, depth);
    }

    void TakeMembers(const KnownType& known, void* record, int depth) {
        for (const Field* field : known.fields)
            Take(record && field ? &field->type() : nullptr, record && field ? field->In(record) : nullptr, depth + 1);
        if (record) known.type->EndRead(record);
    }

    void TakeShared(bool isNew, const TypeAccess* access, void* value, int depth) {
        if (!isNew) {
            std::size_t number = TakeCount(false);
            if (number >= shared.size()) Fail("an unknown record");
            return Hold(shared[number], access, value);
        }
        std::size_t number = shared.size();
        shared.emplace_back();
        if (TakeByte() != Record) Fail("unknown content");
        KnownType& known = TakeType();
        // Held before its members are read, since they may refer back to it.
        if (known.type && !known.type->IsAbstract()) shared[number] = {known.type, known.type->Make()};
        Hold(shared[number], access, value);
        auto record = shared[number].second;
        TakeMembers(known, record.get(), depth);
    }

    using Held = std::pair<const Type*, std::shared_ptr<void>>;
    static void Hold(const Held& record, const TypeAccess* access, void* value) {
        if (!access) return;
        if (!record.second || !access->share(value, *record.first, record.second)) access->clear(value);
    }

    std::span<const std::uint8_t> bytes;
    std::size_t at = 0;
    std::deque<KnownType> types; // stay where they are while reading their members brings more
    std::vector<Held> shared;
};

}

Bytes Write(const Type& type, const void* value) {
    Writer writer;
    writer.Put(type, value);
    return std::move(writer.bytes);
}

void Read(const Type& type, void* value, std::span<const std::uint8_t> bytes) {
    Reader reader(bytes);
    reader.Take(&type, value);
    reader.End();
}

const Type* TypeIn(std::span<const std::uint8_t> bytes) { return Reader(bytes).TakeRecordType(); }

}
