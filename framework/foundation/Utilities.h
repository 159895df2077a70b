#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <sstream>
#include <string>
#include <string_view>

#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/RectTransform.h"
#include "framework/foundation/JsonNode.h"

namespace Halvex {

// A component that can ask for its own rectangle.
class BehaviourWrapper : public Engine::Component {
public:
    // Turns the object's plain place into a rectangle when it is none.
    Engine::RectTransform& GetRectTransform() const { return Engine::RectOf(*this); }
    bool HasRectTransform() const { return dynamic_cast<Engine::RectTransform*>(&GetTransform()); }
    DESCRIBE(BehaviourWrapper, Engine::Component)
};

namespace CollectionsHelper {

template <class Collection> bool IsValidIndex(const Collection& collection, int index) {
    return index >= 0 && index < static_cast<int>(collection.size());
}
// The index after or before another one; behind the last comes the first. -1 for an empty collection.
template <class Collection> int GetNextIndex(const Collection& collection, int index) {
    int count = static_cast<int>(collection.size());
    return count == 0 ? -1 : index < count - 1 ? index + 1 : 0;
}
template <class Collection> int GetPreviousIndex(const Collection& collection, int index) {
    int count = static_cast<int>(collection.size());
    return count == 0 ? -1 : index <= 0 ? count - 1 : index - 1;
}
// An item as people read it; a missing text is empty.
template <class Item> std::string TextOf(const Item& item) {
    if constexpr (std::is_floating_point_v<Item>)
        return Engine::Text::From(item);
    else if constexpr (std::is_same_v<Item, const char*>)
        return item ? item : "";
    else if constexpr (std::is_same_v<Item, std::int8_t> || std::is_same_v<Item, std::uint8_t>)
        return std::to_string(item);
    else
        return (std::ostringstream() << std::boolalpha << item).str();
}
// The items' texts with a separator between them.
template <class Collection, class Formatter>
requires(!std::is_convertible_v<Formatter, std::string_view>) std::string
    ToFormatedString(const Collection& collection, Formatter formatter, std::string_view separator,
        std::string_view itemPrefix = {}, std::string_view itemPostfix = {}) {
    std::string text;
    bool isFirst = true;
    for (const auto& item : collection) {
        if (!std::exchange(isFirst, false)) text += separator;
        text.append(itemPrefix).append(TextOf(formatter(item))).append(itemPostfix);
    }
    return text;
}
template <class Collection> std::string ToFormatedString(const Collection& collection, std::string_view separator,
    std::string_view itemPrefix = {}, std::string_view itemPostfix = {}) {
    return ToFormatedString(
        collection, [](const auto& item) -> const auto& { return item; }, separator, itemPrefix, itemPostfix);
}

}

namespace NormalizeHelper {

template <class Number> Number Min(Number value, Number min) { return value < min ? min : value; }
template <class Number> Number Max(Number value, Number max) { return value > max ? max : value; }
// With limits in the wrong order a value below the first one gives the first one.
template <class Number> Number MinMax(Number value, Number min, Number max) {
    return value < min ? min : Max(value, max);
}

}

namespace ComponentHelper {

// The object itself when it is a T, else the T on it or beside it. T may be an interface.
template <class T> Engine::Ref<T> GetComponent(Engine::Ref<Engine::Object> object) {
    if (auto self = object.As<T>()) return self;
    if (auto owner = object.As<Engine::SceneObject>()) return owner->GetComponent<T>();
    if (auto component = object.As<Engine::Component>()) return component->GetComponent<T>();
    return {};
}

}

namespace PrefabHelper {

using Engine::Ref;
using Engine::SceneObject;

// Puts the object into the middle of the parent, in its own size; with `setLayer` on the parent's layer too.
void AppendTo(SceneObject& parent, SceneObject& object, bool setLayer = false);
// A copy of a template below a parent; empty for an empty template.
Ref<SceneObject> Instantiate(Ref<SceneObject> prefab, SceneObject& parent, bool setLayer = false);
template <class T> Ref<T> Instantiate(Ref<SceneObject> prefab, SceneObject& parent, bool setLayer = false) {
    auto object = Instantiate(prefab, parent, setLayer);
    return object ? object->GetComponent<T>() : Ref<T>();
}
// The same from a component of the template; answers that component of the copy.
template <class T>
requires std::is_base_of_v<Engine::Component, T> Ref<T> Instantiate(
    Ref<T> prefab, SceneObject& parent, bool setLayer = false) {
    if (!prefab) return {};
    Ref<T> component = Engine::Instantiate(*prefab);
    AppendTo(parent, component->Owner(), setLayer);
    return component;
}
// The same from the resources. Throws InvalidCastError when something else than an object lies there.
template <class T> Ref<T> LoadPrefab(std::string_view path, SceneObject& parent, bool setLayer = false) {
    auto prefab = Engine::Resources::Load<SceneObject>(path);
    if (!prefab && Engine::Resources::Has(path))
        throw Engine::InvalidCastError("The resource '" + std::string(path) + "' is no object.");
    return Instantiate<T>(prefab, parent, setLayer);
}

}

namespace SettingsAssetHelper {

// Throws FileNotFoundError when there is no such asset of this type.
template <class T> Engine::Ref<T> LoadOrCreate(const std::string& folder, const std::string& fileName) {
    std::string path = folder + "/" + fileName, name = Engine::TypeOf<T>().FullName();
    auto asset = Engine::Resources::Has(path) ? Engine::Resources::Load<T>(path) : Engine::Ref<T>();
    if (!asset) throw Engine::FileNotFoundError(name + " not found at " + path);
    Engine::Log::Information("An instance of " + name + " was loaded.");
    return asset;
}

}

// This phone tells nobody who it is; Modules::General::DeviceInfo has a name of this installation's own.
namespace DeviceHelper {

inline std::optional<std::string> GetDeviceID() { return {}; }

}

namespace RoutineHelper {

// Runs a whole routine inside this call, without its waits.
void ExecuteRoutineSynchronously(Engine::Routine routine);
// Runs a routine over several frames: in each as many steps as fit into so many seconds, at least one.
Engine::Routine RoutineWithTimeThreshold(Engine::Routine routine, float seconds);
inline Engine::RoutineHandle StartRoutine(Engine::Component& behaviour, Engine::Routine routine, float seconds) {
    return behaviour.StartRoutine(RoutineWithTimeThreshold(std::move(routine), seconds));
}

}

// A question to the phone whose answer comes later as a text.
class NativeRequest {
public:
    explicit NativeRequest(int requestId) : RequestId(requestId) {}
    virtual ~NativeRequest() = default;
    const int RequestId;
};

// Finds the request that an answer belongs to, by the answer's member "requestId".
template <class T> class NativeRequestsDispatcher {
public:
    using Request = std::shared_ptr<T>;

    void Add(const Request& request) {
        if (request && !requests.emplace(request->RequestId, request).second)
            throw Engine::DuplicateKeyError("An item with the same key has already been added.");
    }
    bool Remove(int requestId) { return requests.erase(requestId) > 0; }
    bool Remove(const Request& request) { return request && Remove(request->RequestId); }
    void Clear() { requests.clear(); }

    // Empty when nobody waits for this answer; else the request is no longer pending. `node` gets the message.
    Request ParseJsonResponse(const std::string& message, JsonNode& node) {
        node = JsonNode::ParseJsonString(message);
        int id = node.OptInt32("requestId", -1);
        if (id < 0) return {};
        auto request = requests.extract(id);
        return request ? request.mapped() : Request();
    }

private:
    std::map<int, Request> requests;
};

}
