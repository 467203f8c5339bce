#pragma once

#include <chrono>
#include <thread>

#include "TestWorld.h"
#include "config/BuiltInConfiguration.h"
#include "config/ConfigurationHandlers.h"
#include "content/packs/PackFiles.h"
#include "core/scene/MonoEventsEngine.h"
#include "engine/data/Log.h"
#include "engine/objects/Asset.h"
#include "engine/objects/Layout.h"
#include "engine/physics/Collider.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "gameplay/course/CourseLayers.h"
#include "gameplay/course/StageManager.h"

/// A world that courses can be loaded into: the game's configuration, assets and layers, and the stage. Nobody plays yet.
class CourseWorld : public TestWorld {
public:
    CourseWorld() {
        Files::SetGameFolder(ASSETS);
        UseBuiltInConfiguration();

        CourseLayers::Define();
        {
            const LogCapture withoutRoomsAbove;
            for (const char* folder : {"/data", "/graphs"}) Assets::LoadFolder(ASSETS + std::string(folder));
            PackFiles::AddUnpackedCourses();
        }
        for (const char* folder : {"/objects", "/scenes", "/courses"}) Layout::AddFolder(ASSETS + std::string(folder));

        SceneObject& match = SceneObject::Create("Match");
        match.KeepAcrossScenes();
        match.Add<MonoEventsEngine>();
        stage = &match.Add<StageManager>();
    }
    ~CourseWorld() {
        Layout::ForgetAll();
        Assets::UnloadAll();
    }

    /// As a match does, up to the moment when balls can be placed.
    Hole& Load(int land, const std::vector<int>& holes) {
        const LogCapture withoutRoomsAbove;
        stage->Load(land, holes);
        FinishLoading();
        Expect(stage->CurrentHole() != nullptr, "the hole didn't come");
        return *stage->CurrentHole();
    }

    /// Other threads work on a course in real time, which frames of a test don't wait for.
    void FinishLoading() {
        for (int frames = 0; !stage->HoleLoaded && frames < 60; ++frames) {
            while (MeshCollider::IsBuildingAhead()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            RunFrame();
        }
    }

    const TemporaryPlayerFolder folder;  // not that of whoever runs the tests
    Ref<StageManager> stage;
};
