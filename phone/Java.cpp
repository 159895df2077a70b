#include "phone/Java.h"

#include "engine/core/Log.h"
#include "phone/Calls.h"

namespace Phone {

namespace {

struct ClassTable {
    std::multimap<std::string, Java::Method> methods;
    std::map<std::string, JavaValue> fields;
};

std::map<std::string, ClassTable>& Classes() {
    static auto& classes = *new std::map<std::string, ClassTable>;
    return classes;
}

thread_local int attachments = 0;

}

JavaValue JavaClass::CallStatic(const std::string& method, const JavaValues& arguments) const {
    Calls::Note(name, method, arguments);
    auto table = Classes().find(name);
    if (table == Classes().end()) {
        Engine::Log::Warning("The phone has no class '" + name + "'.");
        return {};
    }
    auto [first, last] = table->second.methods.equal_range(method);
    for (auto candidate = first; candidate != last; ++candidate)
        if (JavaValue answer; candidate->second(arguments, answer)) return answer;
    Engine::Log::Warning("The phone's class '" + name + "' has no method '" + method + "' for these " +
        std::to_string(arguments.size()) + " arguments.");
    return {};
}

JavaValue JavaClass::StaticField(const std::string& field) const {
    auto table = Classes().find(name);
    if (table != Classes().end())
        if (auto found = table->second.fields.find(field); found != table->second.fields.end()) return found->second;
    Engine::Log::Warning("The phone has no field '" + name + "." + field + "'.");
    return {};
}

namespace Java {

void AttachThread() { attachments++; }
void DetachThread() { attachments = std::max(attachments - 1, 0); }
bool IsAttached() { return attachments > 0; }

void AddMethod(const std::string& className, const std::string& method, Method implementation) {
    auto& methods = Classes()[className].methods;
    methods.emplace_hint(methods.lower_bound(method), method, std::move(implementation));
}
void SetField(const std::string& className, const std::string& field, JavaValue value) {
    Classes()[className].fields[field] = std::move(value);
}

static const Registration fields([] { SetField("android.os.Build$VERSION", "RELEASE", std::string("13")); });

}

}
