/*
 * Draws random values for any type the engine can describe, and chooses which rounds a random test
 * runs. Make starts from a default value and passes its address to Fill, which switches on the
 * described kind and calls itself for fields, elements, keys and shared records. One generator,
 * seeded in the constructor, feeds all of it, so a draw depends on the seed and on everything
 * drawn before it. Set isPlain before the draws it should restrict.
 */
#pragma once

#include <bit>
#include <cstring>
#include <limits>
#include <random>
#include <ranges>

#include "engine/animation/Curve.h"
#include "engine/core/DateTime.h"
#include "engine/core/Guid.h"
#include "engine/core/Type.h"

// Values of every described type, with a liking for the edges.
class RandomValues {
public:
    explicit RandomValues(unsigned seed) : random(seed) {}
    // Only what the framework's own JSON has a form for: moments to the second by the player's clock, and curves that
    // hold their ends.
    bool isPlain = false;
    // Hands out the generator itself, not a copy: what a caller draws here shifts all later
    // values.
    std::mt19937_64& Source() { return random; }

    // The result runs from 0 to end - 1. An end of 0 would divide by zero, so callers pass at
    // least 1.
    int Below(int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); }
    bool Chance(int percent) { return Below(100) < percent; }
    template <class T> T Make() {
        T value{};
        Fill(Engine::TypeOf<T>(), &value);
        return value;
    }

    void Fill(const Engine::Type& type, void* value, int depth = 0) {
        using Engine::TypeKind;
        const Engine::TypeAccess& access = type.Access();
        // Comes before the test for fromText and the switch, so that Moment always chooses ticks
        // and kind together.
        if (type == Engine::TypeOf<Engine::DateTime>()) return void(*static_cast<Engine::DateTime*>(value) = Moment());
        // Leaves the value as it came in, which for Make means the default one.
        if (isPlain && type == Engine::TypeOf<Engine::CurveEnds>()) return;
        if (access.fromText) { // every other one takes a number's
            std::string digits;
            for (int i = 0; i < 32; i++) digits += "0123456789abcdef"[Below(16)];
            access.fromText(value, digits);
            return;
        }
        // Ends the recursion for types that can hold themselves. From depth 3 on, lists and maps
        // are left empty, and optionals and shared records unset; above that, count is 0, 1 or 2.
        int count = depth > 2 ? 0 : Below(3);
        switch (type.Kind()) {
        case TypeKind::Bool: *static_cast<bool*>(value) = Chance(50); break;
        case TypeKind::Enumeration:
            type.WriteInteger(value, type.Values()[Below(static_cast<int>(type.Values().size()))].value);
            break;
        case TypeKind::Integer: {
            // The random shift spreads the sizes: shifted by 60, only 0 to 15 can come out, while
            // unshifted draws are nearly all huge.
            std::uint64_t bits = random() >> Below(64);
            // The last two are the sign bit alone and all bits below it. For 4 bytes that is
            // 0x80000000 and 0x7FFFFFFF, the least and the greatest signed number.
            std::uint64_t edges[] = {0, 1, ~0ull, 1ull << (type.Size() * 8 - 1), (1ull << (type.Size() * 8 - 1)) - 1};
            if (Chance(50)) bits = edges[Below(5)];
            std::memcpy(value, &bits, type.Size());
            break;
        }
        case TypeKind::Float:
            if (type.Size() == 4)
                *static_cast<float*>(value) = Real<float, std::uint32_t>();
            else
                *static_cast<double*>(value) = Real<double, std::uint64_t>();
            break;
        case TypeKind::Text: *static_cast<std::string*>(value) = Text(); break;
        case TypeKind::Record:
            for (const Engine::Field& field : type.AllFields()) Fill(field.type(), field.In(value), depth + 1);
            break;
        case TypeKind::List:
            access.resize(value, static_cast<std::size_t>(count));
            // Goes by the real size after resizing, not by count, so a container that keeps a
            // length of its own is still filled to its end.
            for (std::size_t i = 0; i < access.size(value); i++) Fill(access.element(), access.at(value, i), depth + 1);
            break;
        case TypeKind::Map:
            access.clear(value);
            for (int i = 0; i < count; i++) {
                // The key has to be complete before it is inserted, since its place in the map
                // depends on it. Keys go two levels deeper and so run out of nesting sooner.
                auto key = access.key().Make();
                Fill(access.key(), key.get(), depth + 2);
                Fill(access.element(), access.insert(value, key.get()), depth + 1);
            }
            break;
        case TypeKind::Optional:
            access.clear(value);
            if (count > 0) Fill(access.element(), access.emplace(value), depth + 1);
            break;
        case TypeKind::Shared: {
            access.clear(value);
            if (count == 0) break;
            auto record = access.element().Make();
            Fill(access.element(), record.get(), depth + 1);
            access.share(value, access.element(), record);
            break;
        }
        default: break;
        }
    }

    std::string Text() {
        // What means something to one format or another.
        constexpr std::string_view pieces[] = {"", "a", "Ab c", "\"", "\\", "/", "//", "/*", "\n", "\r\t", "\x01",
            "\x7F", "ä", "€", "😀", "null", "true", "-1", "1.5", "NaN", "{", "}", "[", "]", ",", ":", "$type", "__type",
            " ", "\n// sha1 ", "0123456789abcdef0123456789abcdef01234567\n"};
        std::string text;
        for (int i = Below(4); i > 0; i--) text += pieces[Below(std::size(pieces))];
        return text;
    }

private:
    Engine::DateTime Moment() {
        using Engine::DateTimeKind;
        constexpr std::int64_t year2000 = 630822816000000000;
        std::int64_t recent = year2000 + static_cast<std::int64_t>(random() % (1ull << 53));
        // year2000 is itself a whole number of seconds and the sum is positive, so this only cuts
        // off the fraction.
        if (isPlain) recent -= recent % Engine::TimeSpan::TicksPerSecond;
        if (isPlain || Chance(30)) return Engine::DateTime(recent, DateTimeKind::Utc).ToLocal();
        std::int64_t edges[] = {0, Engine::DateTime::Maximum().Ticks(), recent};
        return Engine::DateTime(edges[Below(3)], Chance(50) ? DateTimeKind::Utc : DateTimeKind::Unspecified);
    }
    template <class Float, class Bits> Float Real() {
        using Limits = std::numeric_limits<Float>;
        Float edges[] = {0, -Float(0), 1, Float(0.1), -Limits::max(), Limits::max(), Limits::min(),
            Limits::denorm_min(), Limits::infinity(), -Limits::infinity(), Float(1e15), Float(123456789),
            Float(7.038531e-26f)}; // whose shortest text is nearer to another float once it is read as a double
        if (Chance(30)) return edges[Below(std::size(edges))];
        // Random bits reach every exponent, where a uniform range would hardly ever give tiny
        // numbers. NaN becomes 0 because it doesn't equal itself, which would spoil any comparison
        // after a round trip.
        Float value = std::bit_cast<Float>(static_cast<Bits>(random()));
        return std::isnan(value) ? 0 : value;
    }

    std::mt19937_64 random;
};

// The rounds of a random test: few in the suite, and those that ROUNDS names, such as 0-1000000, when it runs by
// itself.
inline std::ranges::iota_view<int, int> Rounds(int usual) {
    int first = 0, end = usual;
    // Without ROUNDS the range is 0 to usual. The end is excluded, so 5-8 runs 5, 6 and 7, and the
    // first number must not lie above the second.
    if (const char* wanted = std::getenv("ROUNDS")) std::sscanf(wanted, "%d-%d", &first, &end);
    return {first, end};
}
