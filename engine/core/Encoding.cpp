/*
 * Turns bytes and text into Base64, web address parts, UTF-16 bytes and hexadecimal digits, and
 * computes digests with OpenSSL. The functions share no state: each builds and returns its own
 * buffer. Errors from the Base64 decoder and from the plain digests are raised as exceptions.
 */
#include "engine/core/Encoding.h"

#include <memory>
#include <openssl/evp.h>
#include <openssl/hmac.h>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

namespace Engine {

namespace Encoding {

std::string ToBase64(std::span<const std::uint8_t> bytes) {
    // Each started group of 3 bytes takes 4 letters: 4 bytes give (4 + 2) / 3 * 4 = 8. The library
    // also writes a closing zero, which falls on the string's own terminator.
    std::string text((bytes.size() + 2) / 3 * 4, 0);
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), bytes.data(), static_cast<int>(bytes.size()));
    return text;
}

std::string ToAddressPart(std::string_view text) {
    constexpr std::string_view plain = "-._~";
    std::string part;
    for (unsigned char letter : text) {
        // The limit of 128 comes first because isalnum depends on the locale and might accept
        // higher bytes. Those are escaped one by one, so a UTF-8 "é" becomes "%C3%A9".
        bool isPlain = (letter < 128 && std::isalnum(letter)) || plain.find(char(letter)) != plain.npos;
        if (isPlain) {
            part += char(letter);
        } else {
            part += '%';
            part += "0123456789ABCDEF"[letter >> 4];
            part += "0123456789ABCDEF"[letter & 15];
        }
    }
    return part;
}

Bytes FromBase64(std::string_view text) {
    // Four letters give at most three bytes; the extra 3 leave room for a last, incomplete group.
    Bytes bytes(text.size() / 4 * 3 + 3);
    std::unique_ptr<EVP_ENCODE_CTX, decltype(&EVP_ENCODE_CTX_free)> context(EVP_ENCODE_CTX_new(), &EVP_ENCODE_CTX_free);
    EVP_DecodeInit(context.get());
    int size = 0, rest = 0;
    bool isEnded = text.find('-') != text.npos; // the library stops there and takes what follows for granted
    // The order matters: EVP_DecodeUpdate sets the size at which EVP_DecodeFinal goes on, and the
    // latter reports a group that was left incomplete.
    if (isEnded ||
        EVP_DecodeUpdate(context.get(), bytes.data(), &size, reinterpret_cast<const unsigned char*>(text.data()),
            static_cast<int>(text.size())) < 0 ||
        EVP_DecodeFinal(context.get(), bytes.data() + size, &rest) < 0)
        throw FormatError("The input is not a valid Base-64 string.");
    bytes.resize(static_cast<std::size_t>(size + rest));
    return bytes;
}

Bytes ToUtf16BigEndian(std::string_view text) {
    Bytes bytes;
    for (char16_t unit : Text::ToUtf16(text)) {
        // The cast keeps the lower 8 bits, so the unit 0x20AC is stored as 20, AC.
        bytes.push_back(std::uint8_t(unit >> 8));
        bytes.push_back(std::uint8_t(unit));
    }
    return bytes;
}

}

namespace Digest {

static Bytes Compute(const EVP_MD* kind, std::span<const std::uint8_t> bytes) {
    // Room for the longest digest, cut afterwards to the length reported: 16 bytes for MD5, 20 for
    // SHA-1.
    Bytes result(EVP_MAX_MD_SIZE);
    unsigned length = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), result.data(), &length, kind, nullptr))
        throw NotSupportedError("This digest isn't available.");
    result.resize(length);
    return result;
}

Bytes Md5Bytes(std::span<const std::uint8_t> bytes) { return Compute(EVP_md5(), bytes); }
Bytes Sha1Bytes(std::span<const std::uint8_t> bytes) { return Compute(EVP_sha1(), bytes); }

Bytes HmacSha256(std::span<const std::uint8_t> key, std::span<const std::uint8_t> bytes) {
    // SHA-256 yields 32 bytes whatever the length of the key, so nothing needs cutting.
    Bytes result(32);
    unsigned length = 0;
    HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), bytes.data(), bytes.size(), result.data(), &length);
    return result;
}

std::string ToHexadecimal(std::span<const std::uint8_t> bytes) {
    std::string text;
    for (auto byte : bytes) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

}

}
