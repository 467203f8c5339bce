#include "config/player/PlayerData.h"

#include <algorithm>
#include <cctype>

#include "config/ConfigurationHandlers.h"
#include "config/RoomsAbove.h"
#include "config/handlers/ProgressionConfigurationHandlers.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/ProductIdsMapper.h"
#include "engine/data/Numbers.h"
#include "engine/data/Text.h"
#include "engine/objects/TypeInfo.h"
#include "protocol/Friends.h"
#include "protocol/Profile.h"
#include "protocol/Request.h"

namespace {
Ref<PlayerData> instance;
}

REGISTER(PlayerData) {
    FIELDS(DefaultAvatarSprite);
}

PlayerData* PlayerData::Instance() {
    return instance.Get();
}

void PlayerData::OnWake() {
    instance = this;
    UserAvatar::SetDefaultAvatarSprite(DefaultAvatarSprite);
}

void PlayerData::Initialize(const golf::session_state& data, bool havetoupdatecurrency) {
    if (havetoupdatecurrency) CurrenciesData = std::make_shared<::CurrenciesData>(data);
    UserProducts = std::make_shared<::UserProducts>(data);
    UserProducts::changeLuckyShotDelegate().Raise();
    CoreDetails = std::make_shared<CoreUserDetails>(data.user_id, data.user_display_name, 0.0f);
    UserProducts->ParseNewItem();  // before the login prize, which may bring new ones
    ActivityDetails = std::make_shared<GameActivityUserDetails>(data);
    SetMatchesStatus(data.matches_status);
    SessionId = data.session_id;

    const bool isGuest = LoginData.realm == golf::create_session::guest;
    userAvatar = std::make_shared<UserAvatar>();
    userAvatar->Load(data.user_id, isGuest, [self = Ref<PlayerData>(this)] {
        if (self) self->PlayerAvatarReceived.Raise();
    });
    SetupFacebookLoginPrize(isGuest, data);
    SetupFacebookReferralPrizes(isGuest, data);
    tiersInfo = data.tier_population;
    DataAreReady = true;
    TiersData = std::make_shared<::TiersData>(data);
}

void PlayerData::SetupFacebookLoginPrize(bool isGuest, const golf::session_state& data) {
    FacebookLoginPrize = {};
    if (data.facebook_login_bonus) {
        const golf::facebook_login_bonus& bonus = *data.facebook_login_bonus;
        if (IBoxOwner* boxes = RoomAbove<IBoxOwner>()) FacebookLoginPrize.timedBagItems = boxes->ParseItemsWon(bonus.items_won);
        if (!isGuest) {
            const golf::user_info_update& prize = bonus.prize.OrDefault();
            FacebookLoginPrize.IsAvailable = true;
            FacebookLoginPrize.Amount = prize.delta_amount;
            FacebookLoginPrize.productId = prize.type == golf::user_info_update::cash    ? ProductIdsMapper::HardCurrency
                                           : prize.type == golf::user_info_update::coins ? ProductIdsMapper::SoftCurrency
                                                                                         : prize.product_id;
        }
    }
    isFacebookLoginPrizeAvailable = FacebookLoginPrize.IsAvailable;
}

void PlayerData::SetupFacebookReferralPrizes(bool isGuest, const golf::session_state& data) {
    FacebookReferralPrize = {};
    if (isGuest) return;
    for (const golf::referral_reward_info& reward : data.facebook_referral_rewards) {
        FacebookReferralPrize.TotalReward += reward.coins;
        FacebookReferralPrize.RewardInfos.push_back(
            {CoreUserDetails(reward.referred_user_id, reward.referred_display_name, 0), reward.coins});
    }
    FacebookReferralPrize.RewardProducts = data.facebook_referral_products;
    FacebookReferralPrize.IsAvailable = !data.facebook_referral_rewards.empty() || !data.facebook_referral_products.empty();
    if (FacebookReferralPrize.IsAvailable) CurrenciesData->SpendSoftCurrency(FacebookReferralPrize.TotalReward, false);
}

void PlayerData::OnFrame() {
    if (std::exchange(isFacebookLoginPrizeAvailable, false)) HoldBackLoginPrize();
}

void PlayerData::HoldBackLoginPrize() {
    const LoginPrize& prize = FacebookLoginPrize;
    if (prize.productId == ProductIdsMapper::HardCurrency) return CurrenciesData->SpendHardCurrency(prize.Amount, false);
    if (prize.productId == ProductIdsMapper::SoftCurrency) return CurrenciesData->SpendSoftCurrency(prize.Amount, false);
    for (const auto& item : prize.timedBagItems) {
        if (item->type == BoxItem::softCurr) CurrenciesData->SpendSoftCurrency(item->quantity, false);
        if (item->type == BoxItem::hardCurr) CurrenciesData->SpendHardCurrency(item->quantity, false);
    }
}

void PlayerData::OnUserInfoResponse(const golf::user_data& data) {
    if (data.user_id != Id()) return;
    ActivityDetails->OnUserInfoResponse(data);
    LevelReported.Raise(ActivityDetails->Level());
    CoreDetails->CollectionsMultiplier = static_cast<float>(data.collections_multiplier);
    UserInfoReceived.Raise();
}

void PlayerData::OnDisconnectReceived() {
    DataAreReady = false;
}

Sprite* PlayerData::AvatarSprite() const {
    Sprite* own = userAvatar ? userAvatar->AvatarSprite() : nullptr;
    return own ? own : UserAvatar::DefaultSprite();
}

void PlayerData::SetMatchesStatus(std::string_view matchesStatus) {
    // The text looks like {"1":[0,2],"2":[1]}. What isn't a number is passed over; a number before a colon is a tier.
    MatchesStatus.clear();
    std::vector<int>* wins = nullptr;
    for (size_t i = 0; i < matchesStatus.size();) {
        const size_t start = i;
        while (i < matchesStatus.size() && (std::isdigit(static_cast<unsigned char>(matchesStatus[i])) || matchesStatus[i] == '-')) i++;
        const std::optional<int> number = Numbers::ParseInt(matchesStatus.substr(start, i - start));
        if (i == start) i++;
        if (!number) continue;
        if (const size_t next = matchesStatus.find_first_not_of("\" ", i); next != std::string_view::npos && matchesStatus[next] == ':')
            wins = &(MatchesStatus[*number] = {});
        else if (wins)
            wins->push_back(*number);
    }
    UpdateTiersMaxRank();
}

int PlayerData::StepOf(const std::vector<int>& wins, const TierConfig& tier) {
    const size_t steps = std::min(wins.size(), tier.UnlockDifficulties.size());
    for (size_t step = 0; step < steps; step++)
        if (wins[step] < tier.UnlockDifficulties[step]) return static_cast<int>(step);
    return std::max(static_cast<int>(steps) - 1, 0);
}

void PlayerData::UpdateTiersMaxRank() {
    for (const auto& [tierId, wins] : MatchesStatus)
        if (const TierConfig* tier = ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(tierId))
            TiersMaxRank[tierId] = StepOf(wins, *tier);
}

void PlayerData::AddMatchWonForTier(const TierConfig& tierConfig) {
    auto status = MatchesStatus.find(tierConfig.ID);
    if (status == MatchesStatus.end() || status->second.empty()) return;
    status->second[StepOf(status->second, tierConfig)]++;
    UpdateTiersMaxRank();
}

golf::tier_info PlayerData::GetTierInfo(int tierId) const {
    auto found = std::find_if(tiersInfo.begin(), tiersInfo.end(), [&](const golf::tier_info& tier) { return tier.id == tierId; });
    if (found == tiersInfo.end()) found = tiersInfo.begin();
    return found == tiersInfo.end() ? golf::tier_info() : *found;
}

int PlayerData::GetXpForNextLevel() const {
    const XpProgressionConfig* level =
        ConfigurationHandlers::Current().XpProgressionConfigs->progressDictionary.Find(ActivityDetails->Level());
    return level ? level->XpNeededForNextLevel : -1;
}

int PlayerData::CalculateRemainingXpAfterLevelUp(int xpIncrease) const {
    return xpIncrease + ActivityDetails->Xp - GetXpForNextLevel();
}

void PlayerData::UpdateXp(bool isLevelUp, int xpIncrease) {
    if (!isLevelUp) return ActivityDetails->IncreaseXp(xpIncrease);
    ActivityDetails->IncreaseLevel();
    ActivityDetails->Xp = CalculateRemainingXpAfterLevelUp(xpIncrease);
}

std::string PlayerData::BuildUserRank(int level) {
    return ConfigurationHandlers::Current().XpProgressionConfigs->GetUserRank(level);
}

std::string PlayerData::ToString() const {
    const GameActivityUserDetails& activity = *ActivityDetails;
    return Format(
        "### {}\n### {}\n### lv: {}\n### xp: {}\n### total w: {}\n### GamesPlayed: {}\n### GamesWon: {}\n### WinStreak: {}\n### "
        "BestWinStreak: {}\n"
        "### LossStreak: {}",
        Id(), CoreDetails->DisplayName, activity.Level(), activity.Xp, activity.TotalWinnings, activity.GamesPlayed, activity.GamesWon,
        activity.WinStreak, activity.BestWinStreak, activity.LossStreak);
}
