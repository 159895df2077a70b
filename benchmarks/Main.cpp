// benchmarks [PART OF A NAME]: prints each comparison and fails when one is beyond its limit.
#include <algorithm>
#include <chrono>
#include <cstdio>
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

double Seconds(const std::function<void()>& work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The best of many turns, ours and the plain one taking theirs side by side.
double Ratio(const Entry& entry) {
    double ours = 1e9, plain = 1e9, spent = 0;
    for (int turn = 0; turn < 5 || (spent < 1 && turn < 2000); turn++) {
        double a = Seconds(entry.ours), b = Seconds(entry.plain);
        ours = std::min(ours, a), plain = std::min(plain, b), spent += a + b;
    }
    return ours / plain;
}

}

Comparison::Comparison(std::string name, double most, std::function<void()> prepare, std::function<void()> ours, std::function<void()> plain) {
    Entries().push_back({std::move(name), most, std::move(prepare), std::move(ours), std::move(plain)});
}

int main(int count, char** arguments) {
    std::string wanted = count > 1 ? arguments[1] : "";
    int failed = 0;
    for (const Entry& entry : Entries()) {
        if (entry.name.find(wanted) == std::string::npos) continue;
        if (entry.prepare) entry.prepare();
        double ratio = Ratio(entry);
        bool isGood = ratio <= entry.most;
        failed += !isGood;
        std::printf("%s %6.2f times, at most %.2f: %s\n", isGood ? "good    " : "TOO SLOW", ratio, entry.most, entry.name.c_str());
        std::fflush(stdout);
    }
    return failed > 0;
}
