#include "debug/packs/OperatorInitializer.h"

#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"

REGISTER(OperatorInitializer) {
    Field("testManager", &OperatorInitializer::testManager);
    Field("bundle", &OperatorInitializer::bundle);
}

void OperatorInitializer::OnStart() {
    if (!testManager) return;
    testManager->AddListener(this);
    Start(Try());
}

Routine OperatorInitializer::Try() {
    testManager->RequestClearBundle(bundle);
    co_await Until([this] { return !testManager->IsBundleInCache(bundle); });
    testManager->SetBundleAsDownloadable(bundle, true);
    testManager->RequestLoadBundle(bundle, this);
    co_await Until([this] { return testManager->IsBundleInRam(bundle); });
    testManager->RequestUnloadBundle(bundle, this);
}

void OperatorInitializer::Tell(const char* event, const std::string& name) {
    if (name != bundle) return;
    steps.push_back(Format("{:.2f} - {}: {}", FrameTime::Now(), event, name));
    Log::Info("{}", steps.back());
}
