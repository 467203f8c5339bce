// Weeks of somebody's life with the game, in seconds: whole matches, boxes, missions, seasons and deals against the practice server, whose
// clock is moved. Missions count with the game's own scripts. One line a day tells what is new and what comes next; for whoever changes
// prices, prizes or points.
//
//     played_weeks [DAYS [PLAYER]]      PLAYER: casual, newcomer
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "TestWorld.h"
#include "core/gameevents/GolfGameEvents.h"
#include "engine/data/Text.h"
#include "progression/missions/Mission.h"
#include "protocol/Collections.h"
#include "protocol/LuckyShot.h"
#include "protocol/Message.h"
#include "protocol/Missions.h"
#include "protocol/PiggyBank.h"
#include "protocol/SeasonPass.h"
#include "protocol/Shop.h"
#include "server/OnePlayer.h"
#include "weeks/DayBook.h"

using golf::req;
using ZOGameEvents::GameEventsSystem;
using ZOMissions::Mission;

namespace {

constexpr int hour = 60 * 60;

// Lives one player's days: the clock is moved to the evening, then menus and matches take turns.
// Whatever he does is also sent out as game events, since the missions listen to those, and the
// book gathers what came of it.
class Life : OnePlayer {
public:
    explicit Life(const Habits& habits) : habits(habits), book(habits) {
        game.Strokes = [this](std::uint32_t id, int hole) { return StrokesOf(id, hole); };
        server.Run([&] { server.givesDailyBonus = true; });
    }

    ~Life() { GameEventsSystem::Reset(); }  // its missions listen there

    /// A day; tells what went wrong in it, if anything did.
    std::string LiveOn() {
        // The evening is 18 hours after the start on the first day and 42 on the second. If play
        // has already run past it, the clock isn't moved and lived keeps the later time.
        const double evening = (today * 24.0 + 18) * hour;
        server.Advance(std::max(0.0, evening - lived));
        lived = std::max(lived, evening);
        // The day before ended with Cut, so the game is started again before anything is asked.
        if (today > 0) game.StartAnew();
        TakeWeek();
        LookAround();
        const int before = book.Matches();
        // The menus come again after each match, so the last look of the day already knows its
        // results. A match that can't be paid ends the day early.
        for (int i = 0; i < habits.matches && Play(); i++) LookAround();
        game.Cut();
        today++;
        std::puts(book.EndDay().c_str());
        return book.Matches() == before ? "no match could be paid on day " + std::to_string(today) : "";
    }
    std::string Summary() const { return book.Summary(); }

private:
    int Owned(int product) const { return game.Stored().Owned(product); }
    int Level() const { return game.Stored().state.user_level; }
    // Moves the server's clock and lived together and lets the game catch up; moving only one
    // would shift the evenings.
    void Pass(double seconds) {
        server.Advance(seconds);
        lived += seconds;
        game.Tick(server.Now());
    }

    /// Asks the server, and gives what its answer holds.
    template <req::type_enum question, req::type_enum answer>
    const typename golf::ContentOf<answer>::Type& Get(typename golf::ContentOf<question>::Type content) {
        // Gives a reference into the answer's content; callers copy what they need from it before
        // they ask again.
        return *(Ask(golf::Message<question>(std::move(content)), answer).*golf::ContentOf<answer>::field);
    }

    // Matches

    int StrokesOf(std::uint32_t id, int hole) {
        // Drawn once for each player and hole and then remembered, so the game and TellOfHole hear
        // the same number. The 0 stored here is replaced below before it is given to anybody.
        const auto [known, isNew] = strokes.try_emplace({id, hole}, 0);
        if (!isNew) return known->second;
        const auto& holes = game.match.holes_sequence;
        // Holes past the end of the sequence take the par of the last one: with three holes, index
        // 3 reads index 2. The sequence must not be empty.
        const int par = ParOfHole(server.sheets, holes[std::min(static_cast<size_t>(hole), holes.size() - 1)]);
        const double besidePar =
            id == game.Id() ? std::normal_distribution(habits.BesidePar(book.Matches()), 1.1)(random) : BotBesidePar(id);
        // Nobody needs less than one stroke: par 3 with -2.6 rounds to 0 and becomes 1.
        return known->second = std::max(1, par + static_cast<int>(std::lround(besidePar)));
    }
    int BotBesidePar(std::uint32_t id) {
        static constexpr const char* levels[] = {"tutorial", "very_easy", "easy",       "medium",
                                                 "hard",     "very_hard", "ultra_hard", "impossible"};
        static constexpr const char* rates[] = {"Minus3ParRate", "Minus2ParRate", "Minus1ParRate", "Minus0ParRate",
                                                "Plus1ParRate",  "Plus2ParRate",  "Plus3ParRate"};
        // The bot's level is taken from the last change_ownership message about it and is an index
        // into levels, so their order matters. Without such a message it stays at the first.
        size_t level = 0;
        for (const req& message : game.heard)
            if (message.type == req::change_ownership && message.change_ownership_data->match_id == static_cast<int>(id))
                level = static_cast<size_t>(message.change_ownership_data->level);
        const Sheets::Row* row = server.sheets.Find("newCoefficients", "Difficulty", levels[level]);
        std::vector<double> weights;
        for (const char* rate : rates) weights.push_back(std::atof(row->Text(rate).c_str()));
        const bool misses = std::bernoulli_distribution(0.1)(random);  // as measured
        // The draw gives 0 to 6, and taking off 3 makes it -3 to 3 beside par, in the order of
        // rates. One time in ten a stroke is added, so 4 is possible too.
        return std::discrete_distribution<int>(weights.begin(), weights.end())(random) - 3 + misses;
    }

    bool Play() {
        const std::optional<Tier> tier = TierToPlay(server.sheets, game.Stored());
        if (!tier) return false;
        // Both must be emptied before queueing: old strokes would be used again for the same
        // player and hole, and an old update_user_stats would make the match look finished at
        // once.
        strokes.clear();
        game.heard.clear();
        // Remembered from before the match, as the fee and the gained levels are worked out from
        // the difference afterwards.
        const int level = Level(), coins = Owned(Player::Coins);
        game.Queue(tier->id);
        const double began = server.Now();
        const bool hasEnded = PlayUntil(*this, {&game}, [&] { return game.Count(req::update_user_stats) > 0; });
        // The match moves the clock without Pass, so its time is added here.
        lived += server.Now() - began;
        Expect(hasEnded, "a match doesn't end");
        const golf::update_user_stats results = *game.Last(req::update_user_stats)->update_user_stats_data;
        const int place = std::ranges::find(results.rank, game.Id(), &golf::rank_data::match_id)->position;
        book.AddMatch(place <= std::ssize(tier->prizes));
        // Places count from 1: with prizes of 200 and 50, the second place wins 50 and the third
        // nothing.
        const int won = place <= std::ssize(tier->prizes) ? tier->prizes[static_cast<size_t>(place) - 1] : 0;
        // The fee is what the balance doesn't explain: 1000 coins before, 200 won and 1100 after
        // make 100. Entry without coins gives 0 and sends no spending event.
        if (const int fee = coins + won - Owned(Player::Coins); fee > 0) Spend(fee);
        for (int hole = 0; hole < std::ssize(game.match.holes_sequence); hole++) TellOfHole(hole);
        GameEventsSystem::TriggerGameEvent<match_end_evt>({{"rankPos", place}, {"winnings", won}});
        if (Level() > level) GameEventsSystem::TriggerGameEvent<level_up_evt>({{"step", Level() - level}, {"level", Level()}});
        return true;
    }
    void TellOfHole(int hole) {
        const int own = StrokesOf(game.Id(), hole), par = ParOfHole(server.sheets, game.match.holes_sequence[static_cast<size_t>(hole)]);
        // A tie isn't first: another player with as few strokes rules it out. Only players whose
        // strokes have been asked for are in the map and can do so.
        const bool isFirst = std::ranges::none_of(
            strokes, [&](const auto& one) { return one.first.second == hole && one.first.first != game.Id() && one.second <= own; });
        // Strokes are mere numbers here, so details such as distance, bank shots and sand are
        // drawn by chance, as 1 or 0. A long shot thus comes on about 15 of 100 holes.
        const auto chance = [&](double share) { return static_cast<int>(std::bernoulli_distribution(share)(random)); };
        GameEventsSystem::TriggerGameEvent<hole_evt>({{"firstInHole", static_cast<int>(isFirst)},
                                                      {"shotDist", chance(0.15) * 10},
                                                      {"par", par},
                                                      {"shots", own},
                                                      {"bankShot", chance(0.2)}});
        ZOGameEvents::GameEventTriggerData shot;
        shot.AddData("terrain", chance(0.15) ? "Sand" : "Grass");
        GameEventsSystem::TriggerGameEvent<shot_evt>(std::move(shot));
    }
    static void Spend(int coins) {
        GameEventsSystem::TriggerGameEvent<currency_transaction_evt>({{"spending", 1}, {"isHardCurrency", 0}, {"amount", coins}});
    }

    // The menus: what waits is taken, and what can be had is bought

    void LookAround() {
        // The order matters. Missions come before boxes, upgrades and purchases, so one that is
        // completed by those is claimed in the next round. Clubs are upgraded before the shop gets
        // the coins, and the book looks last to see all of it.
        Pass(5);
        TakeSeason();
        TakeMissions();
        TakeFreeThings();
        TakeBoxes();
        TakeCollections();
        UpgradeClubs();
        BuyThings();
        server.Run([&] { book.LookAt(server, game.Stored()); });
    }

    void TakeWeek() {
        if (!game.state.leaderboard_result_data) return;
        for (const golf::leaderboard_result& board : game.state.leaderboard_result_data->leaderboards)
            if (board.type == golf::leaderboard_result::league_t && board.rank > 0)
                book.Tell("place " + std::to_string(board.rank) + " of the league");
    }

    void TakeSeason() {
        const req& told = Ask(PlayedMatch::Message(req::get_season_pass_request), req::get_season_pass_response);
        // Copied, as the claims below bring further answers.
        const golf::get_season_pass_response answer = *told.get_season_pass_response_data;
        if (told.claim_season_pass_prize_response_data) book.Tell("prizes that were left in the season");
        const bool isOpen = answer.status == golf::get_season_pass_response::success;
        // Without an open season this is empty, and then Ranks gives no rows, so the loop below
        // never reads through it.
        season = isOpen ? std::optional(answer.seasons[0]) : std::nullopt;
        for (const Sheets::Row* rank : Ranks()) {
            const auto number = static_cast<std::uint32_t>(rank->Number("rank"));
            const bool isClaimed =
                std::ranges::find(season->claimed_prizes, number, &golf::season_pass_prize::rank) != season->claimed_prizes.end();
            // Skips ranks that are already claimed or not yet reached. The claimed list isn't
            // refreshed in the loop; a prize taken now shows up in the next answer.
            if (isClaimed || season->season_points < static_cast<std::uint64_t>(rank->Number("points"))) continue;
            const auto given = Get<req::claim_season_pass_prize_request, req::claim_season_pass_prize_response>(
                {.prize = golf::season_pass_prize{.type = golf::season_pass_prize::free, .rank = number}});
            Expect(given.status == golf::claim_season_pass_prize_response::success, "an earned prize of the season was refused");
            if (!given.items_won.empty()) OpenedBox();
        }
    }
    // The rows of the present season, as pointers into the sheets; none without a season or when
    // its id isn't found.
    std::vector<const Sheets::Row*> Ranks() const {
        std::vector<const Sheets::Row*> ranks;
        const Sheets::Row* row = season ? server.sheets.Find("seasons", "id", season->id) : nullptr;
        for (const Sheets::Row& rank : server.sheets.Rows("seasonRankAdvanced"))
            if (row && rank.Text("seasonRankId") == row->Text("seasonRankId")) ranks.push_back(&rank);
        return ranks;
    }

    void TakeMissions() {
        const auto status = Ask(PlayedMatch::Message(req::get_missions_request), req::get_missions_response).get_missions_response_data;
        if (!status) return;
        HearOfMissions(*status);
        // Logging in and dressing take no match.
        GameEventsSystem::TriggerGameEvent<login_evt>();
        GameEventsSystem::TriggerGameEvent<item_equip_evt>();
        // Goes through a copy, because Forget takes missions out of the member while the loop
        // runs.
        for (const auto& mission : std::vector(missions)) {
            if (!mission->IsCompleted()) continue;
            ClaimMission(mission->SlotId);
            book.AddMission();
            // Forgotten right after the claim, so that whatever the server puts into this slot
            // next is set up as a new mission, even one with the same id.
            Forget(mission);
        }
        // Comes after the missions, as their prizes bring the points that may just have filled the
        // chest.
        if (chest.IsCompleted()) {
            ClaimMission("big_chest");
            OpenedBox();
        }
        const auto hard =
            std::ranges::find_if(missions, [](const auto& one) { return one->Id() == "holes_in_one" || one->Id() == "sand_shots"; });
        // At most one swap in a round, and only if the server allowed it when the missions were
        // asked for. The new mission isn't set up here; the next HearOfMissions does that.
        if (!status->can_replace || hard == missions.end()) return;
        const auto swapped = Get<req::replace_mission_request, req::replace_mission_response>(
            {.type = golf::replace_mission_request::replace, .slot_id = (*hard)->SlotId});
        Expect(swapped.status == golf::replace_mission_response::success, "the free swap was refused");
        Forget(*hard);
    }
    void ClaimMission(const std::string& slot) {
        const auto given = Get<req::claim_mission_request, req::claim_mission_response>({.slot_id = slot});
        Expect(given.status == golf::claim_mission_response::success, "a completed mission wasn't paid");
        // final_amount is the new total, so it replaces the progress rather than being added to
        // it.
        for (const golf::user_info_update& change : given.prizes)
            if (change.type == golf::user_info_update::big_chest_point) chest.progress = static_cast<std::uint32_t>(change.final_amount);
    }
    void HearOfMissions(const golf::get_missions_response& status) {
        // First drops what the server no longer lists. Slot and id must both match: when a slot
        // gets another mission, the old one goes here and the loop below sets up the new one.
        for (const auto& mission : std::vector(missions)) {
            const auto isSame = [&](const golf::mission& one) { return one.slot_id == mission->SlotId && one.id == mission->Id(); };
            if (std::ranges::none_of(status.missions, isSame)) Forget(mission);
        }
        for (const golf::mission& told : status.missions) {
            // The chest comes in the same list but is no Mission: it listens to no events and only
            // keeps its points and goal.
            if (told.slot_id == "big_chest") {
                chest = {{}, told.current_progression, told.goal};
                continue;
            }
            const auto known = std::ranges::find(missions, told.slot_id, [](const auto& one) { return one->SlotId; });
            if (known != missions.end()) {
                (*known)->Update(told);
                continue;
            }
            // The mission calls Score when it has something to count. The callback holds this
            // object, so the mission mustn't go on listening after it is gone.
            missions.push_back(std::make_shared<Mission>(ConfigOf(told.id), told,
                                                         [this](Mission& mission, std::uint32_t value) { Score(mission, value); }));
            GameEventsSystem::AddGameEventItem(missions.back(), this);
        }
    }
    GolfMissionConfigData ConfigOf(const std::string& id) const {
        GolfMissionConfigData config;
        config.ID = id;
        // A mission can have several rows. Each adds one entry to all three lists, so the same
        // index belongs to the same row.
        for (const char* sheet : {"dailyMissions", "dailyMissionsAdditional"})
            for (const Sheets::Row& row : server.sheets.Rows(sheet)) {
                if (row.Text("missionId") != id) continue;
                config.gameEvent.push_back(row.Text("gameEvent"));
                config.gameEventCondition.push_back(row.Text("gameEventCondition"));
                config.gameEventAction.push_back(row.Text("action"));
            }
        return config;
    }
    void Score(Mission& mission, std::uint32_t value) {
        // The mission is told before the question and again after the answer, with true if the
        // answer holds no mission. The server's count then replaces its own.
        mission.OnAsked(value);
        const auto counted = Get<req::score_mission_request, req::score_mission_response>({.slot_id = mission.SlotId, .value = value});
        mission.OnAnswered(!counted.mission);
        if (counted.mission) mission.Update(*counted.mission);
    }
    // Taken by value on purpose: the argument may be an element of missions itself, which
    // std::erase could overwrite while it still compares with it.
    void Forget(std::shared_ptr<Mission> mission) {
        GameEventsSystem::RemoveGameEventItem(mission, this);
        std::erase(missions, mission);
    }

    static void OpenedBox() { GameEventsSystem::TriggerGameEvent<open_chest_evt>(); }
    void TakeFreeThings() {
        // Asked for in every round without checking whether a bonus is due; only an answer with
        // items counts as an opened box.
        for (const auto type : {golf::collect_free_bonus_request::coins, golf::collect_free_bonus_request::chest}) {
            const auto next = Get<req::collect_free_bonus_request, req::collect_free_bonus_response>({.type = type}).next_bonus;
            if (next && !next->items_won.empty()) OpenedBox();
        }
    }
    void TakeBoxes() {
        // Opens all slots before starting any, so the second loop works on what is left. Slots
        // that give nothing are passed over.
        for (int slot = 1; slot <= 4; slot++) {
            const auto opened = Get<req::open_timed_bag_for_slot_request, req::open_timed_bag_for_slot_response>({.slot = slot});
            if (!opened.items_won.empty()) OpenedBox();
        }
        for (int slot = 1; slot <= 4; slot++)
            Get<req::start_timed_bag_for_slot_request, req::start_timed_bag_for_slot_response>({.slot = slot});
    }
    void TakeCollections() {
        const auto told =
            Ask(PlayedMatch::Message(req::get_collections_request), req::get_collections_response).get_collections_response_data;
        if (!told->collections_state) return;
        for (const std::uint32_t tier : std::vector(told->collections_state->unclaimed_milestones_ids)) {
            Get<req::claim_collections_request, req::claim_collections_response>({.milestone_id = tier});
        }
    }
    void UpgradeClubs() {
        for (const Sheets::Row& club : server.sheets.Rows("club")) {
            const int id = club.Number("id"), coins = Owned(Player::Coins);
            const std::vector<int> cards = club.Numbers("maxValuePerLevel");
            // The owned amount of a club is its level, 0 if he hasn't got it, and cards[level] is
            // what the next one needs. With 0, 2, 5 and 10 in the list, level 2 needs 5 cards. The
            // test against the size has to come before that access.
            const auto level = static_cast<size_t>(Owned(id));
            if (level == 0 || level >= cards.size() || Owned(club.Number("quantityId")) < cards[level] ||
                coins < 4 * DearestFee(server.sheets, game.Stored()))
                continue;
            const auto upgraded = Get<req::upgrade_product, req::upgrade_product_result>({.id = id, .quantity = 1});
            if (upgraded.result != golf::upgrade_product_result::success) continue;
            GameEventsSystem::TriggerGameEvent<item_upgrade_evt>({{"isClub", 1}});
            // The price isn't known here, so the missing coins tell it. They are read anew for
            // each club, as the one before may have cost some.
            if (Owned(Player::Coins) < coins) Spend(coins - Owned(Player::Coins));
        }
    }
    bool Buy(const std::string& product, bool isDeal) {
        const int coins = Owned(Player::Coins);
        const auto result =
            Get<req::purchase_product_request, req::purchase_product_response>({.purchase_id = product, .quantity = 1, .is_deal = isDeal})
                .result;
        // Only a loss of coins is told as spending; a purchase paid in another way sends no event.
        if (Owned(Player::Coins) < coins) Spend(coins - Owned(Player::Coins));
        return result == golf::purchase_product_result::success;
    }
    void BuyThings() {
        constexpr int plenty = 12, dearest = 600;  // matches that can be paid, and coins for cards
        const bool hasDailyOffers = Level() >= server.sheets.First("generalList").Number("minLevelGroupShopRevampType");
        // With the daily offers open, the second is tried only when the first is refused. False
        // means that nothing could be bought, which ends the loop below.
        const auto buyCards = [&] {
            return hasDailyOffers ? Buy("deal_club_cards", false) || Buy("daily_deal", false) : Buy("deal_common", true);
        };
        // With a dearest fee of 100 he buys while he has more than 1800 coins, so cards for up to
        // 600 still leave him 12 matches.
        while (Owned(Player::Coins) > plenty * DearestFee(server.sheets, game.Stored()) + dearest && buyCards()) {
        }
        if (Level() >= 3 && Owned(Player::Coins) > 500) Buy("piggy_bank", false);
        while (Owned(Player::Cash) >= 100 && Buy("bag_common", false)) {
            Get<req::bag_request, req::bag_response>({.type = golf::bag_request::common});
            OpenedBox();
        }
    }

    const Habits& habits;
    // The fixed seed makes the draws repeat from run to run, so tables from before and after a
    // change of prices can be compared.
    std::mt19937 random{7};
    TestWorld world;  // of the missions
    std::map<std::pair<std::uint32_t, int>, int> strokes;
    std::vector<std::shared_ptr<Mission>> missions;
    ZOMissions::BigPrizeStatus chest;
    std::optional<golf::season_state> season;
    // Seconds on the server's clock since the start, matches included.
    double lived = 0;
    int today = 0;
    DayBook book;
};

}  // namespace

int main(int count, char** words) {
    const int days = count > 1 ? std::atoi(words[1]) : 26;
    bool isWell = true;
    for (const Habits& habits : People) {
        if (count > 2 && habits.name != std::string(words[2])) continue;
        std::printf("%s\n", DayBook::Head(habits).c_str());
        // Made anew for each player and destroyed before the next begins, so no mission of the one
        // listens to the events of the other.
        Life life(habits);
        for (int day = 0; day < days; day++)
            if (const std::string fault = life.LiveOn(); !fault.empty()) {
                // Goes to stderr to keep the table whole; the days go on after it.
                std::fprintf(stderr, "%s: %s\n", habits.name, fault.c_str());
                isWell = false;
            }
        std::printf("\n%s\n", life.Summary().c_str());
    }
    // Failures recorded by GoogleTest don't show in what LiveOn returns, so they are asked for
    // separately.
    return isWell && !testing::UnitTest::GetInstance()->Failed() ? 0 : 1;
}
