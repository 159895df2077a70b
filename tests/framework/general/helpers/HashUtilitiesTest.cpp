#include "framework/general/helpers/HashUtilities.h"

#include <gtest/gtest.h>

using namespace Modules::General::HashUtilities;

namespace {

TEST(HashUtilitiesTest, SaltIsAppended) {
    const std::string text = "ab";
    EXPECT_EQ(Md5Hash(text, "c"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(Sha1Hash(Engine::AsBytes(text), "c"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(Sha1Hash("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
}

TEST(HashUtilitiesTest, SignsTexts) {
    EXPECT_EQ(SHA256HMAC("The quick brown fox jumps over the lazy dog", "key"),
        "97yD9DBThCSxMpjmqm+xQ+9NWaFJRhdZl0edvC0aPNg=");
}

}
