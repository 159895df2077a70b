#pragma once

#include <unordered_map>
#include <vector>

#include "engine/core/Type.h"
#include "framework/general/debug/CustomDebug.h"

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
template <class Pair, class Key, class Value> class SerializableDictionary {
public:
    SerializableDictionary() = default;
    explicit SerializableDictionary(std::vector<Pair> pairs) : pairData(std::move(pairs)) {}

    int Count() const { return static_cast<int>(pairData.size()); }
    // Null when there is none.
    const Value* Find(const Key& key) const {
        auto found = Dictionary().find(key);
        return found == Dictionary().end() ? nullptr : &found->second;
    }

private:
    const std::unordered_map<Key, Value>& Dictionary() const {
        if (!isRead) {
            isRead = true;
            for (const Pair& pair : pairData)
                if (!dictionary.insert_or_assign(pair.PairKey(), pair.PairValue()).second)
                    CustomDebug::LogError("Duplicate keys in serializable dicitonary");
        }
        return dictionary;
    }

    std::vector<Pair> pairData;
    mutable std::unordered_map<Key, Value> dictionary;
    mutable bool isRead = false;

    DESCRIBE_GENERIC(SerializableDictionary, (), pairData)
};

}
