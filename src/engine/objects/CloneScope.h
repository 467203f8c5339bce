#pragma once

#include <vector>

#include "engine/objects/Ref.h"

/// Lives while an object tree is copied. Notes every reference that the copying makes and, at the end, turns those that point into the
/// original tree to the same place in the copy.
class CloneScope {
public:
    static inline CloneScope* current = nullptr;

    CloneScope() : outer(current) { current = this; }
    ~CloneScope() { current = outer; }
    CloneScope(const CloneScope&) = delete;

    void Copied(const Tracked& original, Tracked& copy) { copies.push_back({&original, &copy}); }
    void TurnReferences();

    void Made(RefBase& reference) { made.push_back(&reference); }
    void Ended(RefBase& reference);

private:
    struct Pair {
        const Tracked* original;
        Tracked* copy;
    };
    std::vector<Pair> copies;
    std::vector<RefBase*> made;
    CloneScope* outer;
};
