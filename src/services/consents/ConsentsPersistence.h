#pragma once

#include <string>

namespace Orv_Consents {

struct ConsentCounter {
    const char* key;  // the player's id follows
    int initially = 0;
};

/// How often a player was asked about his consents, and how long ago. Kept on the device for each player.
class ConsentsPersistence {
public:
    using Counter = ConsentCounter;
    static constexpr Counter PolicySeen{"ppk_ppptimesseen_"}, SessionsSincePolicy{"ppk_pppsessionssincelast_"};
    static constexpr Counter IdfaSkipped{"ppk_idfalptimesskipped_"};
    static constexpr Counter NeverTriedIdfaVideo{"ppk_neverattemptedvreqwithidfa_", 1}, IdfaVideos{"ppk_numvideorequestswithidfalogic_"};
    static constexpr Counter NeverSeenTargetedAds{"ppk_adconsentpopupneverseen_", 1}, VideosSinceChoice{"ppk_numvideorequestssincechoise_"};
    static constexpr Counter PreIdfaSeen{"ppk_preidfalaunchpuptimesseen_"}, SessionsSincePreIdfa{"ppk_preidfalaunchpupsessionssincelast_"};
    static constexpr Counter AdsNotRelevant{"ppk_adsnotrelevant_", 1};  // as the service said it the last time
    /// What was known the last time, for when the service is silent: whether anything about the player may be reported.
    static constexpr Counter MayReport{"consents_mayreport_"};

    /// A session counts for the questions that the player has seen before.
    void StartSession(std::string newUserId);

    /// Who has just said no isn't asked again at the next start, wherever he was asked.
    void CountRefusal();

    int operator[](const Counter& counter) const;
    void Set(const Counter& counter, int value);
    void CountUp(const Counter& counter) { Set(counter, (*this)[counter] + 1); }

private:
    std::string userId;
};

}  // namespace Orv_Consents
