#include "debug/packs/UIDebugPackTrialPage.h"

#include "debug/packs/OperatorInitializer.h"
#include "debug/packs/TestBundlesDownloadManager.h"
#include "engine/objects/Layout.h"

REGISTER(UIDebugPackTrialPage, UIDebugPage) {}

void UIDebugPackTrialPage::OnWake() {
    UIDebugPage::OnWake();
    console = &DebugConsole::On(Object(), 500);
}

void UIDebugPackTrialPage::InvokeShowStart() {
    UIDebugPage::InvokeShowStart();
    trial = Layout::Create("packTrial", &Object())->Get<OperatorInitializer>();
    trial->Told.Do(this, [this](const std::string& step) { console->LogOnConsole(step, "magenta"); });
}

void UIDebugPackTrialPage::InvokeHideEnd() {
    UIDebugPage::InvokeHideEnd();
    trial->ReleaseAll();
    trial->Object().Destroy();
}

void UIDebugPackTrialPage::Write() {
    Buttons({{"Load", [this] { trial->RequestAll(); }},
             {"Let go", [this] { trial->ReleaseAll(); }},
             {"Clear", [] { TestBundlesDownloadManager::Instance()->RequestClearAllBundles(); }}});
}
