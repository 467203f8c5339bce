#pragma once

#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/device/MobileAds.h"
#include "ui/screens/UIObject.h"

/// Stands in for an ad: says that it is none, and can be closed at any moment. A prize is earned at its end.
class UIPracticeAd final : public UISharedObject {
public:
    Ref<Text> tfTimeLeft;
    Ref<Slider> pbTime;

    /// From now on practice ads look like this; without it nothing is seen of them.
    static void Serve();
    static void Present(const MobileAdsStandIn::Shown& ad, std::function<void(bool watchedToTheEnd)> closed);

    void Signal_OnClose() { End(false); }

    bool OwnsBackKey() const override { return true; }
    void OnBackButton() override { End(false); }
    void OnWake() override;
    void InvokeShowStart() override;
    void OnFrame() override;

private:
    void End(bool watchedToTheEnd);

    std::function<void(bool)> closed;
    bool hasPrize = false;
    double end = 0;  // real time
};
