#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/device/Services.h"

enum class AdKind { Interstitial, RewardedVideo };
VALUE_NAMES(AdKind, Interstitial, RewardedVideo)

/// One advertisement: is loaded once and shown once. Nothing is reported after it was destroyed.
class MobileAd {
public:
    /// What is added to the request for an ad: "npa" = "1" for ads that don't follow the player.
    using Extras = std::map<std::string, std::string>;
    /// Every member may be empty.
    struct Listener {
        std::function<void()> loaded, opening, closed;
        std::function<void(std::string message)> failedToLoad, failedToShow;
        std::function<void()> leavingApplication;
        std::function<void(std::string type, double amount)> rewarded;
    };

    virtual ~MobileAd() = default;
    virtual void SetListener(Listener listener) = 0;
    virtual void Load(Extras extras) = 0;
    virtual bool IsLoaded() const = 0;
    /// What the ad's network tells our server about a reward.
    virtual void SetVerification(std::string userId, std::string customData) = 0;
    virtual void Show() = 0;
    /// The adapter class of the network that the ad came from; empty before it is loaded.
    virtual std::string Adapter() const = 0;
};

/// The company that fills the game's advertising places, with other networks behind it.
class MobileAds : public OutsideService {
public:
    using StandIn = class MobileAdsStandIn;

    virtual void Initialize(std::string appKey) = 0;
    virtual std::unique_ptr<MobileAd> CreateAd(AdKind kind, std::string unitId) = 0;
    /// Starts a network that wants to be started on its own.
    virtual void InitializeNetwork(std::string network, std::string unitId, std::function<void()> done) = 0;
    /// Passes the player's choice on to one of the networks behind it, by the network's own name for the choice.
    virtual void SetNetworkConsent(std::string network, std::string choice, bool given) = 0;
};

class MobileAdsStandIn final : public MobileAds {
public:
    using Interface = MobileAds;

    bool loads = true, shows = true;
    bool keepsSilent = false;  // nothing is ever told of an ad that was to be shown
    bool finishes = true;      // the player watches to the end and gets the reward
    bool clicks = false;
    float loadSeconds = 0.2f;
    float watchSeconds = 1;
    std::string rewardType = "reward";
    double rewardAmount = 1;
    std::string adapter = "com.practice.AdMobAdapter";

    struct Shown {
        AdKind kind;
        std::string unitId, userId, customData;
    };
    std::string appKey;
    std::vector<Shown> shown;
    std::vector<MobileAd::Extras> requests;
    std::vector<std::string> consents;  // "network choice 1"
    /// Draws something in the place of an ad, and tells how whoever plays ended it. Without it the fields above decide.
    using Screen = std::function<void(const Shown&, std::function<void(bool watchedToTheEnd)> closed)>;
    Screen screen;

    void Initialize(std::string key) override { appKey = std::move(key); }
    std::unique_ptr<MobileAd> CreateAd(AdKind kind, std::string unitId) override;
    void InitializeNetwork(std::string network, std::string unitId, std::function<void()> done) override;
    void SetNetworkConsent(std::string network, std::string choice, bool given) override;
};
