#pragma once

#include <unordered_map>
#include <vector>

#include "engine/core/Type.h"
#include "framework/general/CustomDebug.h"

namespace Modules::General {

template <class Key, class Value> struct SerializablePair {
    Key pairKey{};
    Value pairValue{};

    DESCRIBE(SerializablePair, (), pairKey, pairValue)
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
                if (!dictionary.insert_or_assign(pair.pairKey, pair.pairValue).second)
                    CustomDebug::LogError("Duplicate keys in serializable dicitonary");
        }
        return dictionary;
    }

    std::vector<Pair> pairData;
    mutable std::unordered_map<Key, Value> dictionary;
    mutable bool isRead = false;

    DESCRIBE(SerializableDictionary, (), pairData)
};

}
