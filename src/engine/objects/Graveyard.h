#pragma once

#include <vector>

#include "engine/objects/Tracked.h"

/// Destroyed objects whose memory goes at the end of the frame, so that a component may destroy itself in the middle of its own function.
class Graveyard {
public:
    static void Bury(Tracked& object) { dead.push_back(&object); }
    static void Clear() {
        while (!dead.empty()) {
            std::vector<Tracked*> now;
            now.swap(dead);
            for (Tracked* object : now) delete object;
        }
    }

private:
    static inline std::vector<Tracked*> dead;
};
