#include "services/analytics/SendingQueue.h"

#include <deque>
#include <mutex>

#include "engine/core/Log.h"
#include "engine/core/Workers.h"

namespace Modules::Analytics {

struct SendingQueue::Line {
    std::mutex lock;
    std::deque<std::function<void()>> waiting; // the first one is being sent
};

SendingQueue::SendingQueue() : line(std::make_shared<Line>()) {}

void SendingQueue::Post(std::function<void()> send) {
    std::lock_guard guard(line->lock);
    line->waiting.push_back(std::move(send));
    if (line->waiting.size() == 1) SendNext(line);
}

// One at a time, so that a long row of events leaves the workers free for others.
void SendingQueue::SendNext(std::shared_ptr<Line> line) {
    Engine::Workers::Post([line] {
        std::unique_lock guard(line->lock);
        auto& first = line->waiting.front();
        guard.unlock();
        Engine::Log::Guard(first, "Analytics");
        guard.lock();
        line->waiting.pop_front();
        if (!line->waiting.empty()) SendNext(line);
    });
}

}
