#include "server/match/Rounds.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "server/Client.h"
#include "server/Profile.h"
#include "server/ServerCore.h"
#include "server/match/Round.h"
#include "server/rewards/Progress.h"

namespace {
constexpr double TickLength = 0.1;  // seconds
}

Rounds::Rounds(ServerCore& server) : server(server) {}
Rounds::~Rounds() = default;

bool Rounds::Enter(Client& client, const golf::enter_game_queue_request& wish) {
    Dequeue(client);
    if (Round* running = Of(client)) running->OnGone(client, golf::quit_game::requested);

    std::optional<Tier> tier = Tier::Find(server.sheets, wish.tier_id);
    const Player& player = client.player;
    if (!tier || tier->levelNeeded > player.state.user_level) return false;
    if (!Progress::CanPay(player, *tier)) return false;
    if (tier->DrawHoles(server.sheets, player.state.user_level, server.random).empty()) return false;

    queue.push_back({.client = &client,
                     .tier = wish.tier_id,
                     .since = server.Now(),
                     .isFirstMatch = Profile::MatchesPlayed(player) == 0,
                     .withShootout = wish.with_shootout,
                     .player = wish.player_customization.OrDefault()});
    if (!isTicking) Tick();
    return true;
}

bool Rounds::Leave(Client& client) {
    if (Dequeue(client)) return true;
    Round* made = Of(client);
    if (!made || !made->IsLoading()) return false;
    made->OnGone(client, golf::quit_game::requested);
    return true;
}

bool Rounds::Dequeue(const Client& client) {
    return std::erase_if(queue, [&](const Wish& wish) { return wish.client == &client; }) > 0;
}

Round* Rounds::Of(const Client& client) const {
    auto found = std::ranges::find_if(rounds, [&](const auto& round) { return round->Has(client); });
    return found == rounds.end() ? nullptr : found->get();
}

void Rounds::OnLinkLost(Client& client) {
    Dequeue(client);
    if (Round* round = Of(client)) round->OnLinkLost(client);
}

bool Rounds::OnStartMissed(Client& client) {
    Round* round = Of(client);
    if (round) round->OnGone(client, golf::quit_game::disconnected);
    return round != nullptr;
}

void Rounds::OnReturn(Client& client) {
    if (Round* round = Of(client)) round->OnReturn(client);
}

void Rounds::OnFreshLogin(Client& client) {
    Dequeue(client);
    if (Round* round = Of(client)) round->OnGone(client, golf::quit_game::crash);
}

/// The first of a tier decides when its time is up; a full table doesn't wait. Whoever plays for the first time plays against bots.
void Rounds::BeginWhereTimeIsUp() {
    for (size_t i = 0; i < queue.size();) {
        const Wish& first = queue[i];
        const double wait = first.isFirstMatch ? server.times.waitForFirstMatch : server.times.waitForPeople;
        const auto together = std::ranges::count_if(queue, [&](const Wish& wish) { return wish.tier == first.tier && !wish.isFirstMatch; });
        const std::optional<Tier> tier = Tier::Find(server.sheets, first.tier);
        const bool isFull = !first.isFirstMatch && together >= tier->seats;
        if (isFull || server.Now() - first.since >= wait) {
            Begin(static_cast<int>(i));
            i = 0;
        } else {
            i++;
        }
    }
}

void Rounds::Begin(int place) {
    const Wish first = queue[static_cast<size_t>(place)];
    const Tier tier = *Tier::Find(server.sheets, first.tier);
    std::vector<Round::Guest> guests;
    bool withShootout = true;
    for (const Wish& wish : queue) {
        bool isAsked = first.isFirstMatch ? wish.client == first.client : wish.tier == first.tier && !wish.isFirstMatch;
        if (!isAsked || guests.size() == static_cast<size_t>(tier.seats)) continue;
        guests.push_back({wish.client, wish.player});
        withShootout = withShootout && wish.withShootout;
    }
    for (const Round::Guest& guest : guests) Dequeue(*guest.client);
    rounds.push_back(
        std::make_shared<Round>(server, tier, guests, Round::Terms{.isFirstMatch = first.isFirstMatch, .withShootout = withShootout}));
    rounds.back()->Announce();
}

void Rounds::BeginAmongFriends(const Tier& tier, const std::vector<Client*>& people, const std::vector<std::string>& cast,
                               const std::string& room) {
    std::vector<Round::Guest> guests;
    for (Client* client : people) {
        Dequeue(*client);
        if (Round* running = Of(*client)) running->OnGone(*client, golf::quit_game::requested);
        guests.push_back({client, {}});
    }
    rounds.push_back(std::make_shared<Round>(server, tier, guests, Round::Terms{.room = room, .cast = cast}));
    rounds.back()->Announce();
    if (!std::exchange(isTicking, true)) Tick();
}

bool Rounds::IsPlaying(const std::string& userId) const {
    return std::ranges::any_of(rounds, [&](const auto& round) { return round->IsPlaying(userId); });
}

void Rounds::Tick() {
    BeginWhereTimeIsUp();
    for (const auto& round : std::vector(rounds)) round->Tick();
    std::erase_if(rounds, [](const auto& round) { return round->IsOver(); });
    isTicking = !queue.empty() || !rounds.empty();
    if (isTicking) server.Later(TickLength, [this] { Tick(); });
}
