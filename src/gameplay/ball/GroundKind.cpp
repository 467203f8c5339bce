#include "gameplay/ball/GroundKind.h"

#include <algorithm>

#include "config/TerrainType.h"
#include "engine/objects/TypeInfo.h"
#include "gameplay/state/GameConstants.h"

REGISTER(GroundKind) {
    FIELDS(terrain, drag, color, impact, splash, trail, shotSound, rollSound, fallSound);
}

namespace {

/// Asked for in every physics step: no search among all assets.
std::vector<GroundKind*>& Loaded() {
    static std::vector<GroundKind*> kinds;
    return kinds;
}

}  // namespace

void GroundKind::OnLoaded() {
    Loaded().push_back(this);
}

GroundKind::~GroundKind() {
    std::erase(Loaded(), this);
}

float GroundKind::Drag(const GameConstantsSO& constants) const {
    switch (terrain) {
        case TerrainType::Sand: return drag * constants.SandDragCoeff;
        case TerrainType::Ice: return drag * constants.IceDragCoeff;
        case TerrainType::Slope: return drag * constants.SlopeDragCoeff;
        default: return drag * constants.GrassDragCoeff;
    }
}

std::optional<float> GroundKind::Grip(const GameConstantsSO& constants) const {
    switch (terrain) {
        case TerrainType::Sand:
        case TerrainType::Water: return std::nullopt;
        case TerrainType::Ice: return constants.BallAngularDragOnIce;
        default: return 1;
    }
}

bool GroundKind::IsDeep() const {
    return terrain == TerrainType::Sand;
}

bool GroundKind::IsSlippery() const {
    return terrain == TerrainType::Ice;
}

const std::vector<GroundKind*>& GroundKind::All() {
    return Loaded();
}

GroundKind* GroundKind::Find(std::string_view tag) {
    const auto found = std::ranges::find(Loaded(), tag, &GroundKind::name);
    return found == Loaded().end() ? nullptr : *found;
}

const GroundKind& GroundKind::Grass() {
    static const GroundKind plain;  // where no assets are loaded
    const GroundKind* grass = Find("Grass");
    return grass ? *grass : plain;
}
