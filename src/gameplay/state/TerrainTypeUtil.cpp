#include "gameplay/state/TerrainTypeUtil.h"

#include "config/TerrainType.h"
#include "engine/data/Utf8.h"

std::string TerrainTypeUtil::GetAnalyticsTag(TerrainType terrain) {
    return terrain == TerrainType::HighGrass ? "high_grass" : Utf8::Lower(Name(terrain));
}
