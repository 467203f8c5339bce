#include <algorithm>
#include <deque>

#include "engine/data/Log.h"
#include "engine/objects/CloneScope.h"
#include "engine/objects/Layout.h"
#include "engine/objects/SceneLoader.h"

struct Scenes::Loading::State {
    std::string name;
    Mode mode;
    bool done = false, failed = false;
};

namespace {

struct NamedSource {
    Ref<Tracked> owner;
    Scenes::Source find;
};
std::vector<NamedSource> sources;
std::deque<std::shared_ptr<Scenes::Loading::State>> begun;

Ref<SceneObject> FindLayout(const std::string& name) {
    for (const NamedSource& source : std::vector(sources))
        if (source.owner)
            if (Ref<SceneObject> found = source.find(name)) return found;
    return Layout::Load(name);
}

}  // namespace

bool SceneLoader::LoadNow(const std::string& name, Scenes::Mode mode) {
    Ref<SceneObject> layout = FindLayout(name);
    if (!layout) {
        Log::Warning("There is no scene \"{}\"", name);
        return false;
    }
    World& world = World::Current();
    if (mode == Scenes::Mode::Single)
        while (world.scenes.size() > 1) world.CloseScene(*world.scenes.back());
    Scene& scene = world.AddScene(name);
    if (mode == Scenes::Mode::Single) world.activeScene = &scene;

    CloneScope clones;
    SceneObject* copy = layout->CopyTree(clones);
    clones.TurnReferences();

    // All objects stand before the first one wakes.
    std::vector<SceneObject*> roots = copy->children;
    for (SceneObject* root : roots) {
        root->Unlink();
        root->Link(nullptr, &scene);
    }
    copy->DestroyNow();
    std::vector<Ref<SceneObject>> toWake(roots.begin(), roots.end());
    for (SceneObject* root : roots) root->MarkActivity(true);
    for (const Ref<SceneObject>& root : toWake)
        if (root) root->ApplyActivity();
    return true;
}

Scenes::Loading SceneLoader::Begin(std::string name, Scenes::Mode mode) {
    Scenes::Loading loading;
    loading.state = std::make_shared<Scenes::Loading::State>();
    loading.state->name = std::move(name);
    loading.state->mode = mode;
    begun.push_back(loading.state);
    return loading;
}

void SceneLoader::Continue() {
    if (begun.empty()) return;
    std::shared_ptr<Scenes::Loading::State> next = begun.front();
    begun.pop_front();
    next->failed = !LoadNow(next->name, next->mode);
    next->done = true;
}

bool SceneLoader::Unload(std::string_view name) {
    World& world = World::Current();
    Scene* scene = world.FindScene(name);
    if (!scene || scene == &world.PersistentScene()) return false;
    if (std::ranges::any_of(scene->roots, &SceneObject::IsDestroyed)) {  // one of its own objects asks while it ends
        MainThread::Post([name = std::string(name)] { Unload(name); });
        return true;
    }
    if (world.scenes.size() > 2) {
        world.CloseScene(*scene);
        return true;
    }
    while (!scene->roots.empty()) scene->roots.back()->DestroyNow();  // the last one stays, empty
    return true;
}

void SceneLoader::Reset() {
    begun.clear();
}

bool Scenes::Loading::IsDone() const {
    return !state || state->done;
}
bool Scenes::Loading::HasFailed() const {
    return !state || state->failed;
}
float Scenes::Loading::Progress() const {
    return IsDone() ? 1.0f : 0.0f;
}

Scenes::Loading Scenes::Load(std::string name, Mode mode) {
    return SceneLoader::Begin(std::move(name), mode);
}
bool Scenes::LoadNow(const std::string& name, Mode mode) {
    return SceneLoader::LoadNow(name, mode);
}
bool Scenes::Unload(std::string_view name) {
    return SceneLoader::Unload(name);
}
bool Scenes::IsLoaded(std::string_view name) {
    return World::Current().FindScene(name) != nullptr;
}

void Scenes::AddSource(Tracked* owner, Source source) {
    sources.push_back({Ref<Tracked>(owner), std::move(source)});
}
void Scenes::RemoveSource(const Tracked* owner) {
    std::erase_if(sources, [&](const NamedSource& source) { return !source.owner || source.owner == owner; });
}
