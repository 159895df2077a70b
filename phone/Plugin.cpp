#include "phone/Plugin.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"

namespace Phone::Plugin {

namespace {

class Thread {
public:
    Thread() : thread([this] { Work(); }) {}
    ~Thread() {
        {
            std::lock_guard guard(lock);
            isEnding = true;
        }
        changed.notify_all();
        thread.join();
    }

    void Post(std::function<void()> action) {
        {
            std::lock_guard guard(lock);
            actions.push_back(std::move(action));
            posted++;
        }
        changed.notify_all();
    }

    bool IsThis() const { return std::this_thread::get_id() == thread.get_id(); }

    void Flush() {
        std::unique_lock guard(lock);
        long wanted = posted;
        while (done < wanted) {
            guard.unlock();
            if (Engine::MainThread::IsCurrent()) Engine::MainThread::LetOthersIn();
            guard.lock();
            changed.wait_for(guard, std::chrono::milliseconds(1), [&] { return done >= wanted; });
        }
    }

private:
    void Work() {
        std::unique_lock guard(lock);
        for (;;) {
            changed.wait(guard, [this] { return isEnding || !actions.empty(); });
            if (isEnding) return;
            auto action = std::move(actions.front());
            actions.pop_front();
            guard.unlock();
            Engine::Log::Guard(action, "plug-in");
            action = nullptr;
            guard.lock();
            done++;
            changed.notify_all();
        }
    }

    std::mutex lock;
    std::condition_variable changed;
    std::deque<std::function<void()>> actions;
    long posted = 0, done = 0;
    bool isEnding = false;
    std::thread thread;
};

Thread& TheThread() {
    static Thread thread;
    return thread;
}

}

std::string ClassName(const std::string& name) { return "com.zklibset." + name + "." + name; }
void Post(std::function<void()> action) { TheThread().Post(std::move(action)); }
void Flush() {
    if (!TheThread().IsThis()) TheThread().Flush();
}

void Answer(const Callback& callback, JavaValues arguments) {
    if (callback) Post([callback, arguments = std::move(arguments)] { callback->Call("OnCallback", arguments); });
}

}
