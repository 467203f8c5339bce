#pragma once

#include <memory>

#include "ads/EventReport.h"
#include "engine/device/MobileAds.h"

enum class ShowResult { Success, Failed, Skipped };

/// One place for ads, filled by one network: loads an ad, and shows it once. Whoever uses it looks at it frame by frame.
class Placement {
public:
    enum class PlacementState { None, Loading, Ready, RequestingShow, Showing, Dismissed };

    explicit Placement(std::shared_ptr<const Adcenter::PlacementConfig> config);
    Placement(const Placement&) = delete;

    const Adcenter::PlacementConfig& Config() const { return *config; }
    PlacementState State() const { return state; }
    bool IsReady() const { return state == PlacementState::Ready; }
    bool IsLoading() const { return state == PlacementState::Loading; }
    bool IsShowing() const { return state == PlacementState::RequestingShow || state == PlacementState::Showing; }

    /// Nothing while it is loading, ready or showing.
    void Preload(const MobileAd::Extras& extras);
    /// `name` is the ad that the game wanted; `token` goes to our server with the reward.
    void Show(const std::string& name, const std::string& token);
    /// The player has earned what was promised. May come shortly after the ad has gone.
    bool IsRewarded() const { return isRewarded; }
    /// Drops the ad, whatever it is doing.
    void Forget(const std::string& reason);

    EventReport Report;

private:
    std::shared_ptr<const Adcenter::PlacementConfig> config;
    std::unique_ptr<MobileAd> ad;
    PlacementState state = PlacementState::None;
    bool isRewarded = false;
    std::string network, shownAs;
};
