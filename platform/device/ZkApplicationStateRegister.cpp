#include "platform/device/ZkApplicationStateRegister.h"

#include <mutex>

#include "platform/device/ZkActivity.h"

namespace Modules::General {

void ZkApplicationStateRegister::BackgroundEvent::operator+=(const Listener& listener) {
    static std::mutex lock;
    static bool isInitialized = false;
    std::lock_guard guard(lock);
    if (!std::exchange(isInitialized, true)) ZkActivity::OnChangeVisibleState += &ApplicationChangedState;
    Event::operator+=(listener);
}

}
