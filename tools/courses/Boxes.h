#pragma once

#include <vector>

#include "Things.h"

/// What rewards come in: chests with their lids, golf bags and the clubs in them, the piggy bank. All face backwards (-z), where the camera
/// stands.
void AddBoxes(std::vector<LooseThing>& things, const Palette& colors);
