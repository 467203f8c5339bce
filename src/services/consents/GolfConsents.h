#pragma once

#include <functional>

#include "core/scene/Manager.h"

/// What the player agreed to: the privacy policy, and ads that follow him. Nobody asks him yet.
class GolfConsents final : public Manager<GolfConsents> {
public:
    enum class TargetedAds { Unknown, NotRelevant, Refused, Allowed };
    TargetedAds Ads() const { return ads; }
    /// Whether anything about the player may leave this machine: he accepted the policy, or needn't where he lives.
    bool MayReport() const { return mayReport; }

    /// Asks first when it is time to. Exactly one of the two is called, also when the link is lost or the back key is pressed.
    void BeforeVideo(const std::function<void()>& go, const std::function<void()>& /*stopped*/) { go(); }

    /// Ads() or MayReport() has changed.
    Event<> Changed;

private:
    TargetedAds ads = TargetedAds::Unknown;
    bool mayReport = false;
};
