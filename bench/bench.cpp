// The timing, and the program that runs the suites.
#include "bench/bench.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstring>

namespace zb {

// Gathers the suites that other files register, runs them by name and prints one row for each
// timed pair. Static Suite objects fill a shared list before main starts; main then sets the name
// filter, sorts the list and calls each suite. The suites call back into compare, which drops
// unwanted names and times the rest. The filter must therefore be set before the first suite runs.
struct Entry {
    const char* name;
    void (*run)();
};
static std::vector<Entry>& suites()
{
    // Made on first use, so it exists whichever file's static Suite is constructed first.
    static std::vector<Entry> all;
    return all;
}
Suite::Suite(const char* name, void (*run)()) { suites().push_back({name, run}); }

static const char* wanted = "";
bool isWanted(const char* name) { return std::strstr(name, wanted); }

static double seconds(const std::function<void()>& f, int times)
{
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < times; ++i) f();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void compare(const char* name, size_t n, const std::function<void()>& ours, const std::function<void()>& plain)
{
    if (!isWanted(name)) return;
    // Doubles until plain fills a millisecond or 2^20 calls: at 300 ns a call it stops at 4096.
    // Both sides then use this count.
    int times = 1; // that take about a millisecond
    while (seconds(plain, times) < 1e-3 && times < 1 << 20) times *= 2;
    // Others on the machine only ever add time: the fastest round of each is nearest to the truth.
    double us = 1e9, them = 1e9;
    for (int round = 0; round < 25; ++round) {
        us = std::min(us, seconds(ours, times));
        them = std::min(them, seconds(plain, times));
    }
    std::printf("%-32s %9zu  %12.1f ns  %12.1f ns  %6.2f\n", name, n, us / times * 1e9, them / times * 1e9, them / us);
    std::fflush(stdout);
}

} // namespace zb

int main(int argc, char** argv)
{
    if (argc > 1) zb::wanted = argv[1];
    std::printf("%-32s %9s  %15s  %15s  %6s\n", "", "length", "zelSP", "plain", "ratio");
    std::sort(zb::suites().begin(), zb::suites().end(),
              [](const zb::Entry& a, const zb::Entry& b) { return std::strcmp(a.name, b.name) < 0; });
    for (const auto& suite : zb::suites()) {
        // The second argument must be a suite's whole name, while the first may be any part of a
        // row's name.
        if (argc > 2 && std::strcmp(argv[2], suite.name) != 0) continue;
        suite.run();
    }
}
