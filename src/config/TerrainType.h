#pragma once

#include "engine/data/Enumeration.h"

enum class TerrainType { Grass, Sand, Ice, HighGrass, Slope, Water, Jungle, Cliffs, Sakura };
VALUE_NAMES(TerrainType, Grass, Sand, Ice, HighGrass, Slope, Water, Jungle, Cliffs, Sakura)
