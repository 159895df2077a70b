#include "game/spare/EngineDispatcher.h"

#include <deque>
#include <mutex>

namespace Game {

DESCRIBED(EngineDispatcher)

static std::mutex lock;
static std::deque<std::function<void()>> queue;

void EngineDispatcher::Enqueue(std::function<void()> action) {
    std::lock_guard guard(lock);
    queue.push_back(std::move(action));
}

void EngineDispatcher::Update() {
    for (;;) {
        std::function<void()> action;
        {
            std::lock_guard guard(lock);
            if (queue.empty()) return;
            action = std::move(queue.front());
            queue.pop_front();
        }
        if (action) action();
    }
}

}
