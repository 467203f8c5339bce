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
    /// The server's answer follows after the end; false when it was broken off.
    virtual void Request(const std::string& placement, std::function<void(bool watched)> ended) = 0;
};

/// Ads, as far as others must know of them.
class IAds {
public:
    virtual ~IAds() = default;
    virtual bool HasRewardedVideos() const = 0;
    virtual bool HasInterstitials() const = 0;
    /// One came after the last match.
    virtual bool HasShownAfterMatch() const = 0;
};
