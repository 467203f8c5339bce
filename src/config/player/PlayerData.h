#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "config/player/BoxItem.h"
#include "config/player/CoreUserDetails.h"
#include "config/player/CurrenciesData.h"
#include "config/player/GameActivityUserDetails.h"
#include "config/player/TiersData.h"
#include "config/player/UserAvatar.h"
#include "config/player/UserProducts.h"
#include "engine/objects/Component.h"
#include "protocol/Player.h"
#include "protocol/Session.h"

namespace golf {
struct facebook_login_bonus;
struct referral_reward_info;
struct session_state;
struct user_data;
}  // namespace golf
struct TierConfig;

/// What this login brought for signing in with a social network.
struct LoginPrize {
    bool IsAvailable = false;  // its popup is still to be shown
    int Amount = 0;
    int productId = -1;  // -1 for none
    std::vector<std::shared_ptr<BoxItem>> timedBagItems;
};

/// What this login brought for friends who came into the game.
struct ReferralPrize {
    struct RewardInfo {
        CoreUserDetails UserDetails;  // the friend
        int Amount = 0;               // coins for that friend
    };

    bool IsAvailable = false;
    int TotalReward = 0;
    std::vector<RewardInfo> RewardInfos;
    std::vector<uint32_t> RewardProducts;
};

/// How the session was opened. Holds secrets: no text or log line is ever made from it.
struct LoginData {
    golf::create_session::realm_enum realm = golf::create_session::guest;
    std::string push_notification_token, authentication_token, alternate_token, refresh_token;
    std::string username, password;
    std::string firstName;  // as the identity's sign-in gave it; only some do
    bool offlineMode = false;
    bool banned = false;
    std::string bannedDisplayName;
};

/// Everything the game knows about its player. The server's session state rebuilds it at every session start; features read the records and
/// change them through their own functions, and never keep them across a session.
///
/// Prizes that came with the login are in the server's balances already. They are taken off what is shown until the player collects them.
class PlayerData final : public Component {
public:
    Ref<Sprite> DefaultAvatarSprite;

    // Never null; empty before the first session.
    std::shared_ptr<::TiersData> TiersData = std::make_shared<::TiersData>();
    std::shared_ptr<::CurrenciesData> CurrenciesData = std::make_shared<::CurrenciesData>();
    std::shared_ptr<::UserProducts> UserProducts = std::make_shared<::UserProducts>();
    std::shared_ptr<CoreUserDetails> CoreDetails = std::make_shared<CoreUserDetails>();
    std::shared_ptr<GameActivityUserDetails> ActivityDetails = std::make_shared<GameActivityUserDetails>();

    std::map<int, std::vector<int>> MatchesStatus;  // by tier: matches won in each of its steps
    std::map<int, int> TiersMaxRank;                // by tier: the step that the player is at
    LoginPrize FacebookLoginPrize;
    ReferralPrize FacebookReferralPrize;
    bool DataAreReady = false;  // between a session start and the next disconnect
    uint64_t SessionId = 0;
    ::LoginData LoginData;

    /// The player's profile arrived and is taken over.
    Event<> UserInfoReceived;
    /// After that, for those who report the player's level to others.
    Event<int> LevelReported;
    /// AvatarSprite() is the player's own picture now.
    Event<> PlayerAvatarReceived;

    /// Null before the main scene is there.
    static PlayerData* Instance();

    const std::string& Id() const { return CoreDetails->Id; }
    /// The usual one while the player's own is on its way.
    Sprite* AvatarSprite() const;

    /// Rebuilds everything, in an order that the rooms which own products rely on. Clubs, ball powers, badges and test groups are ready
    /// before.
    void Initialize(const golf::session_state& data, bool havetoupdatecurrency);
    /// A profile; those of other players are ignored.
    void OnUserInfoResponse(const golf::user_data& data);
    void OnDisconnectReceived();

    void SetMatchesStatus(std::string_view matchesStatus);
    void UpdateTiersMaxRank();
    /// The player finished a match on this tier among the first three.
    void AddMatchWonForTier(const TierConfig& tierConfig);
    /// How many play there; the first tier's number for a tier that the server doesn't name.
    golf::tier_info GetTierInfo(int tierId) const;

    /// -1 when there is no further level.
    int GetXpForNextLevel() const;
    int CalculateRemainingXpAfterLevelUp(int xpIncrease) const;
    void UpdateXp(bool isLevelUp, int xpIncrease);
    /// The title of a level in the player's language.
    static std::string BuildUserRank(int level);

    void InvalidateFacebookLoginPrize() { FacebookLoginPrize.IsAvailable = false; }
    void InvalidateFacebookInvitePrize() { FacebookReferralPrize = {}; }

    /// For the debug pages.
    std::string ToString() const;

    void OnWake() override;
    void OnFrame() override;

private:
    void SetupFacebookLoginPrize(bool isGuest, const golf::session_state& data);
    void SetupFacebookReferralPrizes(bool isGuest, const golf::session_state& data);
    void HoldBackLoginPrize();
    /// The step of a tier that its wins have reached.
    static int StepOf(const std::vector<int>& wins, const TierConfig& tier);

    std::shared_ptr<UserAvatar> userAvatar;
    std::vector<golf::tier_info> tiersInfo;
    bool isFacebookLoginPrizeAvailable = false;
};
