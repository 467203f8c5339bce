#include "gameplay/ball/GroundKind.h"

#include <algorithm>

#include "config/TerrainType.h"
#include "gameplay/state/GameConstants.h"

using Constants = const GameConstantsSO&;

static constexpr auto full = [](Constants) { return 1.0f; };

static constexpr GroundKind kinds[] = {
    {.terrain = TerrainType::Grass,
     .drag = [](Constants values) { return values.GrassDragCoeff; },
     .grip = full,
     .impact = "Fx_TurfImpact"},
    {.terrain = TerrainType::Slope,
     .drag = [](Constants values) { return values.SlopeDragCoeff; },
     .grip = full,
     .impact = "Fx_TurfImpact"},
    {.terrain = TerrainType::Ice,
     .drag = [](Constants values) { return values.IceDragCoeff; },
     .grip = [](Constants values) { return values.BallAngularDragOnIce; },
     .isSlippery = true,
     .impact = "Fx_IceImpact",
     .trail = "Fx_IceTrail"},
    {.terrain = TerrainType::Sand,
     .drag = [](Constants values) { return values.SandDragCoeff; },
     .isDeep = true,
     .splash = "Fx_SandImpactBig",
     .trail = "Fx_SandTrail",
     .shot = "sand_hit",
     .rollsIn = "sand_ball",
     .fallsIn = "sand_ball_bounce"},
    {.terrain = TerrainType::Water,
     .drag = [](Constants values) { return values.GrassDragCoeff; },
     .splash = "Fx_WaterSplash",
     .trail = "Fx_WaterTrail"},
};

std::span<const GroundKind> GroundKind::All() {
    return kinds;
}

const GroundKind& GroundKind::Of(TerrainType terrain) {
    const auto found = std::ranges::find(kinds, terrain, &GroundKind::terrain);
    return found == std::end(kinds) ? kinds[0] : *found;
}

const GroundKind* GroundKind::OfZone(std::string_view tag) {
    const auto found =
        std::ranges::find(kinds, Parse<TerrainType>(tag), [](const GroundKind& kind) { return std::optional(kind.terrain); });
    return found == std::end(kinds) || found == std::begin(kinds) ? nullptr : &*found;
}
