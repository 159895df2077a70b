#pragma once

#include <algorithm>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Type.h"

namespace Modules::General {

// A key with its value, however they are stored.
template <class Key, class Value> class SerializablePairBase {
public:
    virtual ~SerializablePairBase() = default;
    virtual const Key& PairKey() const = 0;
    virtual void SetPairKey(Key value) = 0;
    virtual const Value& PairValue() const = 0;
    virtual void SetPairValue(Value value) = 0;
};

template <class Key, class Value> class SerializablePair : public SerializablePairBase<Key, Value> {
public:
    SerializablePair() = default;
    SerializablePair(Key key, Value value) : pairKey(std::move(key)), pairValue(std::move(value)) {}
    const Key& PairKey() const override { return pairKey; }
    void SetPairKey(Key value) override { pairKey = std::move(value); }
    const Value& PairValue() const override { return pairValue; }
    void SetPairValue(Value value) override { pairValue = std::move(value); }

private:
    Key pairKey{};
    Value pairValue{};
    DESCRIBE_GENERIC(SerializablePair, (), pairKey, pairValue)
};

// Pairs as a settings asset lists them, found by their key. They don't change once they have been asked for.
template <class Pair, class Key, class Value = void> class SerializableDictionary {
public:
    SerializableDictionary() = default;
    explicit SerializableDictionary(std::vector<Pair> pairs) : pairData(std::move(pairs)) {}

    int Count() const { return static_cast<int>(pairData.size()); }
    // Null when there is none.
    const Value* Find(const Key& key) const {
        auto found = Dictionary().find(key);
        return found == Dictionary().end() ? nullptr : &found->second;
    }
    void OnAfterRead() { isRead = false; }
    auto begin() const { return Dictionary().begin(); }
    auto end() const { return Dictionary().end(); }

private:
    const std::unordered_map<Key, Value>& Dictionary() const {
        if (!isRead) {
            isRead = true;
            dictionary.clear();
            for (const Pair& pair : pairData)
                if (!dictionary.insert_or_assign(pair.PairKey(), pair.PairValue()).second)
                    Engine::Log::Error("Duplicate keys in serializable dicitonary");
        }
        return dictionary;
    }

    std::vector<Pair> pairData;
    mutable std::unordered_map<Key, Value> dictionary;
    mutable bool isRead = false;

    DESCRIBE_GENERIC(SerializableDictionary, (), pairData)
};

// Keys and values as a settings asset lists them, each in a list of its own. Once read they are a dictionary that may
// change; the lists stay as they were.
template <class Key, class Value> class SerializableDictionary<Key, Value, void> {
public:
    int Count() const { return static_cast<int>(Dictionary().size()); }
    // Null when there is none.
    const Value* Find(const Key& key) const {
        auto found = Dictionary().find(key);
        return found == Dictionary().end() ? nullptr : &found->second;
    }
    Value Get(const Key& key, Value defaultValue) const {
        const Value* found = Find(key);
        return found ? *found : defaultValue;
    }
    bool ContainsKey(const Key& key) const { return Find(key); }
    bool ContainsValue(const Value& value) const {
        return std::any_of(begin(), end(), [&](const auto& pair) { return pair.second == value; });
    }
    // Made with its default value when there is none.
    Value& operator[](const Key& key) { return Dictionary()[key]; }
    // Throws DuplicateKeyError for a key that is there already.
    void Add(Key key, Value value) {
        if (!Dictionary().emplace(std::move(key), std::move(value)).second)
            throw Engine::DuplicateKeyError("An item with the same key has already been added.");
    }
    bool Remove(const Key& key) { return Dictionary().erase(key) > 0; }
    void Clear() { Dictionary().clear(); }
    void OnAfterRead() { dictionary.reset(); }
    auto begin() const { return Dictionary().begin(); }
    auto end() const { return Dictionary().end(); }

private:
    // Of a repeated key the last value counts; a key without a value isn't there.
    std::unordered_map<Key, Value>& Dictionary() const {
        if (!dictionary) {
            dictionary.emplace();
            for (std::size_t i = 0; i < std::min(keysList.size(), valuesList.size()); i++)
                (*dictionary)[keysList[i]] = valuesList[i];
        }
        return *dictionary;
    }

    std::vector<Key> keysList;
    std::vector<Value> valuesList;
    mutable std::optional<std::unordered_map<Key, Value>> dictionary;

    DESCRIBE_GENERIC(SerializableDictionary, (), keysList, valuesList)
};

}
