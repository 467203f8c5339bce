#include "server/people/SignIn.h"

#include <algorithm>
#include <charconv>

#include "protocol/Friends.h"
#include "server/Profile.h"
#include "server/SessionPart.h"
#include "server/people/Cast.h"
#include "server/rewards/Moments.h"

namespace {

constexpr const char *Identity = "network identity", *Since = "signed in since", *PrizeIsDue = "sign-in prize is due",
                     *BroughtBy = "brought by", *Recruited = "has recruited";

void PayForRecruit(const ServerCore& server, Player& player, const std::string& userId, const std::string& name) {
    const int coins = server.sheets.First("generalList").Number("facebookReferralRewardCoins");
    player.Give(Player::Coins, coins);
    player.state.facebook_referral_rewards.push_back({.referred_user_id = userId, .referred_display_name = name, .coins = coins});
}

}  // namespace

std::string SignIn::NetworkId(const Player& player) {
    const auto found = player.records.find(Identity);
    return found == player.records.end() ? "" : found->second;
}

std::vector<std::string> SignIn::Everybody(const ServerCore& server) {
    std::vector<std::string> ids;
    for (const auto& [id, identity] : server.players.FindByRecord(Identity)) ids.push_back(id);
    return ids;
}

void SignIn::Introduce(ServerCore& server, Player& player, const std::string& token) {
    if (!NetworkId(player).empty()) return;
    // practice:<id>:<secret>:<name>
    const size_t id = token.find(':') + 1, secret = token.find(':', id) + 1, name = token.find(':', secret) + 1;
    const bool isWhole = token.starts_with("practice:") && secret > id && name > secret;
    player.records[Identity] = isWhole ? token.substr(id, secret - 1 - id) : player.Id();
    if (isWhole && player.state.user_display_name.starts_with("Guest_")) player.state.user_display_name = token.substr(name);
    Moments::Set(player, Since, server.WallClock());
    Moments::Set(player, PrizeIsDue, 1);

    // The first one here has brought all the others, and is paid for it when his next session begins.
    std::string& first = player.records[BroughtBy];
    std::int64_t earliest = 0;
    for (const std::string& other : Everybody(server)) {
        const std::int64_t since = Moments::Of(*server.players.FindById(other), Since);
        if (other != player.Id() && (first.empty() || since < earliest)) {
            first = other;
            earliest = since;
        }
    }
}

/// The game takes it off the balance until the player collects it.
void SignIn::PayPrize(const ServerCore& server, Player& player) {
    if (Moments::Of(player, PrizeIsDue) == 0) return;
    Moments::Set(player, PrizeIsDue, 0);
    const std::string prize = server.sheets.First("generalList").Text("facebookLoginBonus");  // product|amount
    int product = 0, amount = 0;
    const size_t bar = prize.find('|');
    if (bar == std::string::npos) return;
    std::from_chars(prize.data(), prize.data() + bar, product);
    std::from_chars(prize.data() + bar + 1, prize.data() + prize.size(), amount);
    player.Give(product, amount);
    player.state.facebook_login_bonus.Make().prize = player.News(product, amount);
}

bool SignIn::HasRecruited(const Player& player) {
    return Moments::Of(player, Recruited) > 0;
}

BEFORE_SESSION(friends_brought) {
    for (const auto& [id, broughtBy] : server.players.FindByRecord(BroughtBy)) {
        const std::optional<Player> other = broughtBy == player.Id() ? server.players.FindById(id) : std::nullopt;
        if (!other) continue;
        PayForRecruit(server, player, id, other->state.user_display_name);
        server.Change(id, [](Player& paidFor) { paidFor.records[BroughtBy].clear(); });
    }
}

BEFORE_SESSION(recruits) {
    constexpr int matches = 3;
    if (SignIn::NetworkId(player).empty() || SignIn::HasRecruited(player) || Profile::MatchesPlayed(player) < matches) return;
    Moments::Set(player, Recruited, server.WallClock());
    const Cast::Person person = Cast::Get(server.sheets, SignIn::Recruit);
    PayForRecruit(server, player, person.Id(), person.name);
}
