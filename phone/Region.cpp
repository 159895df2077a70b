#include "phone/Region.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <filesystem>
#include <string>

namespace Phone::Region {

// "America/New_York", as the desktop's settings or the system's say; empty when they don't.
static std::string TimeZone() {
    if (const char* zone = std::getenv("TZ"); zone && *zone) return zone[0] == ':' ? zone + 1 : zone;
    std::error_code error;
    std::string file = std::filesystem::read_symlink("/etc/localtime", error);
    auto name = file.find("zoneinfo/");
    return name == std::string::npos ? "" : file.substr(name + 9);
}

bool GuessIsInEurope() {
    static constexpr std::array elsewhere{"America/", "Asia/", "Africa/", "Australia/", "Pacific/", "Antarctica/"};
    static constexpr std::array exceptions{"Asia/Nicosia", "Asia/Famagusta", "Africa/Ceuta", "America/Cayenne",
        "America/Guadeloupe", "America/Martinique", "America/Marigot"};
    std::string zone = TimeZone();
    return std::none_of(elsewhere.begin(), elsewhere.end(), [&](auto name) { return zone.starts_with(name); }) ||
        std::count(exceptions.begin(), exceptions.end(), zone);
}

}
