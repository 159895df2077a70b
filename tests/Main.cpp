#include <SDL.h>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <iostream>
#include <link.h>
#include <map>
#include <string>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

#include "engine/core/Type.h"
#include "engine/graphics/Graphics.h"
#include "phone/Region.h"
#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/common_interface_defs.h>
#include <sanitizer/lsan_interface.h>

// What the graphics driver has lost of its own. Objects that the game forgets there are still in its tables, so this
// hides none of them.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so\n"; }
#endif

// The game lives in statics that are never torn down, so each test gets a process of its own: a copy of this one, which
// has loaded every library already.
namespace {

constexpr int Skipped = 4;
constexpr unsigned MostSeconds = 600;

struct Running {
    std::string name;
    FILE* output;
};

// Those whose names contain one of the words, or all.
std::vector<std::string> Choose(char** words) {
    std::vector<std::string> chosen;
    const auto& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); i++)
        for (int j = 0; j < all.GetTestSuite(i)->total_test_count(); j++) {
            std::string name =
                std::string(all.GetTestSuite(i)->name()) + "." + all.GetTestSuite(i)->GetTestInfo(j)->name();
            bool isChosen = !*words;
            for (char** word = words; *word; word++) isChosen |= name.find(*word) != std::string::npos;
            if (isChosen) chosen.push_back(name);
        }
    return chosen;
}

// What takes longer than most tests: loading the graphics driver, and describing the types.
void Prepare() {
    Engine::Type::All();
#ifdef __SANITIZE_ADDRESS__
    __lsan::ScopedDisabler driversOwn;
#endif
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_GL_LoadLibrary(nullptr);
    auto keep = [](dl_phdr_info* library, size_t, void*) {
        if (*library->dlpi_name) dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
        return 0;
    };
    dl_iterate_phdr(keep, nullptr);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

[[noreturn]] void Run(const std::string& name) {
    GTEST_FLAG_SET(filter, name);
    Engine::Graphics::SetDrawsFrames(false); // see Look()
    Phone::Region::isInEurope = false;       // wherever the machine stands
    int result = RUN_ALL_TESTS();
    if (!result && testing::UnitTest::GetInstance()->skipped_test_count()) result = Skipped;
#ifdef __SANITIZE_ADDRESS__
    // The search for leaks crashes now and then, having found nothing. Then the test begins once more.
    static const char* again[] = {"tests", name.c_str(), nullptr};
    __sanitizer_set_death_callback([] { execv("/proc/self/exe", const_cast<char**>(again)); });
    if (__lsan_do_recoverable_leak_check()) result = 1;
#endif
    // As the game ends: what other threads still do ends with the process.
    std::cout.flush();
    std::fflush(nullptr);
    std::_Exit(result);
}

void Show(FILE* output) {
    std::rewind(output);
    char part[4096];
    while (std::size_t size = std::fread(part, 1, sizeof part, output)) std::cout.write(part, std::streamsize(size));
    std::cout.flush(); // or each test that starts later says it again
}

int RunAll(std::vector<std::string> waiting) {
    Prepare();
    std::map<pid_t, Running> running;
    std::vector<std::string> failed;
    std::size_t count = waiting.size(), passed = 0, skipped = 0;
    unsigned most = std::thread::hardware_concurrency() + 1; // some wait for a server or a clock
    while (!waiting.empty() || !running.empty()) {
        if (!waiting.empty() && running.size() < most) {
            // From the end, where those with many cases stand, which take longest.
            Running next{waiting.back(), std::tmpfile()};
            waiting.pop_back();
            pid_t child = next.output ? fork() : -1;
            if (child == 0) {
                alarm(MostSeconds);
                dup2(fileno(next.output), STDOUT_FILENO);
                dup2(fileno(next.output), STDERR_FILENO);
                Run(next.name);
            }
            if (child < 0) {
                std::perror("A test can't be started");
                return 1;
            }
            running[child] = next;
            continue;
        }
        int status = 0;
        auto ended = running.extract(waitpid(-1, &status, 0));
        if (!ended) continue;
        if (status == 0) {
            passed++;
        } else if (WIFEXITED(status) && WEXITSTATUS(status) == Skipped) {
            skipped++;
        } else {
            failed.push_back(ended.mapped().name);
            Show(ended.mapped().output);
            if (WIFSIGNALED(status)) std::cout << failed.back() << ": " << strsignal(WTERMSIG(status)) << "\n";
        }
        std::fclose(ended.mapped().output);
        if (isatty(STDOUT_FILENO))
            std::cout << "\r" << passed + failed.size() + skipped << " of " << count << "\r" << std::flush;
    }
    for (const auto& name : failed) std::cout << "failed: " << name << "\n";
    std::cout << passed << " passed, " << failed.size() << " failed, " << skipped << " skipped" << std::endl;
    return !failed.empty() || !passed;
}

}

// tests [WORD ...] runs those whose names contain a word; one alone runs in this very process, for the debugger.
int main(int argc, char** argv) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("ALSOFT_DRIVERS", "null", 0);
    setenv("LP_NUM_THREADS", "0", 0); // tests share the processors among themselves
    testing::InitGoogleTest(&argc, argv);
    auto chosen = Choose(argv + 1);
    if (chosen.size() == 1) Run(chosen[0]);
    return RunAll(std::move(chosen));
}
