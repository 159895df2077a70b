#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Texture.h"

namespace Modules::Halvex {

enum class AndroidTarget { None, GooglePlay, Amazon, Samsung };

// The store that this build is made for.
namespace PlatformInfo {
inline constexpr AndroidTarget Target = AndroidTarget::GooglePlay;
}

// A version of any number of parts. Equality compares the parts as they are written, so 1.02 isn't 1.2; order looks at
// their values first.
class ExtendedVersion {
public:
    explicit ExtendedVersion(const std::vector<int>& versionNumbers);
    explicit ExtendedVersion(const std::string& text);
    std::string ToText() const;
    ExtendedVersion Clone() const { return ExtendedVersion(values); }
    int CompareTo(const ExtendedVersion& other) const; // -1, 0 or 1
    bool operator==(const ExtendedVersion& other) const { return texts == other.texts; }
    std::strong_ordering operator<=>(const ExtendedVersion& other) const { return CompareTo(other) <=> 0; }

private:
    std::vector<std::string> texts;
    std::vector<int> values;
};

enum class PlatformSplashOrientation { Universal, Portrait, Landscape };

// A picture that a device shows while the program starts, by the size and side it fits.
struct PlatformSplash {
    std::string serializedPropertyName, description;
    int width = 0, height = 0; // 0 for any size
    int targetDevice = 0;
    PlatformSplashOrientation orientation = PlatformSplashOrientation::Universal;
    Engine::Ref<Engine::Texture> texture;
    bool HasFixedSize() const { return width > 0 && height > 0; }
    // "Phone (640x960, Portrait)".
    std::string ToText() const;
};

}
