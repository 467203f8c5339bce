#include "server/rewards/Updates.h"

#include <algorithm>

#include "protocol/Player.h"
#include "server/rewards/Moments.h"

void Updates::OnLogin(ServerCore& server, Player& player, int version) {
    constexpr const char* installed = "game version";
    server.newestVersion = std::max(server.newestVersion, version);
    player.state.is_client_update_available = version < server.newestVersion;

    const std::int64_t before = Moments::Of(player, installed);
    if (version <= before) return;
    Moments::Set(player, installed, version);
    if (before == 0) return;
    const Sheets::Row& general = server.sheets.First("generalList");
    const std::int32_t gift = general.Text("upgradeCashRewardIsHardCurrency") == "false" ? Player::Coins : Player::Cash;
    const int amount = general.Number("upgradeCashReward");
    player.Give(gift, amount);
    player.state.upgrade_bonus = player.News(gift, amount);
}
