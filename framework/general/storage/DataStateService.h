#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/general/start/InitializationQueue.h"
#include "framework/general/storage/CustomPreferences.h"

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

// Values under dotted paths that everybody shares. Mirrored ones are also in the preferences, under their whole path,
// and come back from there after a restart.
class IDataStateService : public Engine::Interface {
public:
    virtual DataState& State() = 0;
    virtual void Remove(const std::string& path) = 0;

    template <class T> T Get(const std::string& path, T defaultValue) {
        T value;
        if (State().TryGet(path, value)) return value;
        State().Set(path, ReadMirrored(path, std::move(defaultValue)));
        return State().Get<T>(path);
    }
    std::string Get(const std::string& path, const char* defaultValue) { return Get(path, std::string(defaultValue)); }
    // The value in memory, without a look into the preferences.
    template <class T> bool TryGet(const std::string& path, T& value) { return State().TryGet(path, value); }
    template <class T> void Set(const std::string& path, T value, bool writeToPrefs = false) {
        if (writeToPrefs) WriteMirrored(path, value);
        State().Set(path, std::move(value));
    }
    void Set(const std::string& path, const char* text, bool writeToPrefs = false) {
        Set(path, std::string(text), writeToPrefs);
    }
    void AddListener(const std::string& path, DataState::UpdateCallback callback) {
        State().AddListener(path, std::move(callback));
    }
    void RemoveListener(const std::string& path) { State().RemoveListener(path); }

private:
    template <class T> static T ReadMirrored(const std::string& key, T otherwise) {
        if constexpr (std::is_same_v<T, bool>)
            return CustomPreferences::GetBool(key, otherwise);
        else if constexpr (std::is_same_v<T, int>)
            return CustomPreferences::GetInt(key, otherwise);
        else if constexpr (std::is_same_v<T, float>)
            return CustomPreferences::GetFloat(key, otherwise);
        else if constexpr (std::is_same_v<T, std::string>)
            return CustomPreferences::GetString(key, otherwise);
        else if constexpr (std::is_same_v<T, Engine::DateTime>)
            return CustomPreferences::GetDateTime(key, otherwise);
        else
            return CustomPreferences::GetObjectValue(key, std::move(otherwise));
    }
    template <class T> static void WriteMirrored(const std::string& key, const T& value) {
        if constexpr (std::is_same_v<T, bool>)
            CustomPreferences::SetBool(key, value);
        else if constexpr (std::is_same_v<T, int>)
            CustomPreferences::SetInt(key, value);
        else if constexpr (std::is_same_v<T, float>)
            CustomPreferences::SetFloat(key, value);
        else if constexpr (std::is_same_v<T, std::string>)
            CustomPreferences::SetString(key, value);
        else if constexpr (std::is_same_v<T, Engine::DateTime>)
            CustomPreferences::SetDateTime(key, value);
        else
            CustomPreferences::SetString(key, Engine::Json::Write(value));
    }
};

class DataStateService : public IDataStateService, public IInitializableService {
public:
    // The one that the start-up queue has made, or one made now.
    static std::shared_ptr<IDataStateService> Instance();

    DataState& State() override { return state; }
    void Remove(const std::string& path) override;
    void InitializeService(
        IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;

private:
    DataState state;
    DESCRIBE(DataStateService, (IDataStateService, IInitializableService))
    static void DescribeAttributes(Engine::Type& type) { TakePlace<IDataStateService>(type, -667); }
};

}
