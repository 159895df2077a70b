#pragma once

#include <functional>
#include <memory>

namespace Modules::Analytics {

// The way of one receiver's events: a worker sends them, one after another, in the order in which they were posted.
// What is posted is still sent when the receiver has gone.
class SendingQueue {
public:
    SendingQueue();
    // From any thread; never waits for the sending.
    void Post(std::function<void()> send);

private:
    struct Line;
    static void SendNext(std::shared_ptr<Line> line);
    std::shared_ptr<Line> line;
};

}
