#include "debug/servers/UIDebugConfigurationServicesPage.h"

#include "ads/GolfVideoAds.h"
#include "engine/data/Text.h"
#include "engine/device/ConsentService.h"
#include "engine/device/Device.h"
#include "engine/device/GamesService.h"
#include "engine/device/IdentityProvider.h"
#include "engine/device/Measurement.h"
#include "engine/device/MobileAds.h"
#include "engine/device/NewsBoard.h"
#include "engine/device/Notifications.h"
#include "engine/device/ProductStore.h"
#include "engine/device/Services.h"
#include "engine/device/SocialNetwork.h"
#include "engine/device/StoreRating.h"
#include "engine/device/TrackingPermission.h"
#include "services/ServicesEnvironments.h"
#include "services/consents/GolfConsents.h"
#include "services/games/GolfSocialPlatformManager.h"
#include "services/rating/GolfRateIt.h"
#include "services/social/GolfFacebook.h"

REGISTER(UIDebugConfigurationServicesPage, UIDebugPage) {}

void UIDebugConfigurationServicesPage::Write() {
    WriteEnvironments();
    WriteSelling();
    WritePeople();
    WriteTelling();
}

void UIDebugConfigurationServicesPage::WriteEnvironments() {
    Heading("Back-ends");
    using Environments = ServicesEnvironments;
    Names names;
    for (const auto environment : AllValues<Environments::ServiceEnvironment>()) names.push_back(Name(environment));
    for (const auto& [service, environment] : Environments::GetAllServicesStatus())
        Choice(Name(service), names, Name(environment), [service](const std::string& chosen) {
            Environments::SetEnvironmentForService(service, *Parse<Environments::ServiceEnvironment>(chosen));
        });

    Heading("Machine");
    Names networks;
    for (Reachability network : AllValues<Reachability>()) networks.push_back(Name(network));
    Choice("Network", networks, Name(Device::Network()),
           [](const std::string& chosen) { Device::PretendNetwork(*Parse<Reachability>(chosen)); });
    Buttons({{"Memory runs short", [] { Device::LowMemory().Raise(); }}});
}

void UIDebugConfigurationServicesPage::WriteSelling() {
    Heading("Store");
    auto& store = Services::Script<ProductStoreStandIn>();
    Choice("Payments", store.answer);
    Switch("Store can be reached", store.reachable);

    Heading("Ads");
    auto& ads = Services::Script<MobileAdsStandIn>();
    Switch("There are ads", ads.loads);
    Switch("They can be shown", ads.shows);
    Switch("They never answer", ads.keepsSilent);
    Switch("One after every match", GolfVideoAds::GetOrCreate()->interstitialCheat);
    Line([&ads] { return Format("{} asked for, {} shown", ads.requests.size(), ads.shown.size()); });
}

static std::string NamesOf(const GolfFacebook::FacebookUsers& people) {
    std::string names;
    for (const auto& [id, one] : people) names += (names.empty() ? "" : ", ") + one.Name;
    return names.empty() ? "nobody" : names;
}

/// More than the game asks for, and few pictures are kept.
static void ReadPerson() {
    GolfFacebook& network = *GolfFacebook::GetOrCreate();
    network.SetLoginOptions(
        {.skipUserPicture = false, .skipFriends = false, .skipInvitableFriends = false, .skipInvitableFriendsPictures = false});
    network.InitFacebook({.friendsSpritesCacheSize = 20, .invitableFriendsSpritesCacheSize = 20, .otherUsersSpritesCacheSize = 20});
}

void UIDebugConfigurationServicesPage::WritePeople() {
    Heading("Social network");
    auto& network = Services::Script<SocialNetworkStandIn>();
    Switch("Asks whoever plays", network.asksPlayer);
    Switch("Signing in fails", !network.loginError.empty(), [&network](bool fails) { network.loginError = fails ? "practice" : ""; });
    Switch("Signing in is cancelled", network.loginCancelled);
    Switch("Requests fail", !network.requestError.empty(), [&network](bool fails) { network.requestError = fails ? "practice" : ""; });
    Switch("Somebody is signed in", network.loggedIn);
    Line([&network] { return Format("Posts: {}", network.posts.size()); },
         {{"Post", [] { GolfFacebook::GetOrCreate()->Feed("A hole in one!", [](bool) {}); }}});
    Line([] { return GolfFacebook::GetOrCreate()->UserDetails().ToString(); }, {{"Read all of him", ReadPerson}});
    Line([] { return "Friends: " + NamesOf(GolfFacebook::GetOrCreate()->FriendsById()); },
         {{"Ask for friends", [] { GolfFacebook::GetOrCreate()->AskForFriends({}); }}});
    Line([] { return "To invite: " + NamesOf(GolfFacebook::GetOrCreate()->InvitableFriendsById()); },
         {{"Invite", [] { GolfFacebook::GetOrCreate()->InviteFriends(); }}});
    WriteRequests();

    Heading("Other identities");
    auto& identity = Services::Script<IdentityProviderStandIn>();
    Switch("Identity service is here", identity.supported);
    Buttons({{"Revoke the identity", [&identity] { identity.Revoke(); }}});
    auto& games = Services::Script<GamesServiceStandIn>();
    Switch("Games service connects", games.connects);
    Switch("Games service works", games.succeeds);
    Line([&games] { return Format("{} achievements, {} scores", games.achievements.size(), games.scores.size()); },
         {{"Reveal", [] { GolfSocialPlatformManager::GetOrCreate()->RevealAchievement("practice"); }},
          {"Score", [] { GolfSocialPlatformManager::GetOrCreate()->ReportScore("practice", 100); }}});
}

/// What others sent through the network, and the player hasn't answered.
void UIDebugConfigurationServicesPage::WriteRequests() {
    Line([this] { return Format("Invited {} times", requests.invites.size()); }, {{"Ask for requests", [this] { AskForRequests(); }}});
    for (const auto* gifts : {&requests.gifts, &requests.giftRequests})
        for (const FacebookGiftObject& gift : *gifts)
            Line([text = gift.ToString()] { return text; }, {{"Delete " + gift.requestId, [this, id = gift.requestId] {
                                                                  GolfFacebook::GetOrCreate()->DeleteApprequest(id);
                                                                  AskForRequests();
                                                              }}});
}

void UIDebugConfigurationServicesPage::AskForRequests() {
    GolfFacebook::GetOrCreate()->AskForPendingApprequests(
        [self = Ref<UIDebugConfigurationServicesPage>(this)](const FacebookAppRequestResponse& pending) {
            if (!self) return;
            self->requests = pending;
            self->WriteAgain();
        });
}

/// What the configuration says of them.
static std::string DescribeConsents() {
    const auto& [general, policy, ads, idfa] = GolfConsents::GetOrCreate()->Parameters();
    const auto text = [](bool on) { return on ? "yes" : "no"; };
    return Format("Policy asked for by law: {}, elsewhere: {}; targeted ads: {}, asked again after {} videos",
                  text(policy.IsEnabled_GdprCountries), text(policy.IsEnabled_NonGdprCountries), text(ads.IsEnabled),
                  ads.RepetitionsRequestsInterval);
}

void UIDebugConfigurationServicesPage::WriteTelling() {
    Heading("Consents");
    Line(DescribeConsents);
    auto& consents = Services::Script<ConsentServiceStandIn>();
    Switch("Consent service can be set up", consents.setUpSucceeds);
    Switch("Consent service never answers", consents.keepsSilent);
    auto& tracking = Services::Script<TrackingPermissionStandIn>();
    Switch("Tracking needs a permission", tracking.needed);
    Switch("The player permits it", tracking.authorizes);

    Heading("News and ratings");
    auto& news = Services::Script<NewsBoardStandIn>();
    Line([&news] { return Format("{} unread, {} urgent", news.unread, news.unreadUrgent); },
         {{"News", [&news] { news.SetUnread(news.unread + 1, news.unreadUrgent); }},
          {"Urgent", [&news] { news.SetUnread(news.unread + 1, news.unreadUrgent + 1); }}});
    Buttons({{"Ask for a rating", [] { GolfRateIt::GetOrCreate()->ForceCondition(); }},
             {"Forget ratings", [] { GolfRateIt::GetOrCreate()->ResetRating(); }},
             {"Something good", [] { GolfRateIt::GetOrCreate()->ExperienceCompleted(); }}});
    int& wanted = GolfRateIt::GetOrCreate()->MinimumPositiveExperiences;
    Switch("Only after something good", wanted > 0, [&wanted](bool isWanted) { wanted = isWanted; });
    Switch("Ratings can be asked for", Services::Script<RatePopupStandIn>().canShow);
    Switch("Reviews can be asked for", Services::Script<InAppReviewStandIn>().initialized);

    Heading("What is told outside");
    auto& attribution = Services::Script<AttributionServiceStandIn>();
    Line([&attribution] { return Format("{} events to the attribution service", attribution.events.size()); },
         {{"Attribute", [&attribution] { attribution.Report(); }}});
    auto& counting = Services::Script<PlatformAnalyticsStandIn>();
    Line([&counting] { return Format("{} events to the platform's counting", counting.events.size()); });
    for (const auto& notice : Services::Script<LocalNotificationsStandIn>().scheduled)
        Line(Format("In {} s: {} {}", notice.delaySeconds, notice.title, notice.text));
}
