#pragma once

#include <cstdint>
#include <memory>

/// One flight of coins or gems into the header: the flight makes it, the header counts the arrivals.
struct UICurrencyAnimationData {
    enum CurrencyTypes { Soft, Hard };

    int AnimationID = 0;
    uint64_t TotalBeforeAdding = 0;  // what the counter showed
    uint64_t AmountToAdd = 0;        // by all sprites together
    int PartialToAdd = 0;            // by each of them
    CurrencyTypes AnimCurrencyType = Soft;
    uint64_t TotalAdded = 0;         // so far
    int CurrencyObjectsNumber = 10;  // still to arrive
    bool closed = false;             // a payment has the counter: arrivals don't write to it

    uint64_t Final() const { return TotalBeforeAdding + AmountToAdd; }
    uint64_t Running() const { return TotalBeforeAdding + TotalAdded; }
};
using CurrencyAnimation = std::shared_ptr<UICurrencyAnimationData>;
