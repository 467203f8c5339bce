#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/scene/Manager.h"
#include "engine/picture/Lighting.h"
#include "gameplay/course/Hole.h"

/// Brings the course: one landscape, and the holes of a match on it, played one after the other.
class StageManager final : public Manager<StageManager> {
public:
    /// True when a hole is there to be played; false when a change that was promised is given up. So are the others.
    Event<bool> CurrentHoleAssigned;
    Event<bool> AllHolesLoaded;
    Event<bool> OnSceneMirroredModeChanged;  // the hole is shown left to right
    Event<> OnFadeForLoadingNextHole;        // the screen is black, and the next hole comes
    Event<> Unloading;                       // bots stop playing

    bool HoleLoaded = false;

    void Load(int envId, const std::vector<int>& holes);
    /// After Load, which forgets them.
    void SetMirroredList(const std::vector<bool>& mirrored);
    void LoadNextHole();
    void LoadHoleById(int id);
    void StopLoadingNextHole();
    void Unload();
    /// Their packs have changed.
    void UnloadHolesRef();

    /// Null when there is none.
    Hole* CurrentHole() const;
    int CurrentHoleId() const;
    int CurrentHolesCount() const { return static_cast<int>(currentHolesIdsList.size()); }
    /// By its place in the match, from 0: GolfPlayer's HoleCounter.
    Hole* CurrentHoleById(int place) const;
    int holeCounterByholeID(int id) const;
    bool IsInLastHoleBeforeShootout(int place) const;
    bool IsMirroredHole() const;

    void SetupHolesGfx(int holeId);
    bool isHoleVisible(int holeId) const;
    void TurnOffLastHole();
    /// The menus' light, around a box that is opened on the course.
    void SetDefaultLightingSettings();

    /// For holes, when they wake.
    void RegisterTemplate(Hole& hole);

    void OnStart() override;

private:
    Routine LoadCourse(std::string envSceneName);
    Routine DownloadCourse(int envId);
    Routine ShowProgress(int envId);
    void LookAtOnce(int holeId);
    Routine ChangeHole(int id);
    void ClearHoles();
    void CancelLoading();
    void TellCurrentHole();
    void TakeDownScenes();
    void OnDownloadFailed(const std::string& /*pack*/) { hasDownloadFailed = true; }
    void OnConnectionEnded();

    std::deque<int> currentHolesIds;       // still to play; the first one is being played
    std::vector<int> currentHolesIdsList;  // all of the match
    std::deque<bool> currentMirroredStatus;
    std::map<int, Ref<Hole>> holeInstancesById;

    // Answers that listeners still wait for
    int currentHoleAssignedCounter = 0, allHolesLoadedCounter = 0;
    RoutineHandle delayedLoad, progress, holeChange;
    int loadedScenes = 0;  // of the course that is being loaded
    bool hasDownloadFailed = false;
    std::string currentEnv;
    std::optional<Lighting> menuLighting;
};
