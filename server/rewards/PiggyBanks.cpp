#include "server/rewards/PiggyBanks.h"

#include <algorithm>

#include "config/player/ProductIdsMapper.h"
#include "protocol/Message.h"
#include "protocol/Settings.h"
#include "server/Client.h"
#include "server/ServerCore.h"
#include "server/SessionPart.h"
#include "server/rewards/Drops.h"
#include "server/rewards/Moments.h"

using golf::piggy;

namespace {
constexpr int product = ProductIdsMapper::PiggyBank;
constexpr int first = 1, forGems = 2, forMoney = 3;  // rows; after the first one the others take turns
constexpr int patience = 24 * 60 * 60;               // seconds; who doesn't pay money gets one for gems
}  // namespace

bool PiggyBanks::IsOpen() const {
    return player.state.user_level >= server.sheets.First("generalList").Number("piggyBankMinLevel", 3);
}

piggy PiggyBanks::Make(int id, int level) const {
    piggy bank{.id = std::to_string(level)};
    const Sheets::Row* row = server.sheets.Find("piggyBanks", "id", std::to_string(id));
    if (!row) return bank;
    bank.goal = static_cast<std::uint32_t>(row->Number("goal"));
    bank.cost = static_cast<std::uint32_t>(row->Number("cost"));
    bank.currency = row->Text("currency");
    bank.product_id = row->Text("product");
    const std::vector<int> products = row->Numbers("rewards"), amounts = row->Numbers("amounts");
    for (size_t i = 0; i < std::min(products.size(), amounts.size()); i++)
        bank.rewards.push_back({static_cast<std::uint32_t>(products[i]), static_cast<std::uint32_t>(amounts[i])});
    return bank;
}

piggy PiggyBanks::Status() {
    if (!player.records.contains(record)) Keep(Make(first, 1));
    piggy bank = player.Recall<piggy>(record);
    const bool isFull = bank.current_progression >= bank.goal;
    if (!isFull || bank.currency != "money" || server.WallClock() < Moments::Of(player, filled) + patience || player.Owned(product) > 0)
        return bank;
    piggy other = Make(forGems, std::stoi(bank.id));
    other.current_progression = std::min(bank.current_progression, other.goal);
    Keep(other);
    return other;
}

// Filling

IN_SESSION_STATE(piggy_bank) {
    state.user_abtests.push_back({.test_id = "piggy_bank", .test_group = "A"});  // everybody has one
    state.piggy_points.clear();
    for (const Sheets::Row& box : server.sheets.Rows("piggyPoints"))
        state.piggy_points.push_back({static_cast<std::uint32_t>(box.Number("id")), static_cast<std::uint32_t>(box.Number("points"))});
}

/// Boxes of every tier count like those of their kind that the sheet names.
int PiggyBanks::PointsOf(int box) const {
    const auto kindOf = [&](int id) {
        const Sheets::Row* timed = server.sheets.Find("timedBagsList", "id", std::to_string(id));
        return timed ? timed->Text("category") : std::to_string(id);
    };
    for (const Sheets::Row& known : server.sheets.Rows("piggyPoints"))
        if (kindOf(known.Number("id")) == kindOf(box)) return known.Number("points");
    return 0;
}

void PiggyBanks::OnBoxOpened(Client& client, int box) {
    PiggyBanks self(client.server, client.player);
    const int points = self.PointsOf(box);
    if (!self.IsOpen() || points == 0) return;
    piggy bank = self.Status();
    if (bank.current_progression >= bank.goal) return;
    bank.current_progression = std::min(bank.current_progression + static_cast<std::uint32_t>(points), bank.goal);
    if (bank.current_progression == bank.goal) Moments::Set(client.player, filled, client.server.WallClock());
    self.Keep(bank);
    golf::req message = golf::Message(golf::req::update_piggy_status);
    message.update_piggy_status_data.Make().current_progression = bank.current_progression;
    client.Send(std::move(message));
}

// Opening

bool PiggyBanks::IsSoldAs(const std::string& id) const {
    const Sheets::Row* row = server.sheets.Find("purchasesList", "id", id);
    return row && row->Text("productType") == "type_piggy_bank" && row->Text("purchaseType") != "inapp_purchase";
}

void PiggyBanks::Open(Client& client) {
    client.Send(golf::Message<golf::req::claim_piggy_response>(Claim()));
}

golf::purchase_product_result PiggyBanks::Buy(const std::string& id) {
    using Result = golf::purchase_product_result;
    Result answer{.purchase_id = id, .result = Result::invalid_purchase};
    const piggy bank = Status();
    if (!IsOpen() || bank.product_id != id || bank.currency == "money" || bank.current_progression < bank.goal || player.Owned(product) > 0)
        return answer;
    const int currency = bank.currency == "cash" ? Player::Cash : Player::Coins, price = static_cast<int>(bank.cost);
    answer.result = Result::insufficent_funds;
    if (player.Owned(currency) < price) return answer;
    answer.result = Result::success;
    player.Give(currency, -price);
    player.Give(product, 1);
    answer.product_updates = {player.News(currency, -price), player.News(product, 1)};
    return answer;
}

golf::claim_piggy_response PiggyBanks::Claim() {
    using Answer = golf::claim_piggy_response;
    const piggy bank = Status();
    if (player.Owned(product) < 1) return {.status = Answer::failure};
    player.Give(product, -1);
    Answer answer{.status = Answer::success};
    for (const golf::piggy_reward& reward : bank.rewards)
        answer.items_won.push_back(
            Drops::Draw(server.sheets, player, server.random, static_cast<int>(reward.product_id), static_cast<int>(reward.amount)));
    Drops::Give(player, answer.items_won, server.sheets);
    const int level = std::stoi(bank.id) + 1;
    Keep(Make(level % 2 == 0 ? forGems : forMoney, level));
    answer.next_piggy_bank = Status();
    return answer;
}
