#include "platform/device/ZkAndroidJavaCallback.h"

#include "engine/core/Errors.h"
#include "engine/core/MainThread.h"
#include "engine/scene/SceneObject.h"
#include "framework/general/scheduling/Scheduler.h"

namespace Modules::General::ZkAndroidJavaCallback {

namespace {

// Owns all calls that wait for the main thread. It outlives scene loads, so that no answer is lost.
Engine::Ref<Engine::SceneObject> dummyObject;

void MakeTarget() {
    Scheduler::Instance();
    if (dummyObject) return;
    dummyObject = Engine::SceneObject::Create("AndroidCallbacksDummy");
    dummyObject->SetSurvivesLoads(true);
}

void Invoke(const Phone::Java::Method& callback, const Phone::JavaValues& arguments) {
    if (Phone::JavaValue answer; !callback(arguments, answer))
        throw Engine::ArgumentError("The phone's values don't fit the callback.");
}

}

Phone::Plugin::Callback Create(Phone::Java::Method callback, float time) {
    Engine::MainThread::Run(&MakeTarget);
    return std::make_shared<Phone::JavaProxy>("com.zklibset.ZkActivity.IZkLibSetCallback",
        [callback, time](const std::string&, const Phone::JavaValues& arguments) {
            if (!callback) return Phone::JavaValue();
            if (!(time >= 0)) return Invoke(callback, arguments), Phone::JavaValue();
            auto schedule = [=] {
                Scheduler::Instance()->CallMethodWithDelay(
                    dummyObject, [=] { Invoke(callback, arguments); }, time, true);
            };
            // A worker's callback may be quicker than the main thread, which makes the target.
            dummyObject ? schedule() : Engine::MainThread::Run(schedule);
            return Phone::JavaValue();
        });
}

}
