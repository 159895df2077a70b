#include "legacy/CallByName.h"

#include "engine/core/Log.h"

namespace Modules::Legacy {

std::vector<Action> MethodsByName(const SceneObject& object, const std::string& name, const Component* preferred) {
    std::vector<Action> calls;
    for (const auto& component : object.Components()) {
        const Type* type = component->IsAlive() ? Type::Of(*component) : nullptr;
        if (auto method = type ? type->FindMethod(name) : nullptr)
            calls.insert(component.get() == preferred ? calls.begin() : calls.end(),
                [method, target = Ref<Component>(component.get())] {
                    if (target) method(target.Get());
                });
    }
    if (calls.empty()) Log::Error("'" + object.Name() + "' has no method '" + name + "' to call.");
    return calls;
}

}
