/*
 * Passes work between threads: Post queues actions that RunPosted takes in the frame loop, while
 * RunParked borrows the main thread's rights for its caller. For the latter, LetOthersIn parks the
 * main thread, and both sides wait on parkChanged with their state guarded by parkLock.
 */
#include "engine/core/MainThread.h"

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/core/Log.h"

namespace Engine::MainThread {

namespace {

std::atomic<std::thread::id> mainThread = std::this_thread::get_id();
thread_local bool isLetIn = false;

std::mutex postLock;
// Never destroyed: other threads may post until the very end.
auto& posted = *new std::vector<std::function<void()>>;

std::atomic<void (*)()> waker = nullptr;

std::mutex parkLock;
std::condition_variable parkChanged;
int waiting = 0;
bool isParked = false, isOccupied = false;

}

void Adopt() { mainThread = std::this_thread::get_id(); }

bool IsCurrent() { return isLetIn || std::this_thread::get_id() == mainThread.load(std::memory_order_relaxed); }

void Post(std::function<void()> action) {
    {
        std::lock_guard guard(postLock);
        posted.push_back(std::move(action));
    }
    Wake();
}

void Wake() {
    if (auto wake = waker.load()) wake();
}

void SetWaker(void (*value)()) { waker = value; }

void Run(std::function<void()> action) { IsCurrent() ? action() : Post(std::move(action)); }

void RunPosted() {
    std::vector<std::function<void()>> due;
    {
        std::lock_guard guard(postLock);
        // Swapped out so that the actions run without the lock and may post more, which lands in
        // the emptied list.
        due.swap(posted);
    }
    for (const auto& action : due) Log::Guard(action, "posted");
}

void RunParked(const std::function<void()>& action) {
    if (IsCurrent()) return action();
    std::unique_lock guard(parkLock);
    waiting++;
    parkChanged.wait(guard, [] { return isParked && !isOccupied; });
    // Under the same lock as isOccupied, so the main thread can't see nobody waiting and nobody
    // inside in between.
    waiting--;
    isOccupied = isLetIn = true;
    guard.unlock();
    // Runs also when the action throws; otherwise the main thread would stay parked.
    struct Leave {
        ~Leave() {
            std::lock_guard guard(parkLock);
            isOccupied = isLetIn = false;
            parkChanged.notify_all();
        }
    } leave;
    action();
}

void LetOthersIn() {
    std::unique_lock guard(parkLock);
    if (waiting == 0) return;
    isParked = true;
    parkChanged.notify_all();
    // Two waiting threads go in one after the other, and only then does the frame loop go on.
    parkChanged.wait(guard, [] { return waiting == 0 && !isOccupied; });
    isParked = false;
}

}
