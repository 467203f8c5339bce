#include "flow/SessionStart.h"

#include "ads/AdsSession.h"
#include "analytics/GolfAnalytics.h"
#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/FeatureSwitches.h"
#include "config/GolfABTests.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "content/ContentSession.h"
#include "customization/CustomizationSession.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "flow/FlowSession.h"
#include "flow/game/GameManager.h"
#include "gameplay/GameplaySession.h"
#include "luckyshot/LuckyShotSession.h"
#include "menu/MenuSession.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "net/login/LoginDates.h"
#include "net/login/OnGetUserInfo.h"
#include "net/screens/UINetworkPopup.h"
#include "net/session/ServerProperties.h"
#include "progression/ProgressionSession.h"
#include "promotions/PromotionsSession.h"
#include "protocol/Request.h"
#include "rewards/RewardsSession.h"
#include "seasons/SeasonsSession.h"
#include "services/ServicesSession.h"
#include "shop/ShopSession.h"
#include "social/SocialSession.h"
#include "ui/screens/UIManager.h"

REGISTER(SessionStart) {}

namespace {

/// The error popup of a lost link goes; but a match that the server can't resume is lost, and the player must hear of it.
void SettleNetworkPopup(const golf::session_state& state) {
    GolfNetworkManager& connection = *GolfNetworkManager::Instance();
    const GameManager& game = *GameManager::Instance();
    const bool isResumable = connection.IsReconnectEnabled() && state.last_client_msg != 0;
    if (connection.IsReconnection && !isResumable && (game.IsPlaying() || game.IsInReward()))
        return connection.ShowUiConnectingPopupError();
    if (std::exchange(connection.networkPopupActive, false)) UIManager::Instance->Hide<UINetworkPopup>();
}

void CountGuestSession() {
    constexpr const char* guestSessions = "GuestSessionCounter";
    Settings::Player().SetInt(guestSessions, Settings::Player().GetInt(guestSessions) + 1);
}

void ForgetAvatarOfLastIdentity(const std::string& userId) {
    if (!std::exchange(OnSessionState::ShouldRequestUserAvatarAgain, false)) return;
    for (UserAvatar::SizeTier tier : {UserAvatar::SizeTier::Small, UserAvatar::SizeTier::Normal, UserAvatar::SizeTier::Large})
        ContentSession::RemoveSpriteFromCache(UserAvatar::GetAvatarUrl(userId, tier).url);
    MenuSession::RefreshUser();
}

/// Remembers, tier by tier, when a hole came that the player hasn't seen yet.
void MarkNewHoles(const golf::session_state& state) {
    Settings& settings = Settings::Player();
    for (const golf::new_hole_info& hole : state.new_holes_info_data) {
        const std::string key = PlayerData::Instance()->Id() + std::to_string(hole.tier_id);
        const int known = settings.GetInt(key, -1);
        if (known >= 0 && known < hole.index) settings.SetText("time" + key, std::to_string(WallClock::LocalTicks()));
        if (known < hole.index) settings.SetInt(key, hole.index);
    }
}

}  // namespace

void SessionStart::OnWake() {
    ServeRoomsBelow<ISessionStart>(this);
}

void SessionStart::Start(const golf::session_state& state) {
    GolfNetworkManager& connection = *GolfNetworkManager::Instance();
    GolfLoginFlow& login = *GolfLoginFlow::Instance();
    PlayerData& player = *PlayerData::Instance();
    GameManager& game = *GameManager::Instance();

    // The link and the login
    SettleNetworkPopup(state);
    connection.IsReconnection = true;
    connection.StartTcpPingPangLogic();
    OnSessionState::UpdateTokens(state);
    login.OnConnectionStarted(state.authentication_token, state.alternate_token, state.refresh_token);
    if (const std::optional<IdSource> next = login.TakeQueuedLogin()) return login.StartWrappedLoginFlow(*next);
    if (login.GetLoginIdSourceNetwork(IdSource::Facebook).IsLoggedIn())
        ServicesSession::RefreshPermissions();
    else
        CountGuestSession();
    ServerProperties::Read(state.server_props);

    // Who plays
    const std::string previousUser = std::exchange(OnSessionState::previousUserId, state.user_id);
    const bool isFirstLogin = previousUser.empty();
    const bool isNewUser = previousUser != state.user_id;
    const bool isOtherUser = isNewUser && !isFirstLogin;
    ForgetAvatarOfLastIdentity(state.user_id);
    if (isNewUser) CustomizationSession::ForgetWhatWasTold();
    CustomizationSession::InitializeClubs();
    GameplaySession::InitializeBallPowers();
    ProgressionSession::InitializeBadges();

    // What is switched on for this player
    GolfABTests::TreatABTestData(state.user_abtests);
    RushGameplayTypeConfig::Init();
    ShootoutGameplayTypeConfig::Init();
    MissionsFeatureConfig::Init();
    PiggyBankFeatureConfig::Init();
    ConfigurationHandlers::Current().GeneralConfigs->SaveLoginPrizeInfo();
    PromotionsSession::EndPromotions();
    ContentSession::UnloadPromotions();

    // What the player owns and knows
    player.Initialize(state, true);
    MenuSession::TakePopupReasons(state);
    LoginDates::OnSessionState();
    SeasonsSession::TakeLeaderboards(state);
    SocialSession::StartFriends(isOtherUser);
    SocialSession::TakeGifts(state, isOtherUser);
    OnGetUserInfo::SendPlayerInfoRequest();
    SocialSession::AnalyzeNotification();
    if (player.LoginData.realm == golf::create_session::facebook) SocialSession::RequestFriends();
    SocialSession::TakeNotificationSettings(state);
    GameplaySession::InitializeThePlayer(state.user_display_name);
    ShopSession::TakeFreeCoins(state);
    RewardsSession::TakeTimedBoxes(state);
    ShopSession::TakeDeals(state);
    CustomizationSession::TakePlayerData(state);
    ConfigurationManager::Instance()->OnSessionStateReceived(state.latest_configuration);
    ShopSession::StartStore(state);
    ProgressionSession::TakeAchievements(state);
    game.IsStartedPlaying = false;  // a match that ran before can't be gone on with
    game.SessionStateArrived = true;

    // What goes on around the player
    ServicesSession::StartNews();
    PromotionsSession::StartPromotions(isNewUser, isFirstLogin);
    AdsSession::TakeVideoAds(state);
    ServicesSession::TakeConsents(state);
    FlowSession::UnloadCourse();
    FlowSession::StartTutorials(state);
    GolfAnalytics::OnSessionStateReceived();
    ServicesSession::TakeRating(state);
    ServicesSession::TakePayingUser(state);
    GameplaySession::TakePayingUser(state.is_paying_customer);
    LuckyShotSession::TakeStatus(state);

    // Into the menus
    MenuSession::UpdateCurrency();
    ContentSession::SyncBundleIdsWithServer();
    login.ShowLoginFinalFeedbackPopup();
    game.ChangeState(GameStateTypes::Menu);
    MarkNewHoles(state);
    ShopSession::TakeDailyDeals(state);
    SeasonsSession::StartTierStarterKits();
    SeasonsSession::StartSeason(isNewUser);
    FlowSession::StartWhatsNew();
    ProgressionSession::StartMissions(isNewUser);
    ShopSession::TakePiggyBank(state);
    ProgressionSession::StartCollections(isNewUser);
    PromotionsSession::StartRuledActions();
    OnSessionState::OnSessionStateAction.Raise();
}
