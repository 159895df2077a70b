#include "engine/scene/Pace.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace Engine;
using namespace std::chrono_literals;

namespace {

using Clock = Pace::Clock;

struct Screen {
    const char* name;
    Clock::duration period; // of the screen; 0 doesn't wait
    int queue;              // pictures that are taken without waiting
    int fewest, most;       // pictures shown in ten seconds
};

class PaceTest : public testing::TestWithParam<Screen> {};

TEST_P(PaceTest, ShowsEveryPictureInItsTime) {
    const Screen& screen = GetParam();
    Pace pace;
    Clock::time_point start, lastShown;
    int shown = 0;
    for (; start < Clock::time_point(10s); shown++) {
        auto end = start + 3ms + (shown % 7) * 500us;
        if (screen.period > 0s) {
            // The picture is taken when the queue has room, and that is at the screen's own times.
            lastShown = std::max(lastShown + screen.period, end - end.time_since_epoch() % screen.period);
            end = std::max(end, lastShown - screen.queue * screen.period);
        }
        start = std::max(end, pace.NextStart(start, end, true, 16667us));
    }
    EXPECT_GE(shown, screen.fewest);
    EXPECT_LE(shown, screen.most);
}

INSTANTIATE_TEST_SUITE_P(Screens, PaceTest,
    testing::Values(Screen{"waits", 16667us, 0, 599, 601}, Screen{"waits a little slower", 16683us, 0, 598, 601},
        Screen{"queues two", 16667us, 2, 599, 603}, Screen{"never waits", 0us, 0, 599, 616}),
    [](const auto& info) {
        std::string name = info.param.name;
        std::replace(name.begin(), name.end(), ' ', '_');
        return name;
    });

}
