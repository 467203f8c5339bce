#pragma once

#include <string>

#include "config/Enumerations.h"

class TerrainTypeUtil {
public:
    /// What analytics events call a terrain: "high_grass".
    static std::string GetAnalyticsTag(TerrainType terrain);
};
