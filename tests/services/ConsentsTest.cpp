// When players are asked about privacy, ads and tracking.
#include <gtest/gtest.h>

#include "engine/device/TrackingPermission.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "services/consents/ConsentRules.h"

using namespace Orv_Consents;

namespace {

using Launch = ConsentRules::Launch;

// Rules() builds the rules anew from parameters, status and counters at each call, so a test
// changes one of these three and the next question takes it into account.
class ConsentsTest : public testing::Test {
protected:
    ConsentsTest() {
        parameters.general.IsGameWithInterstitials = true;
        parameters.privacyPolicy.IsEnabled_GdprCountries = true;
        counters.StartSession("player");
    }
    ~ConsentsTest() override { Services::Reset(); }
    ConsentRules Rules() { return {parameters, status, counters}; }
    /// As the service tells it.
    void Answer(ConsentStatus::ConsentState state, bool agreed) {
        // The first entry is the same each time; only the second carries the state and the answer
        // under test.
        status = ConsentStatus::Of({{0, 3, false, true}, {1, static_cast<int>(state), false, agreed}});
    }

    TemporaryPlayerFolder folder;
    ConsentParameters parameters;
    ConsentStatus status;
    ConsentsPersistence counters;
};

TEST_F(ConsentsTest, WhoRefusedIsAskedAgainEachFifthSessionAndFiveTimesInAll) {
    Answer(ConsentStatus::ConsentState::NotSeen, false);
    std::string sessions;
    // Each session adds one character, "?" where the policy is asked and "." where it isn't. The
    // questions fall on sessions 0, 5, 10, 15 and 20; after these five the other 19 sessions stay
    // quiet.
    for (int session = 0; session < 40; session++) {
        const bool isAsked = Rules().DetermineLaunchQuestion() == Launch::AskForPolicy;
        sessions += isAsked ? "?" : ".";
        // The rules only decide. Whoever shows the question has to count it and restart the
        // distance to the next one, which the test does here in the game's place.
        if (isAsked) {
            counters.CountUp(ConsentsPersistence::PolicySeen);
            counters.Set(ConsentsPersistence::SessionsSincePolicy, 0);
        }
        // From the second session on the player has answered with no, so only the counters can
        // bring the question back.
        Answer(ConsentStatus::ConsentState::Answered, false);
        counters.StartSession("player");
    }
    EXPECT_EQ(sessions, "?....?....?....?....?...................");
    // The status is still a refusal and the first player has used up his five questions, so only
    // counters kept per player let this one be asked.
    counters.StartSession("another");
    EXPECT_EQ(Rules().DetermineLaunchQuestion(), Launch::AskForPolicy) << "each player has his own";
}

TEST_F(ConsentsTest, ThePolicyAloneIsAskedWhereAdsNeedNoConsent) {
    status = ConsentStatus::Of({{0, 2, true, false}, {1, 1}});
    EXPECT_EQ(Rules().DeterminePopupType(), PrivacyPolicyPopupType::JustPrivacyPolicy);
    EXPECT_EQ(Rules().DetermineLaunchQuestion(), Launch::SkipToIdfa) << "nor is the policy, there";
    parameters.privacyPolicy.IsEnabled_NonGdprCountries = true;
    EXPECT_EQ(Rules().DetermineLaunchQuestion(), Launch::AskForPolicy);
    status.PrivacyPolicyConsentIsGiven = true;
    EXPECT_EQ(Rules().DetermineLaunchQuestion(), Launch::SkipToIdfa);
}

TEST_F(ConsentsTest, AVideoAsksWhoHasNotAgreedEachThirdTime) {
    Answer(ConsentStatus::ConsentState::Answered, false);
    parameters.targetedAds.RepetitionsRequestsInterval = 3;
    // Nothing in this loop counts a video, so the spacing comes from DeterminePopupToTrigger
    // itself: calling it has an effect, and it belongs once to each video. An "x" stands for some
    // other popup, neither the question nor none.
    const auto ask = [&](int videos) {
        std::string asked;
        for (int video = 0; video < videos; video++) {
            const PopupToTrigger popup = Rules().DeterminePopupToTrigger();
            asked += popup == PopupToTrigger::TargetedAds ? "?" : popup == PopupToTrigger::None ? "." : "x";
            if (popup != PopupToTrigger::TargetedAds) continue;
            counters.Set(ConsentsPersistence::NeverSeenTargetedAds, 0);
            counters.Set(ConsentsPersistence::VideosSinceChoice, 0);
        }
        return asked;
    };
    EXPECT_EQ(ask(7), "?..?..?");
    parameters.targetedAds.DenialTakesToVideo = false;
    // The counters go on from the seventh video, which asked. Two videos pass, now with another
    // popup instead of none, and the third asks again.
    EXPECT_EQ(ask(3), "xx?");
    status.TargetedAdsConsentIsGiven = true;
    EXPECT_EQ(ask(4), "....");
}

/// Where the system asks about tracking itself, this comes first.
TEST_F(ConsentsTest, TheQuestionAboutTrackingWaitsForItsSessions) {
    auto& system = Services::Script<TrackingPermissionStandIn>();
    Answer(ConsentStatus::ConsentState::Answered, true);
    parameters.idfa.PopupAtLaunchIsEnabled_GdprCountries = true;
    parameters.idfa.NumSessionsToWaitBeforeShowingAtLaunch = 2;
    // The conditions are met one by one: first the system must ask at all, then its status must
    // still be undetermined. Until both hold, the launch logic stays off.
    EXPECT_FALSE(Rules().IsIdfaEnabledAtLaunch()) << "this system doesn't ask";
    system.needed = true;
    EXPECT_FALSE(Rules().ShouldApplyIdfaLogicAtLaunch()) << "the player has been asked";
    system.status = IdfaAuthorizationStatus::NotDetermined;
    EXPECT_TRUE(Rules().ShouldApplyIdfaLogicAtLaunch());
    // The check comes before the count, so it sees 0, 1 and 2 skipped launches; with 2 to wait
    // for, only the last is enough.
    for (const bool isTime : {false, false, true}) {
        EXPECT_EQ(Rules().HasSkippedIdfaEnoughTimes(), isTime);
        counters.CountUp(ConsentsPersistence::IdfaSkipped);
    }
}

}  // namespace
