#include "server/Faults.h"

#include <algorithm>

std::vector<FaultyStream::Step> FaultyStream::Pass(std::string_view bytes) {
    std::vector<Step> steps(1);
    for (size_t i = 0; i < bytes.size(); i++, position++) {
        auto strikes = std::ranges::find(faults, position, &Fault::at);
        if (strikes != faults.end()) {
            Fault fault = *strikes;
            faults.erase(strikes);
            if (fault.kind == Fault::Drop) toDrop = fault.count;
            if (fault.kind == Fault::Repeat) steps.back().bytes += bytes.substr(i, fault.count);
            if (fault.kind == Fault::Delay) steps.push_back({.delay = fault.seconds});
            if (fault.kind == Fault::Cut) {
                steps.push_back({.cut = true});
                return steps;
            }
        }
        if (toDrop > 0)
            toDrop--;
        else
            steps.back().bytes += bytes[i];
    }
    return steps;
}
