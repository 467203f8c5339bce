#pragma once

#include <functional>
#include <string>

#include "core/services/RoomAbove.h"

/// Videos that players watch for something.
class IRewardedVideos {
public:
    virtual ~IRewardedVideos() = default;
    /// "bagcommoncard", "timedBagReduceTime"
    virtual bool IsReady(const std::string& placement) const = 0;
    /// Tells exactly once, when all is over, whether the prize has come. One that comes later is the player's all the same.
    virtual void RequestVideoAds(const std::string& placement, std::function<void(bool won)> ended) = 0;
};

/// Ads, as far as others must know of them.
class IAds {
public:
    virtual ~IAds() = default;
    virtual bool VideoAdsAreEnabled() const = 0;
    virtual bool HasInterstitials() const = 0;
    /// One came after the last match.
    virtual bool InterstitialWasShownAfterLastMatch() const = 0;
};
