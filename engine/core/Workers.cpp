/*
 * Runs posted functions on a small pool of threads, which take them from one queue sorted by due
 * time. Post and After add to that queue, and the threads sleep until its first entry is due. Due
 * times count on the real clock until PassTime replaces it with one that it moves itself. One
 * mutex guards the queue, that clock and the count of running work, and is let go while work runs.
 */
#include "engine/core/Workers.h"

#include <algorithm>
#include <condition_variable>
#include <map>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"

namespace Engine::Workers {

namespace {

using Clock = std::chrono::steady_clock;

class Pool {
public:
    Pool() {
        unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, 4u);
        // The threads use the other members at once, so they start in the body, when all of those
        // are set up.
        for (unsigned i = 0; i < count; i++) threads.emplace_back([this] { Work(); });
    }

    ~Pool() {
        {
            // Set under the lock, or a thread that has just read false could miss the wake-up and
            // sleep on.
            std::lock_guard guard(lock);
            isEnding = true;
        }
        changed.notify_all();
        for (auto& thread : threads) thread.join();
    }

    void Add(std::function<void()> work) {
        {
            std::lock_guard guard(lock);
            // The earliest time of all keeps plain work in its order, ahead of everything that waits for a time.
            waiting.emplace(Clock::time_point(), std::move(work));
        }
        changed.notify_one();
    }
    void Add(std::chrono::milliseconds time, std::function<void()> work) {
        {
            std::lock_guard guard(lock);
            waiting.emplace(Now() + time, std::move(work));
        }
        changed.notify_one();
    }

    void PassTime(std::chrono::nanoseconds time) {
        {
            std::lock_guard guard(lock);
            // The first call starts from the real time.
            driven = Now() + time;
            if (waiting.empty() || waiting.begin()->first > *driven) return;
        }
        changed.notify_all();
    }
    bool IsIdle() {
        std::lock_guard guard(lock);
        return busy == 0 && (waiting.empty() || waiting.begin()->first > Now());
    }

private:
    Clock::time_point Now() const { return driven.value_or(Clock::now()); }

    void Work() {
        std::unique_lock guard(lock);
        while (!isEnding) {
            if (waiting.empty() || (driven && waiting.begin()->first > *driven)) {
                changed.wait(guard);
            } else if (waiting.begin()->first > Now()) {
                // The copy is needed because another thread may erase the entry while this one
                // waits without the lock.
                changed.wait_until(guard, Clock::time_point(waiting.begin()->first));
            } else {
                auto work = std::move(waiting.begin()->second);
                waiting.erase(waiting.begin());
                busy++;
                guard.unlock();
                Log::Guard(work, "worker");
                // What the work holds is destroyed without the lock and while busy still counts
                // it, so its destructors may post, and IsIdle stays false until they are done.
                work = nullptr;
                guard.lock();
                busy--;
            }
        }
    }

    std::mutex lock;
    std::condition_variable changed;
    std::multimap<Clock::time_point, std::function<void()>> waiting;
    std::optional<Clock::time_point> driven;
    std::vector<std::thread> threads;
    int busy = 0;
    bool isEnding = false;
};

Pool& ThePool() {
    static Pool pool;
    return pool;
}

}

void Post(std::function<void()> work) { ThePool().Add(std::move(work)); }
void After(std::chrono::milliseconds time, std::function<void()> work) { ThePool().Add(time, std::move(work)); }

void PassTime(std::chrono::nanoseconds time) {
    ThePool().PassTime(time);
    // Work that waits for a later frame, or for the network, can't keep the frames waiting for ever.
    auto latest = Clock::now() + std::chrono::seconds(5);
    while (!ThePool().IsIdle() && Clock::now() < latest) {
        MainThread::LetOthersIn();
        std::this_thread::sleep_for(std::chrono::microseconds(50));
    }
}

}
