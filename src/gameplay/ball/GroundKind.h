#pragma once

#include <span>
#include <string_view>

#include "config/TerrainType.h"

class GameConstantsSO;

/// What a kind of ground does to balls, and how that looks and sounds: a row for each in GroundKind.cpp. Its zones on a course have its
/// terrain's name as their tag; course texts write it in small letters (`sand 2 20 2.5 1.8`), and its colour is in assets/palette.txt.
struct GroundKind {
    using Constant = float (*)(const GameConstantsSO&);

    TerrainType terrain;
    Constant drag;            // a factor of BallBaseDrag
    Constant grip = nullptr;  // how much of a contact turns into spin; without it spin stays as it is
    bool isDeep = false;      // holds what falls into it, and shots fly out of it in an arc
    bool isSlippery = false;  // slow balls slide on

    // Effects, by their layouts
    const char* impact = nullptr;  // what flies where a ball hits it
    const char* splash = nullptr;  // larger, where one falls into it; out of deep ground also with each shot
    const char* trail = nullptr;   // behind a ball that rolls on it

    // Sounds
    const char* shot = nullptr;  // otherwise by power
    const char* rollsIn = nullptr;
    const char* fallsIn = nullptr;

    static std::span<const GroundKind> All();
    /// That of grass for terrains without a row.
    static const GroundKind& Of(TerrainType terrain);
    /// Null for tags that change nothing, such as grass.
    static const GroundKind* OfZone(std::string_view tag);
};
