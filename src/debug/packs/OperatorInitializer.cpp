#include "debug/packs/OperatorInitializer.h"

#include <filesystem>

#include "config/ConfigurationManager.h"
#include "content/packs/Pack.h"
#include "core/platform/DeviceUtils.h"
#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/objects/Layout.h"
#include "engine/objects/TypeInfo.h"
#include "engine/objects/World.h"
#include "engine/time/Clocks.h"

REGISTER(OperatorInitializer) {
    FIELDS(testManager, simulationModeTest);
}

static std::string LayoutIn(const std::string& file) {
    return std::filesystem::path(file).stem();
}

void OperatorInitializer::OnStart() {
    if (!testManager) return;
    const std::string folder = AssetBundleUtility::GetBundleManagerSuffix(testManager->identifierName);
    testManager->Setup(simulationModeTest ? "" : ConfigurationManager::Instance()->GetAssetBundlePath() + folder);
    testManager->AddListener(this);
    Start(DeclareBundles());
}

Routine OperatorInitializer::DeclareBundles() {
    co_await Seconds(1);
    testManager->DeclareBundle("forest_01", false);
    testManager->DeclareBundles({"things_01", "bundle_scene_1"});
    RequestAll();
}

void OperatorInitializer::RequestAll() {
    testManager->SetAllBundlesAsDownloadable(true);
    testManager->RequestLoadAllBundles(this);
}
void OperatorInitializer::ReleaseAll() {
    testManager->RequestUnloadAllBundles(this);
}

void OperatorInitializer::Tell(const char* event, const std::string& name) {
    const std::string line = Format("{:.2f} - {}: {}", FrameTime::Now(), event, name);
    Log::Info("{}", line);
    Told.Raise(line);
}

void OperatorInitializer::OnManagedContentBundleLoaded(const std::string& name, const std::shared_ptr<const Pack>& pack) {
    Tell("OnManagedContentBundleLoaded", name);
    Shown& content = shown[name];
    content.assets = std::make_shared<PackAssets>(name, pack);
    for (const Pack::Entry& entry : pack->Entries())
        if (entry.name.starts_with("objects/")) content.objects.emplace_back(Layout::Create(LayoutIn(entry.name), &Object()));
}

void OperatorInitializer::OnSceneBundleLoaded(const std::string& name, const std::vector<std::string>& scenes) {
    Tell("OnSceneBundleLoaded", name);
    Shown& content = shown[name];
    content.assets = std::make_shared<PackAssets>(name, testManager->GetBundleLoadedData(name));
    content.scene = LayoutIn(scenes.front());
    Scenes::Load(content.scene, Scenes::Mode::Additive);
}

void OperatorInitializer::OnBundleUnloaded(const std::string& name) {
    const auto content = shown.extract(name);
    if (content) {
        for (const Ref<SceneObject>& object : content.mapped().objects)
            if (object) object->Destroy();
        if (!content.mapped().scene.empty()) Scenes::Unload(content.mapped().scene);
    }
    Tell("OnBundleUnloaded", name);
}
