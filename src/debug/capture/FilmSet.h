#pragma once

#include <vector>

#include "engine/math/Quaternion.h"
#include "engine/objects/Component.h"

class Camera;
class SceneObject;

/// Makes the game look as whoever films it wants: does what the switches of UIDebugUAPage say, in menus and matches, until the game ends.
class FilmSet final : public Component {
public:
    void OnWake() override;
    void OnLateFrame() override;

private:
    void ShowInterface(bool on) { isUIVisible = on; }
    void ShowInputInterface(bool on) { isInputUIVisible = on, ShowAll(), ShowPowerMeter(on); }
    void ShowNames(bool on) { isNameVisible = on, ShowAll(); }
    static void ShowPowerMeter(bool on);

    // What isn't wanted stands on a layer that the camera doesn't see: it goes on as ever.
    void TakeUnwanted();
    void Take(const SceneObject& object);
    void ShowAll();

    // Only while the camera draws is it elsewhere, and everything else finds it where it was.
    void MoveCamera();
    void MoveCameraBack();

    void ChooseCourse(int& environment, std::vector<int>& holes);

    double nextLook = 0;
    bool isUIVisible = true, isInputUIVisible = true, isNameVisible = true;
    std::vector<std::pair<Ref<SceneObject>, int>> taken;  // with the layers where they belong
    Ref<Camera> camera;
    Vector3 position;
    Quaternion rotation;
    float fieldOfView = 0;
};
