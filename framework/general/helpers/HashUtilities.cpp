#include "framework/general/helpers/HashUtilities.h"

namespace Modules::General::HashUtilities {

std::string Hash(ByteData byteData, std::string_view salt, HashAlgorithm hashAlgorithm) {
    Engine::Bytes salted(byteData.begin(), byteData.end());
    salted.insert(salted.end(), salt.begin(), salt.end());
    return Engine::Digest::ToHexadecimal(hashAlgorithm(salted));
}

std::string SHA256HMAC(std::string_view textData, std::string_view key) {
    return Engine::Encoding::ToBase64(Engine::Digest::HmacSha256(Engine::AsBytes(key), Engine::AsBytes(textData)));
}

}
