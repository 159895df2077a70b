#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// A number that is unique without asking anybody.
class Guid {
public:
    static Guid New();
    bool IsEmpty() const { return *this == Guid(); }
    // "00000000-0000-0000-0000-000000000000", in small letters; also read without dashes.
    std::string ToText() const;
    std::string ToPlainText() const;
    static std::optional<Guid> FromText(std::string_view text);
    auto operator<=>(const Guid&) const = default;

private:
    std::array<std::uint8_t, 16> bytes{};
};

}
