#pragma once

#include <string>

enum class TerrainType;

class TerrainTypeUtil {
public:
    /// What analytics events call a terrain: "high_grass".
    static std::string GetAnalyticsTag(TerrainType terrain);
};
