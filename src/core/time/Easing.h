#pragma once

#include "engine/math/Easing.h"

// The curves of the engine under the names that the in-house libraries use.
namespace KDT::Math {
namespace KDTEasing = ::Easing;
}
namespace Corvalen::Core {
namespace Easing = ::Easing;
}
