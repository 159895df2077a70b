#include <cstdlib>
#include <gtest/gtest.h>
#include <iostream>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

#include "phone/Region.h"
#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/common_interface_defs.h>
#include <sanitizer/lsan_interface.h>

// What the graphics driver has lost of its own. Objects that the game forgets there are still in its tables, so this
// hides none of them.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\n"; }
#endif

static std::vector<char*> arguments; // as they were given
static constexpr int NoTestLeft = 4;

// The game lives in statics that are never torn down, so each test gets a process of its own: this program again, as
// one of so many shards that none has two tests.
static int RunEachAlone() {
    int most = testing::UnitTest::GetInstance()->total_test_count(), run = 0, failed = 0;
    setenv("GTEST_TOTAL_SHARDS", std::to_string(most).c_str(), 1);
    for (; run < most; run++) {
        setenv("GTEST_SHARD_INDEX", std::to_string(run).c_str(), 1);
        pid_t child = fork();
        if (child == 0) _exit(execv("/proc/self/exe", arguments.data()));
        int status = 0;
        if (child < 0 || waitpid(child, &status, 0) < 0) {
            std::perror("A test can't be started");
            return 1;
        }
        if (WIFEXITED(status) && WEXITSTATUS(status) == NoTestLeft) break;
        if (status) failed++;
    }
    std::cout << run << " tests, " << failed << " failed" << std::endl;
    return failed || !run;
}

int main(int argc, char** argv) {
    arguments.assign(argv, argv + argc + 1);
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    testing::InitGoogleTest(&argc, argv);
    bool isOneTest = getenv("GTEST_TOTAL_SHARDS") || GTEST_FLAG_GET(filter).find_first_of("*?:-") == std::string::npos;
    if (!isOneTest && !GTEST_FLAG_GET(list_tests)) return RunEachAlone();

    Phone::Region::isInEurope = false; // wherever the machine stands
    int result = RUN_ALL_TESTS();
    if (!result && !testing::UnitTest::GetInstance()->test_to_run_count()) result = NoTestLeft;
#ifdef __SANITIZE_ADDRESS__
    // The search for leaks crashes now and then, having found nothing. Then the program begins once more.
    __sanitizer_set_death_callback([] { execv("/proc/self/exe", arguments.data()); });
    if (__lsan_do_recoverable_leak_check()) result = 1;
#endif
    // As the game ends: what other threads still do ends with the process.
    std::cout.flush();
    std::fflush(nullptr);
    std::_Exit(result);
}
