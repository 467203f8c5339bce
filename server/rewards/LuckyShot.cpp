#include "server/rewards/LuckyShot.h"

#include <algorithm>
#include <charconv>

#include "config/player/ProductIdsMapper.h"
#include "server/SessionPart.h"
#include "server/Tier.h"
#include "server/rewards/Drops.h"
#include "server/rewards/Moments.h"

namespace {

constexpr int Day = 24 * 60 * 60;
constexpr int GoldenShots = ProductIdsMapper::LuckyShot;
constexpr int FreePrizes = 1, GoldenPrizes = 2, WeekendPrizes = 3;
constexpr int Prizes = 4, SpawnPoints = 3;
constexpr const char* LastFreeShot = "lucky_free";
constexpr const char* ShotUnderWay = "lucky_shot";  // one of the values below
enum { NoShot, FreeShot, GoldenShot };

/// Days since 1970, which began on a Thursday.
bool IsWeekend(std::int64_t day) {
    return day % 7 == 2 || day % 7 == 3;
}

int NumberIn(const std::string& text) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

}  // namespace

bool LuckyShot::IsFreeShotDue() const {
    return server.WallClock() - Moments::Of(player, LastFreeShot) >= Day;
}

golf::lucky_shot LuckyShot::Status() const {
    golf::lucky_shot status = player.state.lucky_shot_status.OrDefault();
    std::vector<int> holes;  // nobody loads a land for it that is far away
    const int hardest = HardestFor(server.sheets, player.state.user_level);
    for (const char* sheet : {"luckyShotHoles", "newLuckyShotHoles"})
        for (const Sheets::Row& row : server.sheets.Rows(sheet))
            if (!row.IsHidden() && row.Number("difficulty") <= hardest) holes.push_back(row.Number("id"));
    const std::int64_t today = server.WallClock() / Day;
    const auto day = static_cast<size_t>(today);
    if (!holes.empty()) status.holeId = holes[day % holes.size()];
    status.spawnPointId = static_cast<int>(day % SpawnPoints) + 1;
    const bool isFree = IsFreeShotDue();
    status.prizeId = isFree ? FreePrizes : IsWeekend(today) ? WeekendPrizes : GoldenPrizes;
    status.secs_until_next_free_lucky_shot = isFree ? 0 : Day - (server.WallClock() - Moments::Of(player, LastFreeShot));
    status.already_won.resize(Prizes);
    if (isFree) std::ranges::fill(status.already_won, 0);
    status.golden_prizes.assign(Prizes, false);
    status.golden_prizes.front() = !isFree;  // the one in the cup
    status.mirrored_hole = false;
    return status;
}

golf::lucky_shot LuckyShot::Agree() {
    const golf::lucky_shot status = Status();
    player.state.lucky_shot_status = status;
    return status;
}

void LuckyShot::Strike() {
    if (Moments::Of(player, ShotUnderWay) != NoShot) return;
    if (IsFreeShotDue() && player.state.lucky_shot_status.OrDefault().prizeId == FreePrizes) {
        Moments::Set(player, ShotUnderWay, FreeShot);
    } else if (player.Owned(GoldenShots) > 0) {
        player.Give(GoldenShots, -1);
        Moments::Set(player, ShotUnderWay, GoldenShot);
    }
}

void LuckyShot::GiveBackUnfinished() {
    if (Moments::Of(player, ShotUnderWay) == GoldenShot) player.Give(GoldenShots, 1);
    Moments::Set(player, ShotUnderWay, NoShot);
}

golf::minigame_response LuckyShot::Finish(const golf::minigame_result& result) {
    using Update = golf::user_info_update;
    golf::minigame_response answer;
    answer.result = golf::minigame_response::not_eligible;
    answer.prize = Update{.type = Update::coins};
    const std::int64_t shot = Moments::Of(player, ShotUnderWay);
    golf::lucky_shot status = player.state.lucky_shot_status.OrDefault();
    status.already_won.resize(Prizes);
    if (shot == NoShot || result.secondary_id != status.holeId || result.result < -1 || result.result >= Prizes) return answer;

    Moments::Set(player, ShotUnderWay, NoShot);
    if (shot == FreeShot) {
        Moments::Set(player, LastFreeShot, server.WallClock());
        std::ranges::fill(status.already_won, 0);
    }
    const int index = result.result;
    const bool hasWon = index >= 0 && (shot == FreeShot || status.already_won[static_cast<size_t>(index)] == 0);
    if (hasWon && shot == GoldenShot) status.already_won[static_cast<size_t>(index)] = 1;
    player.state.lucky_shot_status = status;
    const int prizes = shot == FreeShot ? FreePrizes : std::max(status.prizeId, GoldenPrizes);
    const Sheets::Row* set = server.sheets.Find("luckyShotPrizes", "PrizeSetID", std::to_string(prizes));
    if (!hasWon || !set) return answer;

    answer.result = golf::minigame_response::success;
    answer.is_gold = shot == GoldenShot;
    const std::string type = set->Part("PrizesType", index);
    const int amount = NumberIn(set->Part("PrizesAmount", index));
    if (const int box = NumberIn(type)) {
        const bool isTimed = ProductIdsMapper::ProductIsTimedBag(box);
        answer.items_won = Drops::OfAnyBox(server.sheets, box, player, server.random);
        Drops::Give(player, answer.items_won, server.sheets);
        if (answer.is_gold)
            for (golf::item_won& item : answer.items_won) item.special_item = golf::item_won::golden;
        answer.timed_bag_id = static_cast<std::uint32_t>(box);
        answer.prize = Update{.type = isTimed ? Update::timed_chest : Update::chest, .delta_amount = 1, .final_amount = 1};
        return answer;
    }
    const int currency = type == "coins" ? Player::Coins : Player::Cash;
    player.Give(currency, amount);
    answer.prize = player.News(currency, amount);
    return answer;
}

BEFORE_SESSION(lucky_shot) {
    LuckyShot(server, player).GiveBackUnfinished();
}

IN_SESSION_STATE(lucky_shot) {
    state.lucky_shot_status = LuckyShot(server, player).Status();
}
