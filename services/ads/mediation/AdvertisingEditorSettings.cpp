#include "services/ads/mediation/AdvertisingEditorSettings.h"

namespace Modules::Advertising {

DESCRIBED(AdModuleSettings::AdCloseStatusHotKey)
DESCRIBED(AdModuleSettings)
DESCRIBED(CustomBannerSettings)
DESCRIBED(VideoSettings)
DESCRIBED(AdvertisingEditorSettings)

}
