#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/core/Object.h"

namespace Modules::Halvex {

// Texts under keys.
class IKeyValueStorage : public Engine::Interface {
public:
    virtual bool ContainsKey(const std::string& key) const = 0;
    // False when there was no such key.
    virtual bool Remove(const std::string& key) = 0;
    virtual std::optional<std::string> TryGetValue(const std::string& key) const = 0;
    virtual void SetValue(const std::string& key, const std::string& value) = 0;
    // Throws InputOutputError when the disk refuses.
    virtual void Save() {}
};

class PreferencesStorage : public IKeyValueStorage {
public:
    bool ContainsKey(const std::string& key) const override;
    bool Remove(const std::string& key) override;
    std::optional<std::string> TryGetValue(const std::string& key) const override;
    void SetValue(const std::string& key, const std::string& value) override;
    void Save() override;
};

// Keeps the texts in memory, as long as this object lives.
class InMemoryKeyValueStorage : public IKeyValueStorage {
public:
    bool ContainsKey(const std::string& key) const override { return values.contains(key); }
    bool Remove(const std::string& key) override { return values.erase(key) > 0; }
    std::optional<std::string> TryGetValue(const std::string& key) const override {
        auto found = values.find(key);
        return found == values.end() ? std::nullopt : std::optional(found->second);
    }
    void SetValue(const std::string& key, const std::string& value) override { values[key] = value; }

private:
    std::map<std::string, std::string> values;
};

}
