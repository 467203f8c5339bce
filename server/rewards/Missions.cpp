#include "server/rewards/Missions.h"

#include <algorithm>
#include <array>
#include <random>

#include "config/player/ProductIdsMapper.h"
#include "protocol/Player.h"
#include "protocol/Settings.h"
#include "server/ServerCore.h"
#include "server/SessionPart.h"
#include "server/people/Friends.h"
#include "server/rewards/Drops.h"
#include "server/rewards/Moments.h"

using golf::claim_mission_response;
using golf::mission;
using golf::prize;
using golf::replace_mission_request;
using golf::replace_mission_response;
using golf::score_mission_response;
using Update = golf::user_info_update;

namespace {

constexpr int Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;
constexpr int FirstWait = 10 * Minute, Wait = 4 * Hour;
constexpr std::array FirstMissions = {"log_in", "play_matches", "equip_item"};

constexpr const char* Chest = "big_chest";
constexpr std::uint32_t ChestGoal = 30;
constexpr std::uint32_t ChestBox = 3102;

// Moments
constexpr const char* Next = "missions_next";          // when the next one comes into a free slot
constexpr const char* Replaced = "missions_replaced";  // for nothing
constexpr const char* DealtIn = "missions_dealt_";     // and the slot

bool CountsInEveryMatch(const Sheets::Row& mission) {
    return mission.Number("inEveryMatch") > 0;
}

}  // namespace

IN_SESSION_STATE(missions) {
    const auto isSwitch = [](const golf::abtest_registration& test) { return test.test_id == "daily_missions"; };
    if (std::ranges::none_of(state.user_abtests, isSwitch)) state.user_abtests.push_back({.test_id = "daily_missions", .test_group = "A"});
}

Missions::Missions(ServerCore& server, Player& player)
    : server(server), player(player), held(player.Recall<golf::get_missions_response>(Record)) {
    if (!AreOpen()) return;
    if (held.missions.empty()) DealFirst();
    DealDue();
}

bool Missions::AreOpen() const {
    return player.state.user_level >= server.sheets.First("generalList").Number("missionsMinLevel");
}

golf::Optional<golf::get_missions_response> Missions::Status() {
    if (!AreOpen()) return {};
    RenewUntouched();  // only now: progress names a slot, and the game must know what is in it
    golf::get_missions_response status = held;
    status.can_replace = CanReplace();
    status.secs_to_next_timestamp = SecondsToNext();
    return status;
}

// Dealing

void Missions::DealFirst() {
    SetUpChest(0);
    for (const char* id : FirstMissions) {
        const Sheets::Row* row = server.sheets.Find("dailyMissions", "missionId", id);
        if (const std::string slot = FreeSlot(); row && !slot.empty()) Deal(slot, *row);
    }
    Keep();
}

void Missions::DealDue() {
    std::int64_t next = Moments::Of(player, Next);
    for (std::string slot = FreeSlot(); !slot.empty() && next <= server.WallClock(); slot = FreeSlot()) {
        Deal(slot, Draw());
        Moments::Set(player, Next, next += Wait);
        Keep();
    }
}

void Missions::RenewUntouched() {
    const std::int64_t today = server.WallClock() / Day;
    for (const mission& old : std::vector(held.missions)) {
        const std::int64_t dealt = Moments::Of(player, DealtIn + old.slot_id);
        if (dealt == 0) Moments::Set(player, DealtIn + old.slot_id, server.WallClock());
        if (old.slot_id == Chest || old.current_progression > 0 || dealt == 0 || dealt / Day >= today) continue;
        const Sheets::Row& other = Draw(&old);
        std::erase_if(held.missions, [&](const mission& one) { return one.slot_id == old.slot_id; });
        Deal(old.slot_id, other);
        Keep();
    }
}

mission& Missions::Deal(const std::string& slot, const Sheets::Row& row) {
    Moments::Set(player, DealtIn + slot, server.WallClock());
    const int prizeId = row.Number("prizeId", Player::Coins);
    prize won{.type = prizeId == Player::Coins  ? prize::coins
                      : prizeId == Player::Cash ? prize::cash
                                                : prize::product,
              .amount = static_cast<std::uint32_t>(row.Number("prizeAmount", 1))};
    if (won.type == prize::product) won.product_id = static_cast<std::uint32_t>(prizeId);
    held.missions.push_back({.slot_id = slot,
                             .id = row.Text("missionId"),
                             .goal = static_cast<std::uint32_t>(row.Number("goal", 1)),
                             .prizes = {won},
                             .big_chest_points = static_cast<std::uint32_t>(row.Number("points"))});
    return held.missions.back();
}

/// One that the player hasn't got, and can complete. Simply playing always brings one of them on.
const Sheets::Row& Missions::Draw(const mission* leaving) const {
    std::vector<const Sheets::Row*> possible, inEveryMatch;
    for (const Sheets::Row& row : server.sheets.Rows("dailyMissions")) {
        const std::string id = row.Text("missionId");
        const bool isHeld = std::ranges::find(held.missions, id, &mission::id) != held.missions.end();
        const bool lacksFriends = row.Text("gameEvent") == "gift_evt" && Friends::IdsOf(server, player).empty();
        if (isHeld || lacksFriends) continue;
        possible.push_back(&row);
        if (CountsInEveryMatch(row)) inEveryMatch.push_back(&row);
    }
    const bool hasSuchOne = std::ranges::any_of(held.missions, [&](const mission& one) {
        const Sheets::Row* row = server.sheets.Find("dailyMissions", "missionId", one.id);
        const bool stays = !leaving || one.slot_id != leaving->slot_id;
        return row && stays && CountsInEveryMatch(*row) && one.current_progression < one.goal;
    });
    if (!hasSuchOne && !inEveryMatch.empty()) possible = inEveryMatch;
    Expect(!possible.empty(), "the sheet has too few missions");
    return *possible[std::uniform_int_distribution<size_t>(0, possible.size() - 1)(server.random)];
}

void Missions::SetUpChest(std::uint32_t points) {
    mission chest{.slot_id = Chest, .id = Chest, .current_progression = points, .goal = ChestGoal};
    chest.prizes.push_back({.type = prize::product, .amount = 1, .product_id = ChestBox});
    if (mission* last = Find(Chest))
        *last = chest;
    else
        held.missions.push_back(chest);
}

mission* Missions::Find(const std::string& slot) {
    const auto found = std::ranges::find(held.missions, slot, &mission::slot_id);
    return found == held.missions.end() ? nullptr : &*found;
}

std::string Missions::FreeSlot() const {
    const int slots = server.sheets.First("generalList").Number("maxMissions", 3);
    for (int number = 1; number <= slots; number++) {
        std::string slot = "slot_" + std::to_string(number);
        if (std::ranges::find(held.missions, slot, &mission::slot_id) == held.missions.end()) return slot;
    }
    return {};
}

std::int32_t Missions::SecondsToNext() const {
    if (FreeSlot().empty()) return -1;
    return static_cast<std::int32_t>(std::max<std::int64_t>(0, Moments::Of(player, Next) - server.WallClock()));
}

// What players do

score_mission_response Missions::Score(const std::string& slot, std::uint32_t value) {
    mission* counted = slot == Chest ? nullptr : Find(slot);
    if (!counted) return {.status = score_mission_response::failure};
    counted->current_progression = std::clamp(value, counted->current_progression, counted->goal);
    Keep();
    return {.status = score_mission_response::success, .mission = *counted};
}

bool Missions::CanReplace() const {
    return Moments::Of(player, Replaced) / Day < server.WallClock() / Day;
}

replace_mission_response Missions::Replace(const replace_mission_request& request) {
    const bool isNew = request.type == replace_mission_request::new_;
    mission* old = request.slot_id == Chest ? nullptr : Find(request.slot_id);
    if (isNew ? request.slot_id != FreeSlot() : !old) return {.status = replace_mission_response::failure};

    const int product = isNew ? ProductIdsMapper::MissionGetNew : ProductIdsMapper::MissionReplace;
    if (!isNew && request.purchase_id == 0 && CanReplace())
        Moments::Set(player, Replaced, server.WallClock());
    else if (static_cast<int>(request.purchase_id) == product && player.Owned(product) > 0)
        player.Give(product, -1);
    else
        return {.status = replace_mission_response::not_allowed};

    const Sheets::Row& drawn = Draw(old);
    if (old) held.missions.erase(held.missions.begin() + (old - held.missions.data()));
    replace_mission_response answer{.status = replace_mission_response::success, .mission = Deal(request.slot_id, drawn)};
    Keep();
    return answer;
}

claim_mission_response Missions::Claim(const std::string& slot) {
    const mission* found = Find(slot);
    if (!found || found->current_progression < found->goal) return {.status = claim_mission_response::failure};
    const mission claimed = *found;
    claim_mission_response answer{.status = claim_mission_response::success};
    GivePrizes(claimed, answer);
    if (slot == Chest) {
        SetUpChest(claimed.current_progression - claimed.goal);
    } else {
        if (FreeSlot().empty()) Moments::Set(player, Next, server.WallClock() + (Moments::Of(player, Next) == 0 ? FirstWait : Wait));
        std::erase_if(held.missions, [&](const mission& one) { return one.slot_id == slot; });
        AddPoints(claimed.big_chest_points, answer);
    }
    answer.secs_to_next_timestamp = SecondsToNext();
    Keep();
    return answer;
}

void Missions::GivePrizes(const mission& mission, claim_mission_response& answer) {
    for (const prize& won : mission.prizes) {
        const auto amount = static_cast<std::int32_t>(won.amount);
        if (won.type == prize::product && Drops::IsBox(static_cast<int>(won.product_id))) {
            answer.timed_bag_id = won.product_id;
            answer.items_won = Drops::OfTimedBox(server.sheets, static_cast<int>(won.product_id), player, server.random);
            Drops::Give(player, answer.items_won, server.sheets);
            continue;
        }
        const int product = won.type == prize::coins  ? Player::Coins
                            : won.type == prize::cash ? Player::Cash
                                                      : static_cast<int>(won.product_id);
        Drops::GiveProduct(player, product, amount, server.sheets);
        answer.prizes.push_back(player.News(product, amount));
    }
}

void Missions::AddPoints(std::uint32_t points, claim_mission_response& answer) {
    mission& chest = *Find(Chest);
    chest.current_progression += points;
    answer.prizes.push_back({.type = Update::big_chest_point,
                             .delta_amount = static_cast<std::int32_t>(points),
                             .final_amount = static_cast<std::int32_t>(chest.current_progression)});
}
