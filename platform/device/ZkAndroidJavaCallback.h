#pragma once

#include "phone/Plugin.h"

// Functions of the game that the phone's plug-in calls back from its own thread, as often as it likes.
namespace Modules::General::ZkAndroidJavaCallback {

Phone::Plugin::Callback Create(Phone::Java::Method callback, float time);

// With a time below 0 the function runs on the plug-in's thread, which waits for it. Otherwise it runs on the main
// thread, in the first frame after so many unscaled seconds, in the order of the calls. Its parameters are those of the
// plug-in's call.
template <class Function> Phone::Plugin::Callback ProxyCallback(Function callback, float time) {
    if constexpr (requires { callback == nullptr; })
        if (callback == nullptr) return Create({}, time);
    return Create(Phone::Java::Boxed(std::function(std::move(callback))), time);
}

}
