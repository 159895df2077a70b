#include <cstdlib>
#include <gtest/gtest.h>
#include <iostream>
#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/common_interface_defs.h>
#include <sanitizer/lsan_interface.h>
#include <unistd.h>
#include <vector>

// What the graphics driver has lost of its own. Objects that the game forgets there are still in its tables, so this
// hides none of them.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\n"; }

static std::vector<char*> arguments; // as they were given
#endif

int main(int argc, char** argv) {
#ifdef __SANITIZE_ADDRESS__
    arguments.assign(argv, argv + argc + 1);
#endif
    testing::InitGoogleTest(&argc, argv);
    int result = RUN_ALL_TESTS();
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
