#include "framework/general/serialization/SerializeUtility.h"

#include <algorithm>
#include <span>

#include "framework/general/debug/CustomDebug.h"
#include "framework/general/serialization/JsonConvert.h"

namespace Modules::General::Serialization {

using Engine::Described;
using Engine::Field;
using Engine::Type;

DESCRIBED(SerializedField)

// References have no form in JSON: those beside the new values stay.
static void KeepReferences(const Type& type, void* value, const void* before) {
    const Engine::TypeAccess& access = type.Access();
    switch (type.Kind()) {
    case Engine::TypeKind::Reference: type.Copy(value, before); break;
    case Engine::TypeKind::Record:
        for (const Field& member : type.AllFields()) KeepReferences(member.type(), member.In(value), member.In(before));
        break;
    case Engine::TypeKind::List:
        for (std::size_t i = 0; i < std::min(access.size(value), access.size(before)); i++)
            KeepReferences(access.element(), access.at(value, i), access.at(const_cast<void*>(before), i));
        break;
    case Engine::TypeKind::Map:
        // The old map is replaced in a moment, so it may get the new keys.
        access.forEach(value, [&](const void* key, const void* element) {
            KeepReferences(access.element(), const_cast<void*>(element), access.insert(const_cast<void*>(before), key));
        });
        break;
    case Engine::TypeKind::Optional:
    case Engine::TypeKind::Shared:
        if (access.get(value) && access.get(before))
            KeepReferences(access.element(), access.get(value), access.get(before));
        break;
    default: break;
    }
}

void SerializedField::ApplyValue(Described target) const {
    const Field* member = target.type ? SerializeUtility::GetDeepField(*target.type, field) : nullptr;
    if (!member || jsonValue.empty() || member->type().IsAbstract() || !member->type().CanCopy()) return;
    // Read apart, so that the member gets neither half of it nor keeps what the new value doesn't have.
    std::shared_ptr<void> value = member->type().Make();
    if (!JsonConvert::DeserializeObject(jsonValue, member->type(), value.get())) return;
    KeepReferences(member->type(), value.get(), member->In(target.address));
    member->type().Copy(member->In(target.address), value.get());
}

namespace SerializeUtility {

namespace {

// `all` holds the members of the bases first, each already in its place inside the whole object.
void Collect(const Type& type, std::span<const Field> all, std::vector<Field>& found) {
    auto own = all.last(type.Fields().size());
    found.insert(found.end(), own.begin(), own.end());
    for (const Engine::BaseType& base : type.Bases()) {
        std::size_t count = base.type().AllFields().size();
        Collect(base.type(), all.first(count), found);
        all = all.subspan(count);
    }
}

const Field* Named(const std::vector<Field>& fields, std::string_view name) {
    auto found = std::find_if(fields.begin(), fields.end(), [&](const Field& field) { return field.name == name; });
    return found == fields.end() ? nullptr : &*found;
}

}

std::vector<Field> GetDeepFields(const Type& type) {
    std::vector<Field> fields;
    Collect(type, type.AllFields(), fields);
    std::erase_if(fields, [](const Field& field) { return field.marks & Engine::NotInJson; });
    return fields;
}

const Field* GetDeepField(const Type& type, std::string_view name) {
    // Of several members with one name the last is the class's own.
    const auto& fields = type.AllFields();
    auto found = std::find_if(fields.rbegin(), fields.rend(), [&](const Field& field) { return field.name == name; });
    return found == fields.rend() ? nullptr : &*found;
}

std::vector<Field> FindFields(Described object, unsigned mark) {
    std::vector<Field> found;
    if (!object.type) return found;
    for (Field& field : GetDeepFields(*object.type))
        if (field.marks & mark && !Named(found, field.name)) found.push_back(std::move(field));
    return found;
}

std::vector<SerializedField> DiffFields(Described prefab, Described instance, unsigned mark) {
    std::vector<SerializedField> differences;
    std::vector<Field> originals = FindFields(prefab, mark);
    for (const Field& field : FindFields(instance, mark)) {
        const Field* original = Named(originals, field.name);
        if (!original) continue;
        std::string value = JsonConvert::SerializeObject(field.type(), field.In(instance.address));
        if (value == JsonConvert::SerializeObject(original->type(), original->In(prefab.address))) continue;
        CustomDebug::Log(field.name + " : " + value);
        differences.push_back({field.name, std::move(value)});
    }
    return differences;
}

}

}
