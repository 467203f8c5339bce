// Invitations and permissions of the social network, whatever it answers.
#include "engine/device/OutsideApps.h"
#include "engine/device/SocialNetwork.h"
#include "services/social/GolfFacebook.h"
#include "ui/UiWorld.h"

namespace {

class GolfFacebookTest : public testing::Test {
protected:
    GolfFacebookTest() {
        network.loggedIn = true;
        facebook.FriendsInvited.Do(&facebook, [this](int count) { invited += count; });
        facebook.InvitesAnswered.Do(&facebook, [this](const std::vector<std::string>& requests) { answered = requests; });
    }
    ~GolfFacebookTest() override {
        NativeDialog::SetPresenter({});
        Services::Reset();
    }

    UiWorld world;
    SocialNetworkStandIn& network = Services::Script<SocialNetworkStandIn>();
    GolfFacebook& facebook = *GolfFacebook::GetOrCreate();
    int invited = 0;
    std::vector<std::string> answered;
};

TEST_F(GolfFacebookTest, CountsWhomThePlayerReallyInvited) {
    struct Case {
        const char* error;
        bool isCancelled;
        std::vector<std::string> chosen;
        int counted;
    };
    for (const auto& [error, isCancelled, chosen, counted] :
         {Case{"", false, {"7", "", "8"}, 2}, Case{"", false, {}, 0}, Case{"", true, {"7"}, 0}, Case{"no network", false, {"7"}, 0}}) {
        invited = 0;
        network.requestError = error;
        network.requestCancelled = isCancelled;
        network.invited = chosen;
        facebook.InviteFriends();
        world.RunFor(0.1);
        EXPECT_EQ(invited, counted);
        EXPECT_EQ(network.requests.back().data, "invite");
    }
    network.appRequests = R"([{"id":"1","data":"invite"},{"id":"","data":"invite"},{"id":"2","data":"gift"},{"data":"invite"},7])";
    facebook.AskForPendingApprequests();
    world.RunFor(0.1);
    EXPECT_EQ(answered, std::vector<std::string>{"1"});
}

TEST_F(GolfFacebookTest, AsksForAPermissionThatIsMissing) {
    const auto isHeld = [&](const char* status) {
        network.graph["/me/permissions"] = std::string(R"({"data":[{"permission":"user_friends","status":")") + status + R"("}]})";
        facebook.RefreshPermissionsStatus();
        world.RunFor(0.1);
        return facebook.CheckPermission("user_friends");
    };
    EXPECT_FALSE(facebook.CheckPermission("user_friends"));
    EXPECT_TRUE(isHeld("granted"));
    EXPECT_FALSE(isHeld("declined") || isHeld("expired"));

    network.graph.clear();
    for (const size_t button : {0u, 1u}) {  // not now, allow
        NativeDialog::SetPresenter([&](const NativeDialog::Question& question, const auto& answer) { answer(question.buttons[button]); });
        facebook.RequestPermission("user_friends");
        world.RunFor(0.1);
        EXPECT_EQ(facebook.CheckPermission("user_friends"), button == 1);
    }
}

}  // namespace
