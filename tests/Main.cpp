#include <cstdlib>
#include <gtest/gtest.h>
#include <iostream>
#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>

// What the graphics driver has lost of its own. Objects that the game forgets there are still in its tables, so this
// hides none of them.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\n"; }
#endif

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    int result = RUN_ALL_TESTS();
#ifdef __SANITIZE_ADDRESS__
    // Here, while all threads stand still; among threads that are ending the search itself may crash.
    __lsan_do_leak_check();
#endif
    // As the game ends: what other threads still do ends with the process.
    std::cout.flush();
    std::fflush(nullptr);
    std::_Exit(result);
}
