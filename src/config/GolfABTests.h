#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Enumeration.h"

namespace golf {
struct abtest_registration;
}

/// The A/B tests that the server has put the player in, and the player's group in each. Who is in no test belongs to the control group.
class GolfABTests {
public:
    enum class AbTests {
        tier_fees,
        shop_deal_revamp_mixed,
        first_match_type,
        starterkits,
        fb_login_prize,
        rush,
        common_bag_video_card,
        shootout,
        limited_free_coins,
        daily_missions,
        piggy_bank,
        crosspromo_ads
    };

    static constexpr std::string_view ControlGroupName = "default";

    /// Replaces everything that was known. Of a test named twice the last registration counts.
    static void TreatABTestData(const std::vector<golf::abtest_registration>& registrations);
    static void SetGroups(std::map<std::string, std::string, std::less<>> groupsByTest);

    static bool IsAbTestActive(std::string_view testId);
    static bool IsAbTestActive(AbTests test);
    /// Empty when the player isn't in this test.
    static std::string GetGroupForAbTest(std::string_view testId);
    static std::string GetGroupForAbTest(AbTests test);
    /// The same, but the control group when the player isn't in this test.
    static std::string GetGroupOrControl(std::string_view testId);
    static std::string GetGroupOrControl(AbTests test);

    static const std::map<std::string, std::string, std::less<>>& GetCurrentAbTests();
};

using AbTests = GolfABTests::AbTests;
VALUE_NAMES(AbTests, tier_fees, shop_deal_revamp_mixed, first_match_type, starterkits, fb_login_prize, rush, common_bag_video_card,
            shootout, limited_free_coins, daily_missions, piggy_bank, crosspromo_ads)
