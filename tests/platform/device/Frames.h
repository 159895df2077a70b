#pragma once

#include <chrono>
#include <thread>

#include "engine/core/Workers.h"
#include "engine/device/WebRequest.h"
#include "engine/scene/Scene.h"
#include "phone/Plugin.h"

// Frames of the game, as fast as the machine can play them. Time passes only here, and what the phone, a web server of
// the test and the workers have to do is done before the next frame, however busy the machine is.
namespace Frames {

inline void Play(float seconds = 1 / 60.0f) {
    Phone::Plugin::Flush();
    while (Engine::WebRequest::Running()) std::this_thread::sleep_for(std::chrono::microseconds(100));
    Engine::Workers::PassTime(std::chrono::nanoseconds(static_cast<std::int64_t>(seconds * 1e9)));
    Engine::Scene::Step(seconds);
}

// False when the condition hasn't come true after so many seconds of the game.
template <class Condition> bool PlayUntil(Condition isTrue, float seconds = 60) {
    for (float passed = 0; passed < seconds && !isTrue(); passed += 1 / 60.0f) Play();
    return isTrue();
}

}
