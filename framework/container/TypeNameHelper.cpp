#include "framework/container/TypeNameHelper.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

#include "engine/core/Text.h"

namespace Modules::Halvex::TypeNameHelper {

using Engine::Type;
using Engine::TypeKind;

static std::string PlainName(const Type& type) {
    switch (type.Kind()) {
    case TypeKind::Bool: return "bool";
    case TypeKind::Text: return "string";
    case TypeKind::Float: return type.Size() == 4 ? "float" : "double";
    case TypeKind::Integer: {
        static const char* const names[] = {"byte", "ushort", "uint", "ulong", "sbyte", "short", "int", "long"};
        int width = type.Size() == 1 ? 0 : type.Size() == 2 ? 1 : type.Size() == 4 ? 2 : 3;
        return names[width + (type.IsSigned() ? 4 : 0)];
    }
    default: return {};
    }
}

std::string GetTypeDisplayName(const Type& type, bool fullName) {
    if (std::string plain = PlainName(type); !plain.empty()) return plain;
    const auto& access = type.Access();
    const std::string collections = fullName ? "System.Collections.Generic." : "";
    switch (type.Kind()) {
    case TypeKind::List: {
        std::string element = GetTypeDisplayName(access.element(), fullName);
        return type.Name().starts_with("array") ? element + "[]" : collections + "List<" + element + ">";
    }
    case TypeKind::Map:
        return collections + "Dictionary<" + GetTypeDisplayName(access.key(), fullName) + ", " +
            GetTypeDisplayName(access.element(), fullName) + ">";
    case TypeKind::Optional:
    case TypeKind::Shared:
    case TypeKind::Reference: return GetTypeDisplayName(access.element(), fullName);
    default: break;
    }
    std::string name = fullName ? type.FullName() : type.Name();
    if (type.GenericArguments().empty()) return name;
    name.resize(name.rfind('`'));
    name += '<';
    for (std::size_t i = 0; i < type.GenericArguments().size(); i++)
        name += (i ? ", " : "") + GetTypeDisplayName(*type.GenericArguments()[i], fullName);
    return name + '>';
}

std::string GetTypeDisplayName(const std::type_info& info) {
    if (const Type* type = Type::Of(info)) return GetTypeDisplayName(*type);
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(info.name(), nullptr, nullptr, nullptr), std::free);
    return Engine::Text::Replace(name ? name.get() : info.name(), "::", ".");
}

}
