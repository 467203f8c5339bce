#include "engine/objects/CloneScope.h"

#include <algorithm>

void CloneScope::Ended(RefBase& reference) {
    // Temporaries end soon after they were made: look from the back.
    for (size_t i = made.size(); i-- > 0;) {
        if (made[i] != &reference) continue;
        made[i] = made.back();
        made.pop_back();
        return;
    }
}

void CloneScope::TurnReferences() {
    std::vector<RefBase*> references = std::move(made);
    made.clear();
    current = outer;  // what follows makes no references of the copy
    if (references.empty()) return;

    std::ranges::sort(copies, {}, &Pair::original);
    for (RefBase* reference : references) {
        const Tracked* original = reference->mark ? reference->mark->object : nullptr;
        auto found = std::ranges::lower_bound(copies, original, {}, &Pair::original);
        if (!original || found == copies.end() || found->original != original) continue;

        // Original and copy are of one type: the part that the reference means lies at the same distance in both.
        auto distance = static_cast<const char*>(reference->target) - reinterpret_cast<const char*>(original);
        LifeMark* mark = found->copy->Mark();
        mark->users++;
        if (--reference->mark->users == 0) delete reference->mark;
        reference->mark = mark;
        reference->target = reinterpret_cast<char*>(found->copy) + distance;
    }
}
