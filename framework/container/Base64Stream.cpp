#include "framework/container/Base64Stream.h"

#include <string_view>

#include "engine/core/Errors.h"

namespace Modules::Halvex {

static constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

void Base64Writer::Write(std::uint8_t byte) {
    isFlushed = false;
    buffer |= std::uint32_t(byte) << (16 - 8 * count++);
    if (count == 3) Flush();
}

void Base64Writer::Flush() {
    if (std::exchange(isFlushed, true)) return;
    auto start = count < 3 ? stream.tellp() : std::ostream::pos_type();
    PutGroup();
    if (count < 3) {
        stream.seekp(start);
    } else {
        buffer = 0;
        count = 0;
    }
}

void Base64Writer::PutGroup() {
    for (int i = 0; i < 4; i++) stream.put(i <= count ? Letters[buffer >> (18 - 6 * i) & 63] : '=');
}

int Base64Reader::ReadByte() {
    if (bits < 8) {
        for (int i = 0; i < 4; i++) {
            int letter = stream.get();
            if (letter == std::istream::traits_type::eof()) {
                if (i == 0) return -1;
                throw Engine::EndOfStreamError("Unexpected end of stream.");
            }
            if (letter == '=') continue;
            auto value = Letters.find(static_cast<char>(letter));
            if (value == std::string_view::npos) throw Engine::FormatError("Non-valid character in base64");
            buffer = buffer << 6 | static_cast<std::uint32_t>(value);
            bits += 6;
        }
        // The letter before the padding carries a few bits that belong to no byte.
        buffer >>= bits % 8;
        bits -= bits % 8;
        if (bits == 0) return -1;
    }
    bits -= 8;
    return buffer >> bits & 255;
}

std::size_t Base64Reader::Read(std::span<std::uint8_t> bytes) {
    for (std::size_t i = 0; i < bytes.size(); i++) {
        int byte = ReadByte();
        if (byte < 0) return i;
        bytes[i] = static_cast<std::uint8_t>(byte);
    }
    return bytes.size();
}

}
