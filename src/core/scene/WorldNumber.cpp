#include "core/scene/WorldNumber.h"

#include "engine/objects/World.h"

namespace {

struct Mark final : System {
    const int number = ++last;
    static inline int last = 0;
};

}  // namespace

int WorldNumber() {
    return World::Exists() ? World::Current().Get<Mark>().number : 0;
}
