#pragma once

#include <memory>
#include <string>

#include "engine/objects/World.h"

/// Puts layouts into the world as scenes, at most one a frame.
class SceneLoader {
public:
    static bool LoadNow(const std::string& name, Scenes::Mode mode);
    static Scenes::Loading Begin(std::string name, Scenes::Mode mode);
    /// Goes on with what was begun; called at the start of each frame.
    static void Continue();
    static bool Unload(std::string_view name);
    static void Reset();
};
