#include "engine/objects/World.h"

#include <algorithm>
#include <mutex>
#include <thread>

#include "engine/data/Log.h"
#include "engine/objects/Fault.h"
#include "engine/objects/Graveyard.h"
#include "engine/objects/RoutineScheduler.h"
#include "engine/objects/SceneLoader.h"
#include "engine/time/Clocks.h"

namespace {
World* current = nullptr;
}

World::World()
    : frames{{}, &Component::frameSlot},
      lateFrames{{}, &Component::lateSlot},
      fixedSteps{{}, &Component::fixedSlot},
      routines(std::make_unique<RoutineScheduler>()) {
    Expect(!current, "there is a world already");
    current = this;
    MainThread::Adopt();
    FrameClock::Reset();
    AddScene("persistent");
    activeScene = &AddScene("start");
}

World::~World() {
    while (!scenes.empty()) CloseScene(*scenes.back());
    Graveyard::Clear();
    systemOrder.clear();
    systems.clear();
    SceneLoader::Reset();
    current = nullptr;
}

World& World::Current() {
    Expect(current != nullptr, "there is no world yet");
    return *current;
}

bool World::Exists() {
    return current != nullptr;
}

// Frames

void World::RunFrame() {
    FrameClock::BeginFrame();
    RunPhases();
}

void World::RunFrame(float seconds) {
    FrameClock::BeginFrame(seconds);
    RunPhases();
}

void World::RunPhases() {
    RunSystems([](System& system) { system.OnInput(); });
    MainThread::RunPosted();
    SceneLoader::Continue();

    StartPending();
    while (FrameClock::BeginFixedStep()) {
        fixedSteps.Run([](Component& component) { component.OnFixedStep(); });
        RunSystems([](System& system) { system.OnPhysics(FrameTime::FixedStep()); });
        routines->Run(RoutineScheduler::FixedStep);
        FrameClock::EndFixedStep();
    }

    StartPending();
    frames.Run([](Component& component) { component.OnFrame(); });
    routines->Run(RoutineScheduler::Frame);
    RunSystems([](System& system) { system.OnAnimation(); });
    lateFrames.Run([](Component& component) { component.OnLateFrame(); });
    RunSystems([](System& system) { system.OnLayout(); });
    RunSystems([](System& system) { system.OnDrawing(); });
    routines->Run(RoutineScheduler::FrameEnd);

    DestroyDue();
    Graveyard::Clear();
}

template <typename Call>
void World::RunSystems(Call call) {
    for (size_t i = 0; i < systemOrder.size(); i++)  // a system may ask for another one
        Guard("A system", nullptr, [&] { call(*systemOrder[i]); });
}

void World::StartPending() {
    // Those that wake during a start wait for the next time.
    std::vector<Component*> now;
    now.swap(toStart);
    for (size_t i = 0; i < now.size(); i++) {
        Component& component = *now[i];
        if (component.started || !component.active) continue;
        component.started = true;
        Guard("OnStart", component, [&] { component.OnStart(); });
    }
}

void World::CallList::Add(Component& component) {
    if (component.*slot >= 0) return;
    component.*slot = static_cast<int>(components.size());
    components.push_back(&component);
}

void World::CallList::Remove(Component& component) {
    if (component.*slot < 0) return;
    components[static_cast<size_t>(component.*slot)] = nullptr;
    component.*slot = -1;
    holes++;
}

template <typename Call>
void World::CallList::Run(Call call) {
    if (holes > 0) {
        std::erase(components, nullptr);
        for (size_t i = 0; i < components.size(); i++) components[i]->*slot = static_cast<int>(i);
        holes = 0;
    }
    size_t count = components.size();  // what is switched on meanwhile is called from the next time on
    for (size_t i = 0; i < count;) {
        try {
            for (; i < count; i++) {
                Component* component = components[i];
                if (component && component->started) call(*component);
            }
        } catch (const std::exception& fault) {
            Faults::Report("A frame call", components[i], fault.what());
            i++;
        }
    }
}

template <typename Call>
void World::TellEverybody(std::string_view what, Call call) {
    std::vector<Component*> all = FindAll<Component>();
    for (const Ref<Component>& component : std::vector<Ref<Component>>(all.begin(), all.end()))
        if (component) Guard(what, *component, [&] { call(*component); });
}

void World::Quit() {
    if (quitting) return;
    quitting = true;
    Quitting.Raise();
    TellEverybody("OnQuit", [](Component& component) { component.OnQuit(); });
}

void World::SetPaused(bool on) {
    if (paused == on) return;
    paused = on;
    if (!paused) FrameClock::SkipElapsed();
    Paused.Raise(paused);
    TellEverybody("OnPause", [this](Component& component) { component.OnPause(paused); });
}

void World::SetFocused(bool on) {
    if (focused == on) return;
    focused = on;
    Focused.Raise(focused);
    TellEverybody("OnFocus", [this](Component& component) { component.OnFocus(focused); });
}

// Scenes

Scene& World::AddScene(std::string name) {
    scenes.push_back(std::make_unique<Scene>());
    scenes.back()->name = std::move(name);
    return *scenes.back();
}

void World::CloseScene(Scene& scene) {
    while (!scene.roots.empty()) scene.roots.back()->DestroyNow();
    std::erase_if(scenes, [&](const auto& other) { return other.get() == &scene; });
    if (activeScene == &scene) activeScene = scenes.empty() ? nullptr : scenes.back().get();
}

Scene* World::FindScene(std::string_view name) const {
    for (const auto& scene : scenes)
        if (scene->name == name) return scene.get();
    return nullptr;
}

SceneObject* World::Find(std::string_view path) const {
    size_t slash = path.find('/');
    for (const auto& scene : scenes)
        for (SceneObject* root : scene->Roots()) {
            if (!root->IsActive()) continue;
            if (slash == std::string_view::npos) {
                if (root->name == path) return root;
                SceneObject* found = root->FindDeep(path);
                if (found && found->IsActive()) return found;
            } else if (root->name == path.substr(0, slash)) {
                SceneObject* found = root->Find(path.substr(slash + 1));
                if (found && found->IsActive()) return found;
            }
        }
    return nullptr;
}

// Destruction

void World::DestroyLater(SceneObject& object, float delay) {
    doomed.push_back({&object, {}, delay > 0 ? FrameTime::Now() + delay : 0});
}
void World::DestroyLater(Component& component) {
    doomed.push_back({{}, &component, 0});
}

void World::DestroyDue() {
    for (size_t i = 0; i < doomed.size(); i++) {  // grows while destroyed objects destroy others
        if (doomed[i].when > FrameTime::Now()) continue;
        Doomed due = std::move(doomed[i]);
        if (due.object) due.object->DestroyNow();
        if (due.component) SceneObject::RemoveNow(*due.component);
    }
    std::erase_if(doomed, [](const Doomed& entry) { return !entry.object && !entry.component; });
}

// Work from other threads

namespace {
std::mutex postedLock;
std::vector<std::function<void()>> posted;
std::thread::id mainThread;
}  // namespace

void MainThread::Adopt() {
    mainThread = std::this_thread::get_id();
}
bool MainThread::IsCurrent() {
    return std::this_thread::get_id() == mainThread;
}

void MainThread::Post(std::function<void()> action) {
    std::lock_guard lock(postedLock);
    posted.push_back(std::move(action));
}

void MainThread::RunPosted() {
    std::vector<std::function<void()>> now;
    {
        std::lock_guard lock(postedLock);
        now.swap(posted);
    }
    for (const std::function<void()>& action : now) Guard("An action from another thread", nullptr, action);
}
