#pragma once

#include <string>

#include "engine/objects/Component.h"

class Json;

/// Videos that players watch or turn down, and what they do with offers.
class AdReports final : public Component {
public:
    void OnStart() override;

private:
    void OnVideoAdsWatched(const std::string& placement, const std::string& result);
    static void OnFreeRewardsLeft();
    static void OnPromotionEvent(const std::string& name, const Json& values);
    static void OnPrizeRedeemed(const std::string& promotion);
};
