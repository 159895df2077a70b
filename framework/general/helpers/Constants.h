#pragma once

namespace Modules::General::Constants {

// Places in translated texts that are filled in later.
namespace LocalizationTags {

inline constexpr const char* LINE = "%tag_line%";
inline constexpr const char* COMMA = "%tag_comma%";
inline constexpr const char* USER = "%tag_user%";
inline constexpr const char* TARGET = "%tag_target%";
inline constexpr const char* TYPE = "%tag_type%";
inline constexpr const char* KEY = "%tag_key%";
inline constexpr const char* NUMBER = "%tag_number%";
inline constexpr const char* START_COLOR = "%tag_start_color%";
inline constexpr const char* END_COLOR = "%tag_end_color%";

}

// Marks inside a text from which on its letters have this colour: red, green, blue, alpha.
namespace TextColorTags {

inline constexpr const char* GRAY = "^C666666FF";
inline constexpr const char* GREEN = "^C64B804FF";
inline constexpr const char* BLUE = "^C0EB0EAFF";
inline constexpr const char* YELLOW = "^CFFFF00FF";
inline constexpr const char* LIGHT_GRAY = "^CBBBBBBFF";
inline constexpr const char* LIGHT_GREEN = "^C439A04AA";
inline constexpr const char* LIGHT_GRAY_SECOND_VERSION = "^C666666AA";
inline constexpr const char* LIGHT_BLUE_SECOND_VERSION = "^C0EB0EAAA";
inline constexpr const char* PERKS_DESK_GRAY = "^C5778A6FF";
inline constexpr const char* WHITE = "^CFFFFFFFF";

}

}
