#pragma once

#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/PointerEvents.h"
#include "engine/objects/World.h"

struct Touch;

/// Leads touches to the canvases, settles their layout and has them drawn. There as soon as there is a canvas.
class CanvasSystem final : public System {
public:
    static CanvasSystem& Current() { return World::Current().Get<CanvasSystem>(); }

    CanvasSystem();
    ~CanvasSystem() override;

    void Add(Canvas& canvas);
    void Remove(Canvas& canvas);

    /// The touchable objects at a place of the screen, the topmost first.
    std::vector<SceneObject*> ObjectsAt(Vector2 position, size_t most) const;

    void SetEnabled(bool on);
    bool IsEnabled() const { return enabled; }

    void OnInput() override;
    void OnAnimation() override;
    void OnLayout() override;

private:
    /// One finger from its press to its end.
    struct Finger {
        PointerEvent event;
        Ref<SceneObject> press, click, drag;
        std::vector<Ref<SceneObject>> entered;  // from the inside out
    };

    void Turn(float wheel);
    void Begin(const Touch& touch);
    void Move(Finger& finger, const Touch& touch);
    void End(Finger& finger, bool mayClick);
    void Cross(Finger& finger, SceneObject* under);
    void ReleaseAll();

    std::vector<Ref<Canvas>> canvases;  // the topmost first
    std::vector<Finger> fingers;
    bool enabled = true;
};
