#pragma once

#include "engine/data/Expect.h"
#include "engine/objects/Component.h"

namespace Corvalen::PromoSystem {

/// What a part of a layout fills. Layouts of offers are downloaded: in one without it the part does nothing, and the log says why.
template <typename T>
T& Beside(const Component& part) {
    T* found = part.Get<T>();
    Expect(found != nullptr, [&] { return part.Type().name + " of " + part.ObjectName() + " stands beside nothing that it could fill"; });
    return *found;
}

}  // namespace Corvalen::PromoSystem
