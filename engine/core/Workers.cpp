#include "engine/core/Workers.h"

#include <algorithm>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/Log.h"

namespace Engine::Workers {

namespace {

using Clock = std::chrono::steady_clock;

class Pool {
public:
    Pool() {
        unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, 4u);
        for (unsigned i = 0; i < count; i++) threads.emplace_back([this] { Work(); });
    }

    ~Pool() {
        {
            std::lock_guard guard(lock);
            isEnding = true;
        }
        changed.notify_all();
        for (auto& thread : threads) thread.join();
    }

    void Add(Clock::time_point due, std::function<void()> work) {
        {
            std::lock_guard guard(lock);
            waiting.emplace(due, std::move(work));
        }
        changed.notify_one();
    }

private:
    void Work() {
        std::unique_lock guard(lock);
        while (!isEnding) {
            if (waiting.empty()) {
                changed.wait(guard);
            } else if (waiting.begin()->first > Clock::now()) {
                changed.wait_until(guard, Clock::time_point(waiting.begin()->first));
            } else {
                auto work = std::move(waiting.begin()->second);
                waiting.erase(waiting.begin());
                guard.unlock();
                try {
                    work();
                } catch (...) {
                    Log::Exception(std::current_exception());
                }
                work = nullptr;
                guard.lock();
            }
        }
    }

    std::mutex lock;
    std::condition_variable changed;
    std::multimap<Clock::time_point, std::function<void()>> waiting;
    std::vector<std::thread> threads;
    bool isEnding = false;
};

Pool& ThePool() {
    static Pool pool;
    return pool;
}

}

// The earliest time of all keeps plain work in its order, ahead of everything that waits for a time.
void Post(std::function<void()> work) { ThePool().Add({}, std::move(work)); }
void After(std::chrono::milliseconds time, std::function<void()> work) { ThePool().Add(Clock::now() + time, std::move(work)); }

}
