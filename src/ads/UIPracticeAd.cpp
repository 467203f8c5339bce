#include "ads/UIPracticeAd.h"

#include <cmath>

#include "core/text/Translation.h"
#include "engine/time/Clocks.h"
#include "ui/screens/UIManager.h"

REGISTER(UIPracticeAd, UISharedObject) {
    FIELDS(tfTimeLeft, pbTime);
    METHODS(Signal_OnClose);
}

static constexpr double length = 5;  // seconds

void UIPracticeAd::Serve() {
    Services::Script<MobileAdsStandIn>().screen = Present;
}

void UIPracticeAd::Present(const MobileAdsStandIn::Shown& ad, std::function<void(bool)> closed) {
    UIPracticeAd& screen = *UIManager::Instance->Get<UIPracticeAd>();
    screen.closed = std::move(closed);
    screen.hasPrize = ad.kind == AdKind::RewardedVideo;
    UIManager::Instance->Show(screen);
}

void UIPracticeAd::OnWake() {
    UISharedObject::OnWake();
    BaseOffset = OffsetType::SpecialNotice + 1;
}

void UIPracticeAd::InvokeShowStart() {
    UISharedObject::InvokeShowStart();
    end = RealTime::Now() + length;
    OnFrame();
}

void UIPracticeAd::OnFrame() {
    if (!closed) return;
    const double left = end - RealTime::Now();
    if (left <= 0) return End(true);
    pbTime->SetValue(static_cast<float>(1 - left / length));
    tfTimeLeft->SetText(Translation::Text(hasPrize ? "practice_ad_prize_in" : "practice_ad_ends_in",
                                          {{"$", std::to_string(static_cast<int>(std::ceil(left)))}}));
}

void UIPracticeAd::End(bool watchedToTheEnd) {
    const std::function<void(bool)> tell = std::exchange(closed, {});
    if (!tell) return;
    UIManager::Instance->Hide(*this);
    tell(watchedToTheEnd);
}
