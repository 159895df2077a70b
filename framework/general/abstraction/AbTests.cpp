#include "framework/general/abstraction/AbTests.h"

#include "engine/core/Text.h"

namespace Modules::General::Abstraction {

DESCRIBED(IAbTestData)
DESCRIBED(RemoteAvailabilityAbTestData)
DESCRIBED(SamplingAbTestData)
DESCRIBED(AbTestPopupData)

std::vector<std::string> SamplingAbTestData::DefaultDropEvents() {
    return {"mopub_interstitial_availability_check", "level_finish", "sublevel_finish", "level_start", "sublevel_start",
        "mopub_interstitial_request", "mopub_interstitial_answer", "mopub_video_request", "mopub_video_answer",
        "mopub_interstitial_show", "mopub_video_show", "mopub_video_availability_check", "mopub_interstitial_click",
        "mopub_video_click", "mopub_banner_availability_check", "mopub_banner_show", "mopub_banner_click",
        "af_mopub_video_reward_placement_show", "af_mopub_video_reward", "matches_count_1", "matches_count_3",
        "matches_count_7", "matches_count_15", "matches_count_30", "sessions_count_3", "matches_count_60",
        "matches_count_80", "matches_count_100", "sessions_count_10", "sessions_count_15", "sessions_count_20",
        "sessions_count_30", "chests9_finish", "chest_finish", "lottery_finish", "upgrade_purchased",
        "collection_open_by_button", "collection_item_selected", "piggy_bank_finish", "mopub_interstitial_try_show",
        "mopub_interstitial_close", "mopub_video_try_show", "mopub_video_close", "mopub_interstitial_expire",
        "mopub_video_expire"};
}

std::optional<SystemVersion> SystemVersion::FromText(std::string_view text) {
    SystemVersion version;
    version.parts.clear();
    for (const std::string& part : Engine::Text::Split(text, '.')) {
        auto number = Engine::Text::ToInt(part);
        if (!number || *number < 0) return {};
        version.parts.push_back(*number);
    }
    if (version.parts.size() < 2 || version.parts.size() > 4) return {};
    return version;
}

std::string SystemVersion::ToText() const {
    std::string text;
    for (int part : parts) text += (text.empty() ? "" : ".") + std::to_string(part);
    return text;
}

}
