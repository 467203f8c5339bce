#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/objects/SceneObject.h"

/// Questions about fingers and canvases, and the one switch for all of them.
class Pointer {
public:
    /// The topmost touchable object at a place of the screen (pixels); null when a tap there would reach the world behind.
    static SceneObject* ObjectAt(Vector2 position);
    /// All of them, the topmost first.
    static std::vector<SceneObject*> ObjectsAt(Vector2 position);

    /// False: no canvas takes touches. What is pressed is released without a click.
    static void SetEnabled(bool on);
    static bool IsEnabled();
    /// Pixels that a finger may wander before a press becomes a drag.
    static float DragThreshold();
};
