#pragma once

#include "TestWorld.h"
#include "engine/canvas/CanvasAssets.h"
#include "engine/canvas/RectPlace.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/objects/Asset.h"
#include "engine/objects/Layout.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"

/// A phone's screen with a canvas on it, built from a layout text, and a finger.
class CanvasWorld : public TestWorld {
public:
    explicit CanvasWorld(int width = 720, int height = 1280) {
        Files::SetGameFolder(ASSETS);
        CanvasAssets::Load();
        Screen::SetSize(width, height);
        Picture::SetSize(width, height);
    }

    ~CanvasWorld() {
        Layout::ForgetAll();
        Assets::UnloadAll();
    }

    /// The elements stand on a canvas of the whole screen.
    SceneObject& Show(const std::string& elements) {
        Ref<SceneObject> layout = Layout::Parse("<canvas>" + elements + "</canvas>", "test");
        SceneObject& canvas = SceneObject::Clone(*layout);
        layout->DestroyNow();
        RunFrame();
        return canvas;
    }

    static Vector2 MiddleOf(const SceneObject& object) {
        const RectPlace& place = *RectPlace::Find(object);
        return place.ToScreen(place.Area().Center());
    }
    void Tap(const SceneObject& object) {
        Input::Tap(MiddleOf(object));
        RunFrame();
        RunFrame();
    }
    /// From the middle of an object, in canvas units; the finger stays on the screen until Lift().
    void Drag(const SceneObject& object, Vector2 by, int frames = 8) {
        Vector2 from = MiddleOf(object), way = by * (static_cast<float>(Screen::Width()) / 640);
        Input::FeedTouch(TouchPhase::Began, from);
        RunFrame();
        for (int i = 1; i <= frames; i++) {
            finger = from + way * (static_cast<float>(i) / static_cast<float>(frames));
            Input::FeedTouch(TouchPhase::Moved, finger);
            RunFrame();
        }
    }
    void Lift() {
        Input::FeedTouch(TouchPhase::Ended, finger);
        RunFrame();
    }

private:
    Vector2 finger;
};
