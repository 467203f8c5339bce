// Invitations and permissions of the social network, whatever it answers.
#include "engine/data/Json.h"
#include "engine/device/Device.h"
#include "engine/device/OutsideApps.h"
#include "engine/device/SocialNetwork.h"
#include "net/login/IdSources.h"
#include "services/social/GolfFacebook.h"
#include "ui/UiWorld.h"

namespace {

// Runs GolfFacebook against a scripted network. Requests are answered while the world runs, hence
// the short RunFor before most checks.
class GolfFacebookTest : public testing::Test {
protected:
    GolfFacebookTest() {
        Device::PretendNetwork(Reachability::LocalNetwork);
        network.loggedIn = true;
        // Invitations add up while answered requests replace the earlier ones, so a test that
        // invites repeatedly has to reset the count itself.
        facebook.FriendsInvited.Do(&facebook, [this](int count) { invited += count; });
        facebook.InvitesAnswered.Do(&facebook, [this](const std::vector<std::string>& requests) { answered = requests; });
    }
    ~GolfFacebookTest() override {
        // A presenter set by a test refers to that test's local variables and must go before
        // anything else can call it.
        NativeDialog::SetPresenter({});
        Services::Reset();
        Device::Reset();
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
    // An empty id isn't counted, so "7", "" and "8" make 2. After an error or a cancelled dialog
    // the count is 0, even though the network still names somebody as chosen.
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
    // Only the first entry has both an id and the data "invite". The others have an empty id,
    // other data, no id, or aren't objects at all, and are passed over without spoiling the list.
    network.appRequests = R"([{"id":"1","data":"invite"},{"id":"","data":"invite"},{"id":"2","data":"gift"},{"data":"invite"},7])";
    facebook.AskForPendingApprequests();
    world.RunFor(0.1);
    EXPECT_EQ(answered, std::vector<std::string>{"1"});
}

TEST_F(GolfFacebookTest, AsksForAPermissionThatIsMissing) {
    // Puts one status into the network's answer and reads it back through a refresh; "granted" is
    // the only one of the three tried that counts as held.
    const auto isHeld = [&](const char* status) {
        network.graph["/me/permissions"] = std::string(R"({"data":[{"permission":"user_friends","status":")") + status + R"("}]})";
        facebook.RefreshPermissionsStatus();
        world.RunFor(0.1);
        return facebook.CheckPermission("user_friends");
    };
    // Before the first refresh nothing is known, and that means not held.
    EXPECT_FALSE(facebook.CheckPermission("user_friends"));
    EXPECT_TRUE(isHeld("granted"));
    EXPECT_FALSE(isHeld("declined") || isHeld("expired"));

    network.graph.clear();
    // The refusal comes first, because a permission once granted would still be held in the second
    // round.
    for (const size_t button : {0u, 1u}) {  // not now, allow
        // The presenter answers at once with the button of this round, in place of a player.
        NativeDialog::SetPresenter([&](const NativeDialog::Question& question, const auto& answer) { answer(question.buttons[button]); });
        facebook.RequestPermission("user_friends");
        world.RunFor(0.1);
        EXPECT_EQ(facebook.CheckPermission("user_friends"), button == 1);
    }
}

TEST_F(GolfFacebookTest, ReadsFriendsFromAnyAnswer) {
    struct Case {
        const char *what, *answer, *names;
    };
    // Friends are kept by id, so of two entries with the same id the later name stays. An entry
    // needs a name and an id that is text: the number 9 is dropped, an empty name is not. An
    // answer of the wrong shape, or one cut off, gives no friends at all.
    for (const auto& [what, answer, names] : {
             Case{"two, and more pages", R"({"data":[{"id":"7","name":"Kim"},{"id":"8","name":"Jo"}],"paging":{"next":"x"}})", "Kim, Jo, "},
             Case{"the later one of two", R"({"data":[{"id":"7","name":"Kim"},{"id":"7","name":"Toni"}]})", "Toni, "},
             Case{"odd names", R"({"data":[{"id":"7","name":""},{"id":"8","name":"Zoë \"Z\" 李"}]})", ", Zoë \"Z\" 李, "},
             Case{"missing fields", R"({"data":[{"id":"7"},{"name":"Jo"},{"id":9,"name":"Sam"},3,null,{"id":"8","name":"Kim"}]})", "Kim, "},
             Case{"nobody", R"({"data":[]})", ""},
             Case{"no list", R"({"data":{"id":"7","name":"Kim"}})", ""},
             Case{"another top", R"([{"id":"7","name":"Kim"}])", ""},
             Case{"cut off", R"({"data":[{"id":"7","name":"Kim"})", ""},
             Case{"nothing", "", ""},
         }) {
        network.graph["/me/friends"] = answer;
        // This text would remain if the callback never came, which tells silence from an empty
        // list. Even an unreadable answer has to be reported, or the caller would wait forever.
        std::string heard = "no answer";
        facebook.AskForFriends([&](const GolfFacebook::FacebookUsers& friends) {
            heard.clear();
            for (const auto& [id, one] : friends) heard += one.Name + ", ";
        });
        world.RunFor(0.1);
        EXPECT_EQ(heard, names) << what;
    }
    // The slash and the question mark of an id are escaped, so that "../7?" stays a single part of
    // the path and can't start a query.
    EXPECT_EQ(NetworkAnswers::GetGraphApiPictureUrl("../7?", 128), network.graphAddress + "/..%2F7%3F/picture?width=128&height=128");
}

TEST_F(GolfFacebookTest, SortsWhatOthersSent) {
    // Entry 3 is the only complete gift: 4 has no receiver and 5 a sender without a name. In 6 the
    // sender is null, which leaves his id and name empty but keeps the request. The poke and the
    // empty id land in no list.
    const auto pending = NetworkAnswers::AppRequestsResponse(*Json::Parse(R"({"data":[
        {"id":"1","data":"invite"}, {"id":"","data":"invite"}, {"id":"2","data":"poke"},
        {"id":"3","data":"gift","from":{"id":"7","name":"Kim"},"to":{"id":"8","name":"Jo"}},
        {"id":"4","data":"gift","from":{"id":"7","name":"Kim"}},
        {"id":"5","data":"gift","from":{"id":"7"},"to":{"id":"8","name":"Jo"}},
        {"id":"6","data":"gift_request","from":null,"to":{"id":"8","name":"Jo"}}]})"));
    EXPECT_EQ(pending.invites, std::vector<std::string>{"1"});
    ASSERT_EQ(pending.gifts.size(), 1u);
    EXPECT_EQ(pending.gifts[0].ToString(),
              "RequestId: 3 - isRequest: False - fromUserId: 7 - fromUserName: Kim - toUserId: 8 - toUserName: Jo");
    ASSERT_EQ(pending.giftRequests.size(), 1u);
    EXPECT_EQ(pending.giftRequests[0].ToString(),
              "RequestId: 6 - isRequest: True - fromUserId:  - fromUserName:  - toUserId: 8 - toUserName: Jo")
        << "somebody who does not show himself";
}

TEST_F(GolfFacebookTest, SendsGiftsToWhomThePlayerChose) {
    std::vector<std::string> sent;
    // Each answer replaces the one before, so sent always shows the latest.
    const auto take = [&](const std::vector<std::string>& recipients) { sent = recipients; };
    facebook.SendGiftFriends("A gift", "For you", {"7", "8"}, take);
    world.RunFor(0.1);
    EXPECT_EQ(sent, (std::vector<std::string>{"7", "8"}));
    facebook.SendRequestGiftFriends("Please", "A ball?", {"7"}, take);
    world.RunFor(0.1);
    EXPECT_EQ(sent, std::vector<std::string>{"7"});
    ASSERT_EQ(network.requests.size(), 2u);
    // Both kinds go through the same requests and differ in data and action, by which the
    // receiving side can sort them.
    EXPECT_EQ(network.requests[0].data, "gift");
    EXPECT_EQ(network.requests[0].action, SocialNetwork::RequestAction::Send);
    EXPECT_EQ(network.requests[1].data, "gift_request");
    EXPECT_EQ(network.requests[1].action, SocialNetwork::RequestAction::AskFor);

    // Without recipients the answer comes at once, with an empty list; the world doesn't have to
    // run for it.
    facebook.SendGiftFriends("A gift", "For nobody", {}, take);
    EXPECT_TRUE(sent.empty());
    network.requestCancelled = true;
    // Filled beforehand, so that finding it empty proves that a cancelled request is answered too.
    sent = {"somebody"};
    facebook.SendGiftFriends("A gift", "Not today", {"7"}, take);
    world.RunFor(0.1);
    EXPECT_TRUE(sent.empty());

    facebook.DeleteApprequest("../me");
    EXPECT_EQ(network.graphCalls.back(), "DELETE /..%2Fme");
    network.loggedIn = false;
    // Counted before the calls that follow, since all three must return without reaching the
    // network.
    const size_t calls = network.graphCalls.size(), requests = network.requests.size();
    facebook.DeleteApprequest("3");
    facebook.SendGiftFriends("A gift", "From nobody", {"7"}, take);
    facebook.AskForPendingApprequests();
    EXPECT_EQ(network.graphCalls.size() + network.requests.size(), calls + requests) << "nobody is signed in";
}

TEST_F(GolfFacebookTest, KnowsWhoHasSignedInUntilHeSignsOut) {
    using GolfZoLoginFlow::IdSources::Facebook;
    network.name = "Kim";
    // Neither list is skipped, so signing in loads both kinds of friends. The options have to be
    // set before the event that starts the loading.
    facebook.SetLoginOptions({.skipFriends = false, .skipInvitableFriends = false});
    Facebook::SignedIn.Raise();
    world.RunFor(0.1);
    EXPECT_EQ(facebook.UserDetails().ToString(), "Kim, Picture: False, unknown, unknown, robin@example.com, AgeRange: False");
    EXPECT_EQ(facebook.FriendsById().size(), 2u);
    EXPECT_EQ(facebook.InvitableFriendsById().at("1000012").Name, "Lou Heath");
    EXPECT_TRUE(facebook.CheckPermission("user_friends"));
    // Signing out clears details, friends and permissions within the event itself, with no time
    // passing, so nothing of the last player can be seen afterwards.
    Facebook::SignedOut.Raise();
    EXPECT_EQ(facebook.UserDetails().Email, "unknown");
    EXPECT_TRUE(facebook.FriendsById().empty() && facebook.InvitableFriendsById().empty());
    EXPECT_FALSE(facebook.CheckPermission("user_friends"));
}

TEST_F(GolfFacebookTest, PostsWhatLeadsSomewhere) {
    const auto post = [&] {
        // Stays "nothing" if the callback is never called; each path has to report, even one that
        // gives up early.
        std::string heard = "nothing";
        facebook.Feed("A hole in one!", [&](bool isSent) { heard = isSent ? "sent" : "not sent"; });
        world.RunFor(0.1);
        return heard;
    };
    facebook.feedPageLink = facebook.feedLinkName = facebook.feedPictureLink = "here";
    EXPECT_EQ(post(), "sent");
    EXPECT_EQ(network.posts.back().contentDescription, "A hole in one!");
    network.requestCancelled = true;
    EXPECT_EQ(post(), "not sent");
    network.loggedIn = false;
    EXPECT_EQ(post(), "not sent");
    facebook.feedPictureLink.clear();
    network.loggedIn = true;
    EXPECT_EQ(post(), "not sent");
    EXPECT_EQ(network.posts.size(), 2u) << "the network hears only of posts that can be sent";
}

}  // namespace
