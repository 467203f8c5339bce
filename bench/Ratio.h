#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <vector>

/// Measures what we promise about speed: always one thing against another in the same run, so that the machine doesn't matter.
class Ratios {
public:
    /// Seconds of one call: the median over many short series.
    template <typename Work>
    double Time(Work work) const {
        using Clock = std::chrono::steady_clock;
        auto series = [&](int calls) {
            auto start = Clock::now();
            for (int i = 0; i < calls; i++) work();
            return std::chrono::duration<double>(Clock::now() - start).count();
        };
        int calls = 1;
        while (series(calls) < 0.002) calls *= 2;  // also warms up
        std::vector<double> times;
        for (int i = 0; i < 25; i++) times.push_back(series(calls) / calls);
        std::ranges::nth_element(times, times.begin() + 12);
        return times[12];
    }

    void AtMost(const char* what, double ratio, double limit) {
        std::printf("%-75s %8.2f (at most %g)%s\n", what, ratio, limit, ratio <= limit ? "" : "  <-- TOO SLOW");
        if (ratio > limit) tooSlow++;
    }

    /// For main(): 0 when every promise was kept.
    int Result() const { return tooSlow > 0; }

private:
    int tooSlow = 0;
};
