#pragma once

#include <chrono>
#include <utility>

namespace Engine {

// Says when the next frame begins. A screen that waits for its next picture sets the pace itself: whoever sleeps beside
// that misses one now and then. The clock counts where nothing waits, and for frames that show nothing new.
class Pace {
public:
    using Clock = std::chrono::steady_clock;

    Clock::time_point NextStart(Clock::time_point start, Clock::time_point end, bool isShown, Clock::duration frame) {
        bool follows = std::exchange(wasShown, isShown) && isShown;
        if (isShown && screenWaits) {
            if (follows) Check(end - start, frame);
            return end;
        }
        return start + frame;
    }

private:
    // The first pictures may only be queued, so it takes some of them to tell.
    static constexpr int Enough = 16;
    void Check(Clock::duration time, Clock::duration frame) {
        total += time;
        if (++count < Enough) return;
        screenWaits = total > frame * Enough * 3 / 4;
        total = {};
        count = 0;
    }

    bool screenWaits = true, wasShown = false;
    int count = 0;
    Clock::duration total{};
};

}
