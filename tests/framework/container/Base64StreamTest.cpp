#include "framework/container/Base64Stream.h"

#include <gtest/gtest.h>
#include <sstream>

#include "engine/core/Errors.h"

using namespace Modules::Halvex;

namespace {

TEST(Base64StreamTest, APaddedEndIsOverwrittenByWhatFollows) {
    std::ostringstream text;
    Base64Encoder encoder(text);
    std::ostream stream(&encoder);
    stream << "Ma" << std::flush;
    EXPECT_EQ(text.str(), "TWE=");
    stream << "n" << '\xff' << std::flush;
    EXPECT_EQ(text.str(), "TWFu/w==");
}

TEST(Base64StreamTest, TheStreamGoesOnBehindTheText) {
    for (bool isFlushed : {false, true}) {
        std::ostringstream text;
        {
            Base64Writer writer(text);
            writer.Write('M');
            if (isFlushed) writer.Flush();
        }
        text << ".";
        EXPECT_EQ(text.str(), "TQ==.");
    }
}

TEST(Base64StreamTest, AStreamThatFailsIsSeen) {
    // As a full disk does.
    struct Full : std::streambuf {
    } full;
    std::ostream disk(&full);
    EXPECT_THROW(Base64Writer(disk).Write(std::vector<std::uint8_t>(3)), Engine::InputOutputError);
    disk.clear();
    disk.exceptions(std::ios::badbit);
    {
        Base64Encoder encoder(disk);
        std::ostream stream(&encoder);
        stream << "Ma" << std::flush;
        EXPECT_FALSE(stream);
    } // what is left can't be written either
    struct Torn : std::streambuf {
        int_type underflow() override { throw std::runtime_error("torn"); }
    } torn;
    std::istream tape(&torn), nothing(nullptr);
    EXPECT_THROW(Base64Reader(tape).ReadByte(), Engine::InputOutputError);
    EXPECT_THROW(Base64Reader(nothing).ReadByte(), Engine::InputOutputError);
}

TEST(Base64StreamTest, ReadsWholeGroupsOnly) {
    const std::pair<const char*, std::string> texts[] = {
        {"TWFu", "Man"}, {"TWE=", "Ma"}, {"TWE=TWFu", "MaMan"}, {"/w==", "\xff"}, {"", ""}};
    for (const auto& [text, bytes] : texts) {
        std::istringstream input(text);
        Base64Decoder decoder(input);
        EXPECT_EQ(std::string(std::istreambuf_iterator<char>(&decoder), {}), bytes) << text;
    }
    std::istringstream cut("TWF"), broken("TW u");
    EXPECT_THROW(Base64Reader(cut).ReadByte(), Engine::EndOfStreamError);
    EXPECT_THROW(Base64Reader(broken).ReadByte(), Engine::FormatError);
}

}
