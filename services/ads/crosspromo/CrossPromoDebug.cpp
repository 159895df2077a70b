#include "services/ads/crosspromo/CrossPromoDebug.h"

#include "engine/core/Log.h"
#include "framework/general/debug/CustomDebug.h"
#include "services/ads/crosspromo/CrossPromoSettings.h"

namespace CrossPromo {

std::string CrossPromoDebug::BuildMassage(std::string_view tag, std::string_view message) {
    return std::string(Tags::CrossPromo) + std::string(tag) + " :: " + std::string(message);
}

void CrossPromoDebug::Log(std::string_view tag, std::string_view message) {
    if (CrossPromoSettings::Instance()->IsDebug()) Modules::General::CustomDebug::Log(BuildMassage(tag, message));
}

void CrossPromoDebug::Warn(std::string_view tag, std::string_view message) {
    Engine::Log::Warning(BuildMassage(tag, message));
}

}
