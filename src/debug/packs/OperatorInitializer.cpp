#include "debug/packs/OperatorInitializer.h"

#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/time/Clocks.h"

REGISTER(TestBundlesDownloadManager, ZOAssetBundlesManager) {}
REGISTER(OperatorInitializer) {
    Field("testManager", &OperatorInitializer::testManager);
    Field("categoryPath", &OperatorInitializer::categoryPath);
    Field("bundle", &OperatorInitializer::bundle);
}

void OperatorInitializer::OnStart() {
    if (!testManager) return;
    testManager->Setup(categoryPath);
    testManager->AddListener(this);
    Start(Declare());
}

Routine OperatorInitializer::Declare() {
    co_await Seconds(1);
    testManager->DeclareBundle(bundle);
    testManager->SetBundleAsDownloadable(bundle, true);
    testManager->RequestLoadBundle(bundle, this);
}

void OperatorInitializer::Tell(const char* event, const std::string& name) {
    steps.push_back(Format("{:.2f} - {}: {}", FrameTime::Now(), event, name));
    Log::Info("{}", steps.back());
}
