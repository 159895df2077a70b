#include "framework/general/settings/TargetSettings.h"

namespace Modules::General {

DESCRIBED(TargetSettings::PlatformSettings)
DESCRIBED(TargetSettings)

const TargetSettings::PlatformSettings& TargetSettings::For(Halvex::AndroidTarget target) const {
    switch (target) {
    case Halvex::AndroidTarget::GooglePlay: return androidSettings;
    case Halvex::AndroidTarget::Amazon: return amazonSettings;
    default: throw Engine::NotImplementedError("The method or operation is not implemented.");
    }
}

}
