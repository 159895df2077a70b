#pragma once

#include <functional>
#include <memory>
#include <string>

#include "phone/Java.h"

// The maker's native plug-in: classes named "com.zklibset.C.C" whose callbacks come from a thread of its own.
namespace Phone::Plugin {

std::string ClassName(const std::string& name); // "ZkActivity" -> "com.zklibset.ZkActivity.ZkActivity"

// Runs on the plug-in's thread, in order.
void Post(std::function<void()> action);
// Waits until everything that was posted before has run. Meanwhile the plug-in's thread may have the main one do
// something.
void Flush();

using Callback = std::shared_ptr<JavaProxy>;
// Calls the game back from the plug-in's thread. An empty callback is fine.
void Answer(const Callback& callback, JavaValues arguments);

template <class Function> void Offer(const std::string& name, const std::string& method, Function function) {
    Java::Offer(ClassName(name), method, std::move(function));
}

}
