#include "engine/core/Encoding.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

namespace Engine {

namespace Encoding {

constexpr char Letters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string ToBase64(std::span<const std::uint8_t> bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        unsigned group =
            bytes[i] << 16 | (i + 1 < bytes.size() ? bytes[i + 1] << 8 : 0) | (i + 2 < bytes.size() ? bytes[i + 2] : 0);
        text += Letters[group >> 18];
        text += Letters[group >> 12 & 63];
        text += i + 1 < bytes.size() ? Letters[group >> 6 & 63] : '=';
        text += i + 2 < bytes.size() ? Letters[group & 63] : '=';
    }
    return text;
}

std::string ToAddressPart(std::string_view text) {
    constexpr std::string_view plain = "-._~";
    std::string part;
    for (unsigned char letter : text) {
        bool isPlain = (letter < 128 && std::isalnum(letter)) || plain.find(char(letter)) != plain.npos;
        if (isPlain)
            part += char(letter);
        else
            part += '%', part += "0123456789ABCDEF"[letter >> 4], part += "0123456789ABCDEF"[letter & 15];
    }
    return part;
}

Bytes FromBase64(std::string_view text) {
    auto fail = [] { return FormatError("The input is not a valid Base-64 string."); };
    Bytes bytes;
    unsigned group = 0;
    int count = 0, padding = 0;
    for (char c : text) {
        if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
        if (c == '=') {
            padding++;
            continue;
        }
        auto place = std::string_view(Letters).find(c);
        if (place == std::string_view::npos || padding) throw fail();
        group = group << 6 | static_cast<unsigned>(place);
        if (++count % 4 == 0) {
            bytes.insert(bytes.end(), {std::uint8_t(group >> 16), std::uint8_t(group >> 8), std::uint8_t(group)});
            group = 0;
        }
    }
    if ((count + padding) % 4 || padding > 2) throw fail();
    if (count % 4 >= 2) bytes.push_back(std::uint8_t(count % 4 == 2 ? group >> 4 : group >> 10));
    if (count % 4 == 3) bytes.push_back(std::uint8_t(group >> 2));
    return bytes;
}

Bytes ToUtf16BigEndian(std::string_view text) {
    Bytes bytes;
    for (char16_t unit : Text::ToUtf16(text))
        bytes.push_back(std::uint8_t(unit >> 8)), bytes.push_back(std::uint8_t(unit));
    return bytes;
}

}

namespace Digest {

static Bytes Compute(const EVP_MD* kind, std::span<const std::uint8_t> bytes) {
    Bytes result(EVP_MAX_MD_SIZE);
    unsigned length = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), result.data(), &length, kind, nullptr))
        throw NotSupportedError("This digest isn't available.");
    result.resize(length);
    return result;
}

Bytes Md5Bytes(std::span<const std::uint8_t> bytes) { return Compute(EVP_md5(), bytes); }
Bytes Sha1Bytes(std::span<const std::uint8_t> bytes) { return Compute(EVP_sha1(), bytes); }
std::string Md5(std::span<const std::uint8_t> bytes) { return ToHexadecimal(Md5Bytes(bytes)); }
std::string Sha1(std::span<const std::uint8_t> bytes) { return ToHexadecimal(Sha1Bytes(bytes)); }

Bytes HmacSha256(std::span<const std::uint8_t> key, std::span<const std::uint8_t> bytes) {
    Bytes result(32);
    unsigned length = 0;
    HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), bytes.data(), bytes.size(), result.data(), &length);
    return result;
}

std::string ToHexadecimal(std::span<const std::uint8_t> bytes) {
    std::string text;
    for (auto byte : bytes) text += "0123456789abcdef"[byte >> 4], text += "0123456789abcdef"[byte & 15];
    return text;
}

}

}
