#include "framework/container/Base64Stream.h"

#include <string_view>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"

namespace Modules::Halvex {

static constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

void Base64Writer::Write(std::uint8_t byte) {
    isFlushed = false;
    buffer |= std::uint32_t(byte) << (16 - 8 * count++);
    if (count == 3) Flush();
}

Base64Writer::~Base64Writer() {
    if (count > 0) Engine::Log::Guard([this] { PutGroup(buffer, count); }, "Base64"); // over the one that was flushed
}

void Base64Writer::Flush() {
    if (std::exchange(isFlushed, true)) return;
    if (count == 3) return PutGroup(std::exchange(buffer, 0), std::exchange(count, 0));
    auto start = stream.tellp();
    PutGroup(buffer, count);
    if (!stream.seekp(start)) throw Engine::InputOutputError("The stream can't go back over Base64 text.");
}

void Base64Writer::PutGroup(std::uint32_t group, int bytes) {
    for (int i = 0; i < 4; i++) stream.put(i <= bytes ? Letters[group >> (18 - 6 * i) & 63] : '=');
    if (!stream) throw Engine::InputOutputError("Base64 text can't be written.");
}

int Base64Reader::ReadByte() {
    if (bits < 8) {
        for (int i = 0; i < 4; i++) {
            int letter = stream.get();
            if (letter == std::istream::traits_type::eof()) {
                if (stream.bad() || !stream.eof()) throw Engine::InputOutputError("Base64 text can't be read.");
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
