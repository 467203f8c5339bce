#include "server/match/Round.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/data/Log.h"
#include "protocol/MatchResults.h"
#include "protocol/Message.h"
#include "protocol/Session.h"
#include "server/Client.h"
#include "server/Profile.h"
#include "server/ServerCore.h"
#include "server/match/Bots.h"
#include "server/rewards/Progress.h"

using golf::req;

int Round::Seat::Total() const {
    const auto finished = std::min(strokes.size(), static_cast<size_t>(hole + isDone));
    return std::accumulate(strokes.begin(), strokes.begin() + static_cast<std::ptrdiff_t>(finished), 0);
}

double Round::Seat::Time() const {
    return std::accumulate(times.begin(), times.end(), 0.0);
}

// Who plays

Round::Round(ServerCore& server, Tier played, const std::vector<Guest>& guests, Terms agreed)
    : server(server), tier(std::move(played)), id(PlayerStore::RandomText(8)), terms(std::move(agreed)), phaseSince(server.Now()) {
    int lowestLevel = guests.front().client->player.state.user_level;
    int fewestMatches = Profile::MatchesPlayed(guests.front().client->player);
    for (const Guest& guest : guests) {
        const golf::session_state& state = guest.client->player.state;
        lowestLevel = std::min(lowestLevel, state.user_level);
        fewestMatches = std::min(fewestMatches, Profile::MatchesPlayed(guest.client->player));
        Seat& seat = seats.emplace_back(Seat{.player = guest.player, .client = guest.client});
        seat.player.user_id = state.user_id;
        seat.player.display_name = state.user_display_name;
        seat.player.level = state.user_level;
        seat.player.equipped_items = state.equipped_items;
    }
    std::vector<std::string> ids = terms.cast;
    std::vector<std::string> here;
    for (const Seat& seat : seats) here.push_back(seat.player.user_id);
    while (!IsAmongFriends() && here.size() < static_cast<size_t>(tier.seats)) {
        here.push_back(Bots::Draw(server.sheets, lowestLevel, here, server.random));
        ids.push_back(here.back());
    }
    for (const std::string& one : ids)
        seats.push_back({.player = Bots::Of(server.sheets, one), .level = Bots::DrawLevel(tier, fewestMatches, server.random)});

    // Friends may take somebody along to where he couldn't play alone.
    holes = tier.DrawHoles(server.sheets, std::max(lowestLevel, tier.levelNeeded), server.random);
    constexpr int matchesBeforeMirrors = 3, oneInSoMany = 4;
    for (size_t i = 0; i < holes.size(); i++)
        mirrored.push_back(fewestMatches >= matchesBeforeMirrors && std::uniform_int_distribution(1, oneInSoMany)(server.random) == 1);
    if (terms.withShootout && !tier.isRush && !terms.isFirstMatch) shootoutHole = tier.ShootoutHole(server.sheets);

    std::vector<int> places(seats.size());
    std::iota(places.begin(), places.end(), 1);
    std::ranges::shuffle(places, server.random);
    for (size_t i = 0; i < seats.size(); i++) {
        Seat& seat = seats[i];
        seat.player.id = static_cast<std::uint32_t>(i + 1);
        seat.player.start_position = places[i];
        seat.player.ball_color = -1;
        seat.strokes.assign(holes.size(), 0);
        seat.times.assign(holes.size(), 0);
    }
}

void Round::Announce() {
    req message = golf::Message(req::game_starting);
    golf::game_starting& starting = message.game_starting_data.Make();
    starting.match_id = id;
    double slowest = 0;
    for (const Seat& seat : seats) {
        starting.players.push_back(seat.player);
        if (seat.client) slowest = std::max(slowest, seat.client->roundTrip);
    }
    golf::game_metadata& facts = starting.game_metadata.Make();
    facts.game_type = terms.isFirstMatch ? golf::game_metadata::first_ever_match : golf::game_metadata::normal;
    facts.tier_id = tier.id;
    facts.eligible_for_leaderboard_winnings = !IsAmongFriends();
    facts.room_pid = terms.room;
    starting.holes_sequence = holes;
    starting.environment = tier.environment;
    starting.sudden_death_time = static_cast<int>(std::lround(server.times.suddenDeath));
    starting.max_rtt = static_cast<int>(std::ceil(slowest));
    starting.shootout_hole = static_cast<std::uint32_t>(shootoutHole);
    starting.mirrored_holes = mirrored;
    for (Seat* seat : People()) {
        starting.player_match_id = seat->Id();
        Send(*seat, message);
    }
}

bool Round::IsPlaying(const std::string& userId) const {
    const auto seat = std::ranges::find_if(seats, [&](const Seat& one) { return one.player.user_id == userId; });
    if (seat == seats.end() || phase == Phase::Over || IsOver()) return false;
    return seat->IsBot() ? !tier.isRush || !seat->isDone : !seat->hasLeft && !seat->hasResults;
}

bool Round::Has(const Client& client) const {
    return std::ranges::any_of(seats, [&](const Seat& seat) { return seat.client == &client && !seat.hasLeft; });
}

Round::Seat* Round::SeatOf(const Client& client) {
    auto found = std::ranges::find_if(seats, [&](const Seat& seat) { return seat.client == &client && !seat.hasLeft; });
    return found == seats.end() ? nullptr : &*found;
}

Round::Seat* Round::Driven(Client& client, std::uint32_t participant, const char* what) {
    Seat* sender = SeatOf(client);
    Seat* seat = participant >= 1 && participant <= seats.size() ? &seats[participant - 1] : nullptr;
    if (sender && seat && !seat->hasLeft && (seat == sender || (seat->IsBot() && seat->driver == sender))) return seat;
    Log::Debug("practice server: {} of {} about participant {}, whom it doesn't play", what, client.player.Id(), participant);
    return nullptr;
}

std::vector<Round::Seat*> Round::People() {
    std::vector<Seat*> people;
    for (Seat& seat : seats)
        if (seat.client && !seat.hasLeft) people.push_back(&seat);
    return people;
}

bool Round::IsThere(const Seat& seat) const {
    return seat.client && !seat.hasLeft && !seat.isMinimized && seat.client->IsThere();
}

/// One person alone plays on without a link, bots included, and tells everything afterwards: nothing may happen before that.
bool Round::IsHeld() {
    const std::vector<Seat*> people = People();
    if (people.size() == 1 && !IsThere(*people.front())) {
        heldUntil = server.Now() + server.times.afterReturn;
        return true;
    }
    return server.Now() < heldUntil;
}

bool Round::IsOver() const {
    return std::ranges::none_of(seats, [](const Seat& seat) { return seat.client && !seat.hasLeft; });
}

// What is said

void Round::Send(Seat& seat, req message) {
    if (seat.client && !seat.hasLeft) seat.client->Send(std::move(message));
}

void Round::Tell(const req& message, const Seat* butNot) {
    for (Seat* seat : People())
        if (seat != butNot) Send(*seat, message);
}

// The start

void Round::OnReady(Client& client) {
    if (Seat* seat = SeatOf(client)) seat->isReady = true;
}

void Round::TurnAway(Seat& seat) {
    req message = golf::Message<req::game_ended>({.type = golf::game_ended::timeout});
    Send(seat, message);
    Close(seat, golf::quit_game::no_reply);
}

void Round::Start() {
    for (Seat* seat : People())
        if (!IsAmongFriends() && !Progress::CanPay(seat->client->player, tier)) TurnAway(*seat);
    if (IsOver()) return;
    phase = Phase::Playing;
    startedAt = phaseSince = server.Now();
    for (Seat* seat : People()) {
        seat->client->matchStart = startedAt;
        if (IsAmongFriends())
            Progress::PlayFree(seat->client->player);
        else
            seat->usedTicket = Progress::Charge(seat->client->player, tier);
        server.Save(*seat->client);
    }
    HandBotsOver();
    req message = golf::Message<req::game_started>(
        {.countdown = static_cast<int>(std::lround(server.times.countdown * 1000)), .slow_countdown_active = terms.isFirstMatch});
    Tell(message);
    BeginHole();
}

void Round::Tick() {
    if (IsOver()) return;
    CheckPeople();
    const double now = server.Now();
    if (phase == Phase::Loading) {
        const std::vector<Seat*> people = People();
        const bool isLate = now - phaseSince >= server.times.waitForReady;
        const bool areAllReady = std::ranges::all_of(people, &Seat::isReady);
        if (isLate && !areAllReady) {
            for (Seat* seat : people)
                if (!seat->isReady) TurnAway(*seat);
        } else if (areAllReady && !people.empty() && now - phaseSince >= server.times.showOpponents) {
            Start();
        }
        return;
    }
    if (IsHeld()) return;
    switch (phase) {
        case Phase::Playing: tier.isRush ? TickRush() : TickHole(); break;
        case Phase::AfterHole:
            if (now - phaseSince >= server.times.afterHole) GoOn();
            break;
        case Phase::Shootout: TickShootout(); break;
        case Phase::Loading:
        case Phase::Over: break;
    }
}

// People who go and come back

void Round::CheckPeople() {
    const double now = server.Now();
    for (Seat* seat : People()) {
        if (IsThere(*seat)) {
            seat->awaySince = -1;
            continue;
        }
        if (seat->awaySince < 0) seat->awaySince = now;
        const double limit = seat->isMinimized ? server.times.minimized : server.times.away;
        if (now - seat->awaySince >= limit) Close(*seat, seat->isMinimized ? golf::quit_game::minimized : golf::quit_game::disconnected);
    }
    if (phase != Phase::Loading && phase != Phase::Over) HandBotsOver();
}

/// One person drives all bots: the first one who is there. When it goes, somebody else goes on, if there is anybody.
void Round::HandBotsOver() {
    const double now = server.Now();
    auto next = std::ranges::find_if(seats, [&](const Seat& seat) { return IsThere(seat); });
    for (Seat& bot : seats) {
        if (!bot.IsBot() || (tier.isRush && bot.isDone)) continue;
        const bool isDriven = bot.driver && IsThere(*bot.driver);
        if (isDriven && bot.drivenUntil < 0) continue;
        if (!isDriven && bot.driver && bot.drivenUntil < 0) bot.drivenUntil = bot.driver->awaySince >= 0 ? bot.driver->awaySince : now;
        if (next == seats.end()) continue;
        const bool hasWaited = !bot.driver || bot.driver->hasLeft || isDriven || now - bot.drivenUntil >= server.times.handOver;
        if (hasWaited) HandBot(bot, *next);
    }
}

void Round::HandBot(Seat& bot, Seat& driver) {
    req message = golf::Message(req::change_ownership);
    golf::ownership_info& info = message.change_ownership_data.Make();
    info.match_id = static_cast<std::int32_t>(bot.Id());
    info.display_name = bot.player.display_name;
    info.level = bot.level;
    if (bot.drivenUntil >= 0) info.delta_time = static_cast<std::int32_t>((server.Now() - bot.drivenUntil) * 1000);
    const int hole = phase == Phase::Shootout                    ? shootoutHole
                     : bot.hole < static_cast<int>(holes.size()) ? holes[static_cast<size_t>(bot.hole)]
                                                                 : 0;
    if (bot.hasRecord && bot.record.hole_id == hole) {
        info.hole_id = bot.record.hole_id;
        info.record_id = bot.record.record_id;
        info.dbType = static_cast<golf::ownership_info::level_type>(bot.record.dbType);
    }
    bot.driver = &driver;
    bot.drivenUntil = -1;
    Send(driver, message);
}

void Round::OnLinkLost(Client& client) {
    Seat* seat = SeatOf(client);
    if (!seat) return;
    if (phase == Phase::Loading) return Close(*seat, golf::quit_game::disconnected);  // the game can't come back into this
    if (seat->hasResults)
        seat->hasLeft = true;
    else
        seat->awaySince = server.Now();
}

/// Where others play along, the game stopped its bots when the link was lost, and again after what it missed: it gets them anew.
void Round::OnReturn(Client& client) {
    Seat* seat = SeatOf(client);
    if (!seat) return;
    if (People().size() == 1 && !seat->isMinimized) {
        for (Seat& bot : seats) bot.drivenUntil = -1;
        return;
    }
    for (Seat& bot : seats)
        if (bot.IsBot() && bot.driver == seat) HandBot(bot, *seat);
}

void Round::OnMinimized(Client& client, bool isMinimized) {
    Seat* seat = SeatOf(client);
    if (!seat || seat->isMinimized == isMinimized) return;
    seat->isMinimized = isMinimized;
    if (isMinimized) {
        seat->awaySince = server.Now();
        for (Seat& bot : seats)
            if (bot.IsBot() && bot.driver == seat) bot.drivenUntil = seat->awaySince;
    }
}

void Round::OnQuit(Client& client) {
    Seat* seat = SeatOf(client);
    if (!seat) return;
    if (!seat->hasResults && phase != Phase::Loading) {
        req message = golf::Message(req::game_ended);
        golf::game_ended& ended = message.game_ended_data.Make();
        ended.type = golf::game_ended::quit_requested;
        if (seat->usedTicket) ended.progression_updates.push_back(Progress::TicketUsed(client.player, tier));
        Send(*seat, message);
    }
    OnGone(client, seat->isInShootout ? golf::quit_game::rage_quit_shootout : golf::quit_game::requested);
    Progress::Leave(client.player);
}

void Round::OnGone(Client& client, golf::quit_game::quit_reason_enum reason) {
    Seat* seat = SeatOf(client);
    if (!seat) return;
    if (seat->hasResults) {
        seat->hasLeft = true;
        HandBotsOver();
        return;
    }
    Close(*seat, reason);
}

/// The others see it go. A match that was under way counts as lost; one whose start the player never heard of costs nothing.
void Round::Close(Seat& seat, golf::quit_game::quit_reason_enum reason) {
    Client& client = *seat.client;
    if (!seat.hasResults) {
        const bool hasMissedStart = reason != golf::quit_game::requested && client.MayHaveMissed(req::game_started);
        client.ForgetMatch();
        if (phase != Phase::Loading && hasMissedStart)
            Progress::Leave(client.player);
        else if (phase != Phase::Loading)
            CountAsLost(seat, reason);
        server.Save(client);
    }
    seat.hasLeft = true;

    req message = golf::Message<req::quit_game>({.match_id = seat.Id(), .reason = reason});
    Tell(message);
    if (phase == Phase::Playing || phase == Phase::AfterHole || phase == Phase::Shootout) HandBotsOver();
}

void Round::CountAsLost(Seat& seat, golf::quit_game::quit_reason_enum reason) {
    Player& player = seat.client->player;
    if (!IsAmongFriends()) Progress::Count(player, {});
    if (reason != golf::quit_game::disconnected && reason != golf::quit_game::minimized) return;

    // Who comes back in the same run of the game finds this instead of a match that has gone on.
    Send(seat, golf::Message<req::quit_game>({.match_id = seat.Id(), .reason = reason}));
    req message = golf::Message(req::update_user_stats);
    golf::update_user_stats& results = message.update_user_stats_data.Make();
    results.rank = Ranks();
    std::erase_if(results.rank, [&](const golf::rank_data& row) { return row.match_id == seat.Id(); });
    for (int place = 0; auto& row : results.rank) row.position = ++place;
    results.rank.push_back({.match_id = seat.Id(), .position = static_cast<int>(results.rank.size()) + 1, .points = seat.Total()});
    if (seat.usedTicket) results.progression_updates.push_back(Progress::TicketUsed(player, tier));
    Send(seat, message);
}
