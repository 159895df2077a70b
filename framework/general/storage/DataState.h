#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Modules::General {

// A tree of values of any type under dotted paths ("app.sampling"), with listeners that hear of every set. A name may
// hold a value and a branch at once.
class DataState {
public:
    using UpdateCallback = std::function<void(const std::any& oldValue, const std::any& newValue)>;
    DataState() = default;
    DataState(const DataState&) = delete;
    DataState& operator=(const DataState&) = delete;

    template <class T> void Set(const std::string& path, T value) {
        T old = Get<T>(path);
        Node& node = Reach(path);
        node.values[LastName(path)] = value;
        Notify(path, old, value);
    }
    void Set(const std::string& path, const char* text) { Set(path, std::string(text)); }
    template <class T> bool TryGet(const std::string& path, T& value) const {
        const std::any* stored = Find(path);
        const T* typed = std::any_cast<T>(stored);
        value = typed ? *typed : T();
        return typed;
    }
    template <class T> T Get(const std::string& path) const {
        T value;
        TryGet(path, value);
        return value;
    }
    // Takes a value away with everything below it. A branch without a value stays, unless told otherwise. False when
    // nothing has changed.
    bool Remove(const std::string& path, bool alsoWithoutValue = false);

    void AddListener(const std::string& path, UpdateCallback callback) {
        listeners.push_back({std::move(callback), currentGroup, path});
    }
    void RemoveListener(const std::string& path); // the first one
    // Listeners added from now on belong to this group; Stop takes a group's away.
    void Listen(std::string groupName) { currentGroup = std::move(groupName); }
    void Stop(const std::string& groupName);

private:
    struct Node {
        std::map<std::string, std::any> values;
        std::map<std::string, std::unique_ptr<Node>> leaves;
    };
    struct StateListener {
        UpdateCallback callback;
        std::string groupName, listenValue;
    };
    static std::string LastName(const std::string& path) { return path.substr(path.rfind('.') + 1); }
    const Node* Walk(const std::string& path) const;
    Node& Reach(const std::string& path);
    const std::any* Find(const std::string& path) const;
    void Notify(const std::string& path, const std::any& oldValue, const std::any& newValue) const;

    Node root;
    std::vector<StateListener> listeners;
    std::string currentGroup = "default";
};

}
