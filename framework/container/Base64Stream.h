#pragma once

#include <cstdint>
#include <istream>
#include <ostream>
#include <span>
#include <streambuf>

namespace Modules::Halvex {

// Writes bytes as Base64 text while they come. After a flush the text is complete; the next bytes then overwrite a
// padded end, so the stream must let its position be set. When the writer has gone, the stream goes on behind the text.
// What the stream refuses throws InputOutputError; at the writer's end, which comes after a last flush, it is logged.
class Base64Writer {
public:
    explicit Base64Writer(std::ostream& stream) : stream(stream) {}
    ~Base64Writer();
    void Write(std::uint8_t byte);
    void Write(std::span<const std::uint8_t> bytes) {
        for (std::uint8_t byte : bytes) Write(byte);
    }
    void Flush();

private:
    void PutGroup(std::uint32_t group, int bytes);
    std::ostream& stream;
    std::uint32_t buffer = 0;
    int count = 0; // bytes in the current group
    bool isFlushed = true;
};

// Reads Base64 text without line breaks. Other characters throw FormatError, a cut group EndOfStreamError, and a stream
// that can't be read InputOutputError.
class Base64Reader {
public:
    explicit Base64Reader(std::istream& stream) : stream(stream) {}
    // The next byte, or -1 at the end.
    int ReadByte();
    // Reads up to so many bytes and answers how many there were.
    std::size_t Read(std::span<std::uint8_t> bytes);

private:
    std::istream& stream;
    std::uint32_t buffer = 0;
    int bits = 0; // not yet answered
};

// The encoder and decoder behind the streams of the standard library: std::ostream(&encoder), std::istream(&decoder).
class Base64Encoder : public std::streambuf {
public:
    explicit Base64Encoder(std::ostream& stream) : writer(stream), stream(stream) {}

protected:
    int_type overflow(int_type byte) override {
        if (!traits_type::eq_int_type(byte, traits_type::eof())) writer.Write(static_cast<std::uint8_t>(byte));
        return traits_type::not_eof(byte);
    }
    int sync() override {
        writer.Flush();
        stream.flush();
        return stream ? 0 : -1;
    }

private:
    Base64Writer writer;
    std::ostream& stream;
};

class Base64Decoder : public std::streambuf {
public:
    explicit Base64Decoder(std::istream& stream) : reader(stream) {}

protected:
    int_type underflow() override {
        int byte = reader.ReadByte();
        if (byte < 0) return traits_type::eof();
        current = static_cast<char>(byte);
        setg(&current, &current, &current + 1);
        return byte;
    }

private:
    Base64Reader reader;
    char current = 0;
};

}
