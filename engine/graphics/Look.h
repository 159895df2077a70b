#pragma once

#include <cstdint>
#include <cstring>
#include <type_traits>

namespace Engine {

// Numbers what something looks like: whatever gives the same number needs no new drawing.
class LookNumber {
public:
    template <class Value> LookNumber& Add(const Value& value) {
        static_assert(std::is_trivially_copyable_v<Value> && sizeof value % 4 == 0);
        std::uint32_t words[sizeof value / 4];
        std::memcpy(words, &value, sizeof value);
        for (std::uint32_t word : words) {
            sum = (sum ^ word) * 0x9E3779B97F4A7C15;
            sum ^= sum >> 32;
        }
        return *this;
    }
    std::uint64_t Get() const { return sum; }

private:
    std::uint64_t sum = 0x243F6A8885A308D3;
};

}
