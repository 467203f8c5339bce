// A tie for a place that pays is played off: one shot each, the nearest to the flag wins.
#include <algorithm>
#include <cmath>
#include <span>

#include "protocol/MatchValues.h"
#include "protocol/Message.h"
#include "server/Client.h"
#include "server/ServerCore.h"
#include "server/match/Round.h"

using golf::req;

namespace {
constexpr double FarthestFromFlag = 1000;  // also for a shot that never came
}

/// The first tie for places that pay in which two can shoot, at least one of them a person.
bool Round::FindStakes() {
    const std::vector<const Seat*> order = Order();
    const auto isThere = [this](const Seat* seat) { return IsThere(*seat); };
    const auto canShoot = [this](const Seat* seat) { return IsThere(*seat) || seat->hasRecord; };
    const size_t paid = std::min(tier.prizes.size(), order.size());
    for (size_t first = 0, next = 0; first < paid; first = next) {
        while (next < order.size() && order[next]->Total() == order[first]->Total()) next++;
        const std::span tied(&order[first], next - first);
        if (std::ranges::count_if(tied, isThere) < 1 || std::ranges::count_if(tied, canShoot) < 2) continue;
        for (size_t i = 0; i < tied.size(); i++) {
            Seat& seat = seats[tied[i]->Id() - 1];
            seat.isInShootout = canShoot(&seat);
            seat.shootoutPlace = static_cast<int>(i) + 1;
            stakes.push_back(static_cast<std::uint32_t>(first + i + 1));
        }
        return true;
    }
    return false;
}

bool Round::BeginShootout() {
    if (shootoutHole == 0 || !FindStakes()) return false;
    TellNextHole(shootoutHole, Ranks());  // brings what the last hole cost; nobody moves before the call
    BeginHole();
    phase = Phase::Shootout;
    for (Seat* seat : People())
        if (!seat->isInShootout) SendResults(*seat);

    std::vector<Seat*> group;
    for (Seat& seat : seats)
        if (seat.isInShootout) group.push_back(&seat);
    Seat& host = **std::ranges::find_if(group, [&](Seat* seat) { return IsThere(*seat); });
    int spawn = 0;
    for (Seat* seat : group) {
        seat->player.start_position = ++spawn;
        seat->isRolling = false;
        if (seat->IsBot() && (!seat->driver || !seat->driver->isInShootout)) HandBot(*seat, host);
    }
    for (Seat* seat : group)
        if (!seat->IsBot()) CallToShootout(*seat, group);
    return true;
}

void Round::CallToShootout(Seat& seat, const std::vector<Seat*>& group) {
    req message = golf::Message(req::shootout_starting);
    golf::shootout_starting& starting = message.shootout_starting_data.Make();
    starting.match_id = seat.Id();
    starting.player = seat.player;
    for (const Seat* other : group)
        if (other != &seat) starting.other_players.push_back(other->player);
    starting.countdown = static_cast<std::uint32_t>(std::lround(server.times.shootoutCountdown * 1000));
    starting.stakes = stakes;
    starting.spawn_point_id = seat.player.start_position;
    Send(seat, message);
}

void Round::TellShootout(const req& message, const Client* butNot) {
    for (Seat* seat : People())
        if (seat->isInShootout && seat->client != butNot) Send(*seat, message);
}

void Round::OnShootoutSetup(Client& client, const golf::shootout_setup& setup) {
    Seat* seat = Driven(client, setup.match_id, "a shootout's ball");
    const std::optional<Vector3> position = golf::FromWire(setup.position.OrDefault());
    if (!seat || phase != Phase::Shootout || !seat->isInShootout || !position || !(setup.distance >= 0)) return;
    seat->unplayed = {seat->Id(), std::min(setup.distance, FarthestFromFlag), golf::PositionText(*position)};
}

void Round::OnShootoutShot(Client& client, const golf::shootout_taken& shot) {
    Seat* seat = Driven(client, shot.match_id, "a shootout's shot");
    if (!seat || phase != Phase::Shootout || !seat->isInShootout || seat->hasShot) return;
    if (!golf::FromWire(shot.velocity.OrDefault()) || !golf::FromWire(shot.position.OrDefault())) return;
    seat->hasShot = true;
    req message = golf::Message<req::shootout_taken>(shot);
    TellShootout(message, &client);
}

void Round::OnShootoutEnd(Client& client, const golf::shootout_end& end) {
    Seat* seat = Driven(client, end.match_id, "a shootout's end");
    if (!seat || phase != Phase::Shootout || !seat->isInShootout || seat->distance >= 0) return;
    if (!(end.distance >= 0) || !golf::ParsePositionText(end.position)) return;
    seat->distance = seat->hasShot ? std::min(end.distance, FarthestFromFlag) : FarthestFromFlag;
    seat->shotAt = server.Now();
    req message = golf::Message<req::shootout_end>(end);
    message.shootout_end_data->distance = seat->distance;
    TellShootout(message, &client);
}

void Round::TickShootout() {
    const double passed = server.Now() - phaseSince;
    const bool isAnybodyOut = std::ranges::any_of(seats, [&](const Seat& seat) {
        if (!seat.isInShootout || seat.hasLeft || seat.distance >= 0) return false;
        return !seat.IsBot() || passed < server.times.shootoutCountdown + server.times.waitForRecord || seat.record.hole_id == shootoutHole;
    });
    const bool isBallOnItsWay =
        std::ranges::any_of(seats, [](const Seat& seat) { return !seat.hasLeft && seat.hasShot && seat.distance < 0; });
    if (!isAnybodyOut || IsTimeUp(server.times.toShootout, isBallOnItsWay)) EndShootout();
}

void Round::EndShootout() {
    std::vector<Seat*> group;
    for (Seat& seat : seats)
        if (seat.isInShootout) group.push_back(&seat);
    for (Seat* seat : group) {
        if (seat->distance >= 0 && !seat->hasLeft) continue;
        seat->distance = FarthestFromFlag;
        seat->shotAt = server.Now();
        if (seat->IsUnplayed()) TellShootout(golf::Message<req::shootout_end>(seat->unplayed), seat->client);
    }
    std::ranges::stable_sort(
        group, [](const Seat* a, const Seat* b) { return a->distance != b->distance ? a->distance < b->distance : a->shotAt < b->shotAt; });
    for (size_t i = 0; i < group.size(); i++) group[i]->shootoutPlace = static_cast<int>(i) + 1;
    phase = Phase::Over;

    req message = golf::Message(req::shootout_result);
    message.shootout_result_data.Make().rank = Ranks();
    for (Seat* seat : People())
        if (seat->hasResults) Send(*seat, message);
    Finish();
}
