#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

using Bytes = std::vector<std::uint8_t>;

inline std::span<const std::uint8_t> AsBytes(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

namespace Encoding {
std::string ToBase64(std::span<const std::uint8_t> bytes);
// Blanks are passed over; anything else that is no Base64 throws FormatError.
Bytes FromBase64(std::string_view text);
// For a part of a web address: everything but letters, digits and "-._~" becomes "%41".
std::string ToAddressPart(std::string_view text);
// Two bytes a unit, the higher first, without a mark.
Bytes ToUtf16BigEndian(std::string_view text);
}

namespace Digest {
Bytes Md5Bytes(std::span<const std::uint8_t> bytes);
Bytes Sha1Bytes(std::span<const std::uint8_t> bytes);
Bytes HmacSha256(std::span<const std::uint8_t> key, std::span<const std::uint8_t> bytes);
std::string ToHexadecimal(std::span<const std::uint8_t> bytes); // small letters
}

}
