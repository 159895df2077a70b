#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/core/Encoding.h"

// Digests as small hexadecimal letters. A salt is appended to what is digested, with nothing in between.
namespace Modules::General::HashUtilities {

using ByteData = std::span<const std::uint8_t>;
using HashAlgorithm = Engine::Bytes (*)(ByteData);

std::string Hash(ByteData byteData, std::string_view salt, HashAlgorithm hashAlgorithm);
inline std::string Hash(std::string_view textData, std::string_view salt, HashAlgorithm hashAlgorithm) {
    return Hash(Engine::AsBytes(textData), salt, hashAlgorithm);
}

template <class Data> std::string Md5Hash(const Data& data, std::string_view salt = {}) {
    return Hash(data, salt, &Engine::Digest::Md5Bytes);
}
template <class Data> std::string Sha1Hash(const Data& data, std::string_view salt = {}) {
    return Hash(data, salt, &Engine::Digest::Sha1Bytes);
}

// The digest as Base64 instead of letters.
std::string SHA256HMAC(std::string_view textData, std::string_view key);

}
