#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/objects/Asset.h"

class GameConstantsSO;
enum class TerrainType;

/// What a kind of ground does to balls, and how that looks and sounds: a file for each in assets/data/grounds/. Its zones on a course have
/// its name as their tag; course texts write that of its file (`sand 2 20 2.5 1.8`).
class GroundKind final : public Asset {
public:
    TerrainType terrain{};  // how balls feel it, and what their powers and the reports take it for
    float drag = 1;         // times that of its terrain
    Color color;            // on courses, where their land has none of that name in assets/courses/colors/

    // Effects, by their layouts
    std::string impact;  // what flies where a ball hits it
    std::string splash;  // larger, where one falls into it; out of deep ground also with each shot
    std::string trail;   // behind a ball that rolls on it

    // Sounds
    std::string shotSound;             // otherwise by power
    std::string rollSound, fallSound;  // when a ball gets into deep ground

    /// A factor of BallBaseDrag.
    float Drag(const GameConstantsSO& constants) const;
    /// How much of a contact turns into spin; without it spin stays as it is.
    std::optional<float> Grip(const GameConstantsSO& constants) const;
    /// Holds what falls into it, and shots fly out of it in an arc.
    bool IsDeep() const;
    /// Slow balls slide on.
    bool IsSlippery() const;

    void OnLoaded() override;
    ~GroundKind() override;

    static const std::vector<GroundKind*>& All();
    /// Null for tags that no kind has.
    static GroundKind* Find(std::string_view tag);
    /// What balls roll on outside of any zone.
    static const GroundKind& Grass();
};
