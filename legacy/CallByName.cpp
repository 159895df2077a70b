#include "legacy/CallByName.h"

#include "engine/core/Log.h"

namespace Modules::Legacy {

std::vector<Action> MethodsByName(const SceneObject& object, const std::string& name) {
    std::vector<Action> calls;
    for (const auto& component : object.Components()) {
        const Type* type = component->IsAlive() ? Type::Of(*component) : nullptr;
        if (auto method = type ? type->FindMethod(name) : nullptr)
            calls.push_back([method, target = Ref<Component>(component.get())] {
                if (target) method(target.Get());
            });
    }
    if (calls.empty()) Log::Error("'" + object.Name() + "' has no method '" + name + "' to call.");
    return calls;
}

}
