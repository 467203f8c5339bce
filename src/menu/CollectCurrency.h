#pragma once

#include "config/player/Earning.h"
#include "engine/math/Vector.h"

/// Coins or gems fly from a place on the canvas into the header, and the balance has them. Nothing when they were credited before.
void CollectCurrency(Earning& earning, const Vector3& from);
