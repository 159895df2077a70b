#include "platform/device/SystemPopupService.h"

namespace Modules::General {

DESCRIBED(SystemPopupService)

}
