#pragma once

#include <gtest/gtest.h>
#include <thread>

#include "engine/scene/Scene.h"
#include "phone/Activity.h"
#include "phone/Calls.h"
#include "phone/Plugin.h"
#include "tests/engine/device/TemporaryFolder.h"

// A phone with nothing on it.
class PhoneTest : public testing::Test {
protected:
    PhoneTest() { Phone::Calls::Take(); }
    ~PhoneTest() override { Engine::Scene::Clear(); }

    // Lets the plug-in call back and the game hear it.
    static void Answer() {
        Phone::Plugin::Flush();
        Engine::Scene::Step(0);
    }
    using Lines = std::vector<std::string>;

    TemporaryFolder folder;
    std::thread::id main = std::this_thread::get_id();
};
