#pragma once

#include <string>
#include <string_view>

// Lines of the cross-promotion: failures always, all else only when its settings ask for it.
namespace CrossPromo::CrossPromoDebug {

namespace Tags {
inline constexpr std::string_view ApiClient = "[ApiClient - V2]", ContentProvider = "[ContentProvider]",
                                  CrossPromo = "[CrossPromo]", Interstitial = "[Interstitial]",
                                  VideoPlayer = "[VideoPlayer]", CrossPromoService = "[CrossPromoService]",
                                  AdSource = "[Ad Source]", WebView = "[Web View]";
}

std::string BuildMassage(std::string_view tag, std::string_view message);
void Log(std::string_view tag, std::string_view message);
inline void Log(std::string_view message) { Log({}, message); }
void Warn(std::string_view tag, std::string_view message);

}
