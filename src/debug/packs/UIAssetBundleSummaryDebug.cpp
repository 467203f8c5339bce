#include "debug/packs/UIAssetBundleSummaryDebug.h"

#include "debug/packs/FeedbackPopupDebug.h"
#include "debug/packs/UIZOAssetBundleDebugPage.h"
#include "engine/data/Text.h"
#include "engine/time/Clocks.h"

REGISTER(UIAssetBundleSummaryDebug) {
    FIELDS(priority, storing, storingError, loading, loadingError, inRamByDefault, bundleName, counts, feedback, feedbackText);
    METHODS(Signal_OnClick);
}

void UIAssetBundleSummaryDebug::RefreshGfx() {
    if (!assetBundleState || !myManager) return;
    const AssetBundleState& pack = *assetBundleState;
    Paint(priority, ColourOf(pack.VisiblePriority().layer));
    Paint(storing, ColourOf(pack.storingState));
    Paint(loading, ColourOf(pack.loadingState));
    storingError->SetActive(pack.storingErrors.HasErrors());
    loadingError->SetActive(pack.loadingErrors.HasErrors());
    inRamByDefault->SetActive(pack.usage.GetShouldBeInRamByDefault());
    bundleName->SetText(pack.bundleName);
    counts->SetText(Format("{}   {} {}", pack.usage.cacheDependentBundles.size(), pack.usage.useRequests.size(),
                           pack.usage.ramDependentBundles.size()));
    feedbackText->SetText(Format("{}\n{} / {}", pack.bundleName, Name(pack.storingState), Name(pack.loadingState)));
}

void UIAssetBundleSummaryDebug::Signal_OnClick() {
    feedback->Object().SetActive(true);
    const double now = FrameTime::Now();
    if (now - std::exchange(lastClickTime, now) < DoubleClickDelay) OnDoubleClick();
}

void UIAssetBundleSummaryDebug::OnDoubleClick() {
    debugPage->SetListViewWithFocus(*assetBundleState);
}
