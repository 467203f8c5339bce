#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"

/// A small hole with everything that a picture of the game needs: mown grass, a bunker, a pond, trees, a flag and six balls.
class TestCourse {
public:
    TestCourse();

    Camera* camera = nullptr;
    std::vector<SceneObject*> balls;

    static float HeightAt(float x, float z);

private:
    void AddGround();
    void AddPond();
    void AddTrees();
    void AddFlag();
    void AddBalls();
};
