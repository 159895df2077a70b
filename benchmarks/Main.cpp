// benchmarks [PART OF A NAME]: prints each comparison and fails when one is beyond its limit.
#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

#include "benchmarks/Compare.h"

namespace {

struct Entry {
    std::string name;
    double most;
    std::function<void()> prepare, ours, plain;
};
std::vector<Entry>& Entries() {
    static std::vector<Entry> entries;
    return entries;
}
std::vector<Entry>& MemoryEntries() {
    static std::vector<Entry> entries;
    return entries;
}

std::vector<Entry>& ProcessorEntries() {
    static std::vector<Entry> entries;
    return entries;
}
int readiness[2]; // a pipe

double Seconds(const std::function<void()>& work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The best of many turns, ours and the plain one taking theirs side by side.
double Ratio(const Entry& entry) {
    double ours = 1e9, plain = 1e9, spent = 0;
    for (int turn = 0; turn < 5 || spent < 1; turn++) {
        double a = Seconds(entry.ours), b = Seconds(entry.plain);
        ours = std::min(ours, a);
        plain = std::min(plain, b);
        spent += a + b;
    }
    return ours / plain;
}

double Memory(const std::function<void()>& work) {
    pid_t child = fork();
    if (child == 0) {
        work();
        std::_Exit(0);
    }
    int status = 0;
    rusage usage{};
    if (wait4(child, &status, 0, &usage) != child || status != 0) std::abort();
    return double(usage.ru_maxrss);
}

// How many cores are busy, in the middle one of some seconds.
double Cores(const std::function<void()>& work) {
    if (pipe(readiness) != 0) std::abort();
    pid_t child = fork();
    if (child == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL); // else it would play on when this is stopped
        close(readiness[0]);
        work();
        std::_Exit(1);
    }
    close(readiness[1]);
    char ready = 0;
    clockid_t clock;
    if (read(readiness[0], &ready, 1) != 1 || clock_getcpuclockid(child, &clock) != 0) std::abort();
    close(readiness[0]);
    auto spent = [&] {
        timespec time{};
        clock_gettime(clock, &time);
        return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
    };
    std::vector<double> seconds;
    for (int i = 0; i < 7; i++) {
        double before = spent();
        seconds.push_back(Seconds([] { sleep(1); }));
        seconds.back() = (spent() - before) / seconds.back();
    }
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    std::sort(seconds.begin(), seconds.end());
    std::printf("         %.3f cores\n", seconds[seconds.size() / 2]);
    return seconds[seconds.size() / 2];
}

bool Tell(const Entry& entry, double ratio, const char* trouble) {
    bool isGood = ratio <= entry.most;
    std::printf(
        "%s %6.2f times, at most %.2f: %s\n", isGood ? "good    " : trouble, ratio, entry.most, entry.name.c_str());
    std::fflush(stdout);
    return isGood;
}

}

Comparison::Comparison(std::string name, double most, std::function<void()> prepare, std::function<void()> ours,
    std::function<void()> plain) {
    Entries().push_back({std::move(name), most, std::move(prepare), std::move(ours), std::move(plain)});
}

MemoryComparison::MemoryComparison(
    std::string name, double most, std::function<void()> ours, std::function<void()> plain) {
    MemoryEntries().push_back({std::move(name), most, {}, std::move(ours), std::move(plain)});
}

ProcessorComparison::ProcessorComparison(
    std::string name, double most, std::function<void()> ours, std::function<void()> plain) {
    ProcessorEntries().push_back({std::move(name), most, {}, std::move(ours), std::move(plain)});
}

void BeginMeasuring() {
    if (write(readiness[1], "", 1) != 1) std::abort();
}

int main(int count, char** arguments) {
    std::string wanted = count > 1 ? arguments[1] : "";
    auto isWanted = [&](const Entry& entry) { return entry.name.find(wanted) != std::string::npos; };
    int failed = 0;
    // These come first, while this process, which theirs start as copies of, is still small.
    for (const Entry& entry : MemoryEntries())
        if (isWanted(entry)) failed += !Tell(entry, Memory(entry.ours) / Memory(entry.plain), "TOO MUCH");
    for (const Entry& entry : ProcessorEntries())
        if (isWanted(entry)) failed += !Tell(entry, Cores(entry.ours) / Cores(entry.plain), "TOO MUCH");
    for (const Entry& entry : Entries()) {
        if (!isWanted(entry)) continue;
        if (entry.prepare) entry.prepare();
        failed += !Tell(entry, Ratio(entry), "TOO SLOW");
    }
    return failed > 0;
}
