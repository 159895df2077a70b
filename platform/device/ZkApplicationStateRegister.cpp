/*
 * Translates visibility into background state by negation, on whichever thread ZkActivity raises
 * its event.
 */
#include "platform/device/ZkApplicationStateRegister.h"

#include "platform/device/ZkActivity.h"

namespace Modules::General {

void ZkApplicationStateRegister::Connect() {
    ZkActivity::OnChangeVisibleState += [](bool isVisible) { OnApplicationEnteredBackground(!isVisible); };
}

}
