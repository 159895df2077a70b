#include "framework/container/PlatformInfo.h"

#include "engine/core/Errors.h"
#include "engine/core/Text.h"

namespace Modules::Halvex {

ExtendedVersion::ExtendedVersion(const std::vector<int>& versionNumbers) : values(versionNumbers) {
    if (values.empty()) throw Engine::ArgumentError("At least one version number must be specified!");
    for (int value : values) {
        if (value < 0)
            throw Engine::ArgumentOutOfRangeError(
                "Negative version numbers like " + std::to_string(value) + " are not allowed!", "versionNumbers");
        texts.push_back(std::to_string(value));
    }
}

ExtendedVersion::ExtendedVersion(const std::string& text) {
    if (Engine::Text::Trim(text).empty()) throw Engine::ArgumentError("Empty version string is not allowed!");
    texts = Engine::Text::Split(text, '.');
    for (const std::string& part : texts) {
        auto value = Engine::Text::ToInt(part);
        if (!value) throw Engine::ArgumentError("Can't parse version " + part + "!");
        if (*value < 0)
            throw Engine::ArgumentOutOfRangeError(
                "Negative version numbers like " + part + " are not allowed!", "subversion");
        values.push_back(*value);
    }
}

std::string ExtendedVersion::ToText() const { return Engine::Text::Join(texts, "."); }

int ExtendedVersion::CompareTo(const ExtendedVersion& other) const {
    for (std::size_t i = 0; i < std::min(values.size(), other.values.size()); i++) {
        if (values[i] != other.values[i]) return values[i] < other.values[i] ? -1 : 1;
        if (int order = texts[i].compare(other.texts[i])) return order < 0 ? -1 : 1;
    }
    return values.size() == other.values.size() ? 0 : values.size() < other.values.size() ? -1 : 1;
}

std::string PlatformSplash::ToText() const {
    std::string inner = HasFixedSize() ? std::to_string(width) + "x" + std::to_string(height) : "";
    if (orientation != PlatformSplashOrientation::Universal)
        inner += (inner.empty() ? "" : ", ") +
            std::string(orientation == PlatformSplashOrientation::Portrait ? "Portrait" : "Landscape");
    std::string start = Engine::Text::Trim(description).empty() ? "" : description + " ";
    return inner.empty() ? start : start + "(" + inner + ")";
}

}
