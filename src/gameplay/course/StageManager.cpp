#include "gameplay/course/StageManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "content/CourseContent.h"
#include "engine/data/Log.h"
#include "engine/data/Utf8.h"
#include "engine/objects/Layout.h"
#include "engine/physics/Collider.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Texture.h"
#include "gameplay/state/MatchState.h"
#include "gameplay/state/RoomsAbove.h"
#include "net/GolfNetworkManager.h"
#include "presentation/audio/GameAudioManager.h"
#include "ui/popups/UILoadingScreen.h"
#include "ui/screens/UIFader.h"
#include "ui/screens/UIManager.h"

namespace {

constexpr float holeChangeDelay = 1, fadeSeconds = 0.2f;
constexpr float musicFadeSeconds = 0.8f;
constexpr float beforeNextDownload = 1;  // seconds, after one that failed for good
constexpr int mostFramesAhead = 12;      // then the scene waits for what isn't ready
constexpr float heightOfFirstLook = 200;
constexpr const char* usualLand = "forest";
constexpr int nextHole = 0, noHole = 0;  // an id that no hole has

const HoleConfigHandler& Configs() {
    return *ConfigurationHandlers::Current().HolesConfigs;
}

UIFader* Fader() {
    return UIManager::Instance ? UIManager::Instance->Fader.Get() : nullptr;
}

/// Ground and light take a tenth of a second: other threads make them ready before the scene is there.
void PrepareScene(const std::string& name) {
    const SceneObject* layout = Layout::Load(name);
    if (!layout) return;
    for (const MeshCollider* collider : layout->GetAllInChildren<MeshCollider>(true)) collider->BuildAhead();
    for (const MeshRenderer* renderer : layout->GetAllInChildren<MeshRenderer>(true))
        if (renderer->light) renderer->light->DecodeAhead();
}

}  // namespace

REGISTER(StageManager) {}

void StageManager::OnStart() {
    if (GolfNetworkManager* connection = GolfNetworkManager::Instance())
        connection->OnConnectionEnded.Once(this, &StageManager::OnConnectionEnded);
    CourseContent::HolesAreOutdated.Once(this, &StageManager::UnloadHolesRef);
}

void StageManager::OnConnectionEnded() {
    StopLoadingNextHole();
    Unload();
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// A course comes

void StageManager::Load(int envId, const std::vector<int>& holes) {
    const EnvironmentConfig* land = Configs().GetEnvConfig(envId);
    if (!land) Log::Warning("There is no landscape {}: {} takes its place", envId, usualLand);
    ClearHoles();
    CancelLoading();
    currentHolesIds.assign(holes.begin(), holes.end());
    currentHolesIdsList = holes;
    delayedLoad = Start(LoadCourse(land ? land->SceneName : usualLand));
}

void StageManager::SetMirroredList(const std::vector<bool>& mirrored) {
    currentMirroredStatus.assign(mirrored.begin(), mirrored.end());
}

Routine StageManager::LoadCourse(std::string envSceneName) {
    co_await NextFrame();  // whoever asks may stand in a scene that goes now
    currentHoleAssignedCounter++;
    allHolesLoadedCounter++;
    if (currentEnv.empty()) menuLighting = Lighting::Current();
    currentEnv = envSceneName;
    loadedScenes = 0;
    const EnvironmentConfig* land = Configs().GetEnvConfig(envSceneName);
    const bool isDownloaded = land && CourseContent::HasBundles(land->ID, currentHolesIdsList);
    if (isDownloaded) co_await DownloadCourse(land->ID);

    // One thing a frame, so that the screen goes on moving
    Scenes::LoadNow(envSceneName);
    loadedScenes++;
    const std::vector<int> holes = currentHolesIdsList;
    for (int id : holes) {
        const HoleConfig* hole = Configs().GetHoleConfig(id);
        if (!hole) {
            Log::Error("There is no hole {}", id);
            continue;
        }
        const std::string scene = Utf8::Lower(hole->HoleTemplateName);
        if (Scenes::IsLoaded(scene)) continue;
        PrepareScene(scene);
        int frames = 0;
        do co_await NextFrame();
        while (MeshCollider::IsBuildingAhead() && ++frames < mostFramesAhead);
        Scenes::LoadNow(scene, Scenes::Mode::Additive);
        loadedScenes++;
        SetupHolesGfx(noHole);
        co_await NextFrame();
        LookAtOnce(id);
        co_await NextFrame();
    }
    co_await NextFrame();
    SetupHolesGfx(CurrentHoleId());

    HoleLoaded = true;
    TellCurrentHole();
    if (allHolesLoadedCounter > 0) {
        allHolesLoadedCounter--;
        AllHolesLoaded.Raise(true);
    }
    if (GameAudioManager::Instance) GameAudioManager::Instance->FadeOutMusic(musicFadeSeconds);
    progress.Stop();
    if (isDownloaded && UIManager::Instance) UIManager::Instance->Get<UILoadingScreen>()->LoadingEnd();
    OnSceneMirroredModeChanged.Raise(IsMirroredHole());
}

/// Everything that a hole is made of goes to the graphics card now, not when the first ball is hit. One hole a frame: they are heavy.
void StageManager::LookAtOnce(int holeId) {
    SetupHolesGfx(holeId);
    const auto hole = holeInstancesById.find(holeId);
    IMatchCamera* camera = RoomAbove<IMatchCamera>();
    if (!camera || hole == holeInstancesById.end() || !hole->second) return;
    const SpawnPoint* tee = hole->second->GetSpawnPoint(0);
    camera->PreRenderScene((tee ? tee->Object().Position() : Vector3{}) + Vector3::up * heightOfFirstLook);
}

/// Until it is there, or until somebody gives it up: the player, the server, or another course.
Routine StageManager::DownloadCourse(int envId) {
    const std::vector<int> holes = currentHolesIdsList;
    if (!CourseContent::AreDownloaded(envId, holes)) progress = Start(ShowProgress(envId));
    while (!CourseContent::IsInitialized()) co_await NextFrame();
    CourseContent::OnDownloadFailed.Once(this, &StageManager::OnDownloadFailed);
    CourseContent::StartDownload(envId, holes, true, true);
    while (!CourseContent::AreDownloaded(envId, holes) || !CourseContent::AreLoaded(envId, holes)) {
        co_await NextFrame();
        if (!std::exchange(hasDownloadFailed, false)) continue;
        co_await Seconds(beforeNextDownload);
        CourseContent::StartDownload(envId, holes, true, true);
    }
    CourseContent::OnDownloadFailed.RemoveAll(this);
    Routine shared = CourseContent::LoadSharedAssetBundlesSequentially(envId);
    co_await shared;
}

Routine StageManager::ShowProgress(int envId) {
    if (!UIManager::Instance) co_return;
    UIManager::Instance->Show<UILoadingScreen>();
    const std::vector<int> holes = currentHolesIdsList;
    for (float total = 0; total < 1; co_await NextFrame()) {
        total = 0.1f * float(loadedScenes) / float(holes.size() + 1) + 0.8f * CourseContent::LoadProgress(envId, holes) +
                0.1f * CourseContent::DownloadProgress(envId, holes);
        UIManager::Instance->Get<UILoadingScreen>()->LoadingUpdate(total);
    }
}

void StageManager::RegisterTemplate(Hole& hole) {
    if (const HoleConfig* config = Configs().GetConfigForTemplateRegistering(Utf8::Lower(hole.ObjectName())))
        holeInstancesById.try_emplace(config->ID, &hole);
}

void StageManager::TellCurrentHole() {
    if (currentHoleAssignedCounter <= 0) return;
    currentHoleAssignedCounter--;
    CurrentHoleAssigned.Raise(true);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// One hole after the other

void StageManager::LoadNextHole() {
    holeChange = Start(ChangeHole(nextHole));
}

void StageManager::LoadHoleById(int id) {
    if (!std::ranges::count(currentHolesIds, id)) return Log::Error("Hole {} isn't among those still to play", id);
    holeChange = Start(ChangeHole(id));
}

Routine StageManager::ChangeHole(int id) {
    currentHoleAssignedCounter++;
    co_await Seconds(holeChangeDelay);
    if (UIFader* fader = Fader()) fader->FadeToBlack(fadeSeconds);
    co_await Seconds(fadeSeconds);

    OnFadeForLoadingNextHole.Raise();
    if (id == nextHole && !currentHolesIds.empty()) currentHolesIds.pop_front();
    while (id != nextHole && !currentHolesIds.empty() && currentHolesIds.front() != id) currentHolesIds.pop_front();
    if (CurrentHole()) {
        TellCurrentHole();
        if (!currentMirroredStatus.empty()) {
            if (id == nextHole) currentMirroredStatus.pop_front();
            OnSceneMirroredModeChanged.Raise(IsMirroredHole());
        }
    }
    if (UIFader* fader = Fader()) fader->FadeToTransparent(fadeSeconds);
    co_await Seconds(fadeSeconds);
}

void StageManager::StopLoadingNextHole() {
    if (!holeChange) return;
    if (std::exchange(currentHoleAssignedCounter, 0) > 0) CurrentHoleAssigned.Raise(false);
    if (UIFader* fader = Fader()) fader->FadeToTransparent(fadeSeconds);  // it may be dark already
    StopAllRoutines();
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// A course goes

void StageManager::Unload() {
    Unloading.Raise();
    ClearHoles();
    CancelLoading();
    if (currentEnv.empty()) return;
    const EnvironmentConfig* land = Configs().GetEnvConfig(currentEnv);
    TakeDownScenes();
    if (land) CourseContent::Release(land->ID);
    currentEnv.clear();
    SetDefaultLightingSettings();
}

/// The landscape comes last: the engine keeps an empty scene in its place.
void StageManager::TakeDownScenes() {
    std::vector<std::string> names;
    for (const HoleConfig* hole : Configs().GetHoleConfigs()) names.push_back(Utf8::Lower(hole->HoleTemplateName));
    names.push_back(currentEnv);
    for (const std::string& name : names)
        if (Scenes::IsLoaded(name)) Scenes::Unload(name);
}

void StageManager::ClearHoles() {
    HoleLoaded = false;
    currentHolesIds.clear();
    currentHolesIdsList.clear();
    holeInstancesById.clear();
    currentMirroredStatus.clear();
    OnSceneMirroredModeChanged.Raise(false);
}

void StageManager::CancelLoading() {
    StopLoadingNextHole();
    delayedLoad.Stop();
    progress.Stop();
    if (std::exchange(currentHoleAssignedCounter, 0) > 0) CurrentHoleAssigned.Raise(false);
    if (std::exchange(allHolesLoadedCounter, 0) > 0) AllHolesLoaded.Raise(false);
}

void StageManager::UnloadHolesRef() {
    for (const auto& [id, hole] : std::exchange(holeInstancesById, {}))
        if (hole) hole->Object().DestroyNow();
}

void StageManager::SetDefaultLightingSettings() {
    if (menuLighting) Lighting::Current() = *menuLighting;
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// What is there

Hole* StageManager::CurrentHole() const {
    const auto hole = holeInstancesById.find(CurrentHoleId());
    return hole == holeInstancesById.end() ? nullptr : hole->second.Get();
}

int StageManager::CurrentHoleId() const {
    return currentHolesIds.empty() ? 0 : currentHolesIds.front();
}

Hole* StageManager::CurrentHoleById(int place) const {
    if (place < 0 || place >= CurrentHolesCount()) return nullptr;
    const auto hole = holeInstancesById.find(currentHolesIdsList[place]);
    return hole == holeInstancesById.end() ? nullptr : hole->second.Get();
}

int StageManager::holeCounterByholeID(int id) const {
    const auto found = std::ranges::find(currentHolesIdsList, id);
    return found == currentHolesIdsList.end() ? 0 : static_cast<int>(found - currentHolesIdsList.begin());
}

bool StageManager::IsInLastHoleBeforeShootout(int place) const {
    const MatchState* match = MatchState::Instance();
    return match && match->IsInMatchWithShootout() && CurrentHolesCount() == place + 2;
}

bool StageManager::IsMirroredHole() const {
    return !currentMirroredStatus.empty() && currentMirroredStatus.front();
}

void StageManager::SetupHolesGfx(int holeId) {
    for (const auto& [id, hole] : holeInstancesById)
        if (hole) hole->SetupGfx(id == holeId);
}

bool StageManager::isHoleVisible(int holeId) const {
    const auto hole = holeInstancesById.find(holeId);
    return hole != holeInstancesById.end() && hole->second && hole->second->HoleGfx && hole->second->HoleGfx->IsActive();
}

void StageManager::TurnOffLastHole() {
    if (Hole* last = CurrentHoleById(CurrentHolesCount() - 1)) last->SetupGfx(false);
}
