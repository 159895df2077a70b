/*
 * Wraps a game function in a Java proxy and decides by the time given where and when it runs. Each
 * call from the plug-in gets an empty answer, since a posted function has not run yet when the
 * proxy returns.
 */
#include "platform/device/ZkAndroidJavaCallback.h"

#include "engine/core/Errors.h"
#include "engine/core/MainThread.h"
#include "framework/general/scheduling/Scheduler.h"

namespace Modules::General::ZkAndroidJavaCallback {

Phone::Plugin::Callback Create(Phone::Java::Method callback, float time) {
    return std::make_shared<Phone::JavaProxy>("com.zklibset.ZkActivity.IZkLibSetCallback",
        [callback, time](const std::string&, const Phone::JavaValues& arguments) {
            // Copies the function and the arguments, because a posted call runs after the
            // plug-in's references have ended.
            auto invoke = [=] {
                if (Phone::JavaValue answer; callback && !callback(arguments, answer))
                    throw Engine::ArgumentError("The phone's values don't fit the callback.");
            };
            // Written as a negation so that a NaN time also runs at once instead of reaching the
            // scheduler.
            if (!(time >= 0))
                invoke();
            else if (time == 0)
                Engine::MainThread::Post(invoke);
            else
                Engine::MainThread::Post([=] {
                    // The scheduler is fetched inside the posted task, so it is touched on the
                    // main thread only.
                    auto scheduler = Scheduler::Instance();
                    scheduler->CallMethodWithDelay(scheduler, invoke, time, true);
                });
            return Phone::JavaValue();
        });
}

}
