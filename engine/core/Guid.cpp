/*
 * Makes random 128-bit ids, writes them as 32 hexadecimal digits with or without dashes, and reads
 * both forms back.
 */
#include "engine/core/Guid.h"

#include <mutex>
#include <random>

#include "engine/core/Encoding.h"

namespace Engine {

Guid Guid::New() {
    // Not from the game's chance: a seeded test must still get ids of its own, and two devices never the same.
    static std::mutex lock;
    static std::random_device device;
    std::lock_guard guard(lock);
    Guid guid;
    for (auto& byte : guid.bytes) byte = static_cast<std::uint8_t>(device());
    // By the UUID standard, a 4 in this half byte and the bits 10 on top of byte 8 mark a random
    // id.
    guid.bytes[6] = (guid.bytes[6] & 0x0F) | 0x40;
    guid.bytes[8] = (guid.bytes[8] & 0x3F) | 0x80;
    return guid;
}

std::string Guid::ToPlainText() const { return Digest::ToHexadecimal(bytes); }

std::string Guid::ToText() const {
    std::string text = ToPlainText();
    // From back to front, so that no dash shifts the places still to come.
    for (int place : {20, 16, 12, 8}) text.insert(text.begin() + place, '-');
    return text;
}

std::optional<Guid> Guid::FromText(std::string_view text) {
    Guid guid;
    int digits = 0;
    for (char c : text) {
        if (c == '-') {
            if (text.size() != 36) return {};
            continue;
        }
        int value = c >= '0' && c <= '9' ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10 : -1;
        if (value < 0 || digits == 32) return {};
        // The first digit of a pair fills the upper half: 'a' gives A0, and a following '5' makes
        // it A5.
        guid.bytes[digits / 2] |= static_cast<std::uint8_t>(digits % 2 ? value : value << 4);
        digits++;
    }
    if (digits != 32) return {};
    return guid;
}

}
