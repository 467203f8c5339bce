#pragma once

#include "engine/data/Enumeration.h"

/// The ways to play.
enum class GameplayTypes { none = -1, standard, rush, practice, luckyshot };
VALUE_NAMES(GameplayTypes, none, standard, rush, practice, luckyshot)
