#pragma once

#include "core/services/RoomAbove.h"

/// Stands in for a room above the tested one, for as long as it lives:
///
///     struct Gifts : Feature<IGifts> { int CountWaiting() const override { return 3; } } gifts;
template <typename T>
struct Feature : Tracked, T {
    Feature() { ServeRoomsBelow<T>(this); }
};
