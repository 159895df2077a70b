#pragma once

#include <functional>

#include "engine/scene/Component.h"

namespace Game {

// Runs on the main thread what any thread hands over, in the order of handing over. All instances share one queue.
class EngineDispatcher : public Engine::Component {
public:
    static void Enqueue(std::function<void()> action);

protected:
    // What the actions enqueue in turn runs in the same frame. After an action that fails the rest waits for the next
    // one.
    void Update() override;
    DESCRIBE(EngineDispatcher, Engine::Component)
};

}
