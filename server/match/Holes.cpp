// How a match goes from hole to hole: classic ones together, rushes everybody at their own pace.
#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/data/Log.h"
#include "protocol/MatchResults.h"
#include "protocol/MatchValues.h"
#include "protocol/Message.h"
#include "protocol/Rooms.h"
#include "server/Client.h"
#include "server/ServerCore.h"
#include "server/match/Round.h"

using golf::req;

static std::int32_t Milliseconds(double seconds) {
    return static_cast<std::int32_t>(std::lround(seconds * 1000));
}

// What the players tell

void Round::OnShot(Client& client, const golf::shot_taken& shot) {
    Seat* seat = Driven(client, shot.match_id, "a shot");
    if (!seat || phase != Phase::Playing || seat->isDone || static_cast<int>(shot.hole_id) != seat->hole) return;
    if (server.Now() < startedAt + server.times.countdown) return;
    if (!golf::FromWire(shot.position.OrDefault()) || !golf::FromWire(shot.velocity.OrDefault()))
        return Log::Warning("practice server: a shot without sound numbers");
    seat->strokes[static_cast<size_t>(seat->hole)]++;
    seat->isRolling = true;
    req message = golf::Message<req::shot_taken>(shot);
    message.shot_taken_data->rtt = client.roundTrip;
    Tell(message, SeatOf(client));
}

void Round::OnStop(Client& client, const golf::stop_moving& stop) {
    Seat* seat = Driven(client, stop.match_id, "a stop");
    if (!seat || phase == Phase::Loading || phase == Phase::Over) return;
    if (!golf::ParsePositionText(stop.position)) return;
    seat->isRolling = false;
    req message = golf::Message<req::stop_moving>(stop);
    Tell(message, SeatOf(client));
}

void Round::OnRecord(Client& client, const golf::ownership_data& record) {
    Seat* seat = Driven(client, static_cast<std::uint32_t>(record.match_id), "a record");
    if (!seat || !seat->IsBot()) return;
    seat->record = record;
    seat->hasRecord = true;
}

void Round::OnHoleCompleted(Client& client, const golf::hole_completed& hole) {
    Seat* seat = Driven(client, hole.match_id, "a finished hole");
    if (!seat || phase != Phase::Playing || seat->isDone) return;
    const auto place = static_cast<size_t>(seat->hole);
    if (static_cast<int>(hole.hole_id) != holes[place])
        return Log::Debug("practice server: hole {} finished, but {} is played", hole.hole_id, holes[place]);
    if (seat->strokes[place] == 0) return Log::Debug("practice server: hole {} finished without a stroke", hole.hole_id);
    seat->isRolling = false;
    seat->times[place] = server.Now() - (tier.isRush ? startedAt + seat->Time() : holeSince);
    tier.isRush ? CompleteRush(*seat) : CompleteClassic(*seat);
}

/// Whoever drives bots speaks for them, too.
void Round::OnChat(Client& client, const req& message) {
    const golf::chat_message& said = message.chat_message_data.OrDefault();
    std::uint32_t speaker = 0;
    std::from_chars(said.user_id.data(), said.user_id.data() + said.user_id.size(), speaker);
    const Seat* seat = Driven(client, speaker, "a line");
    if (!seat || !client.MayTalk()) return;
    req heard = golf::Message<req::chat_message_notification>({.user_id_from = std::to_string(seat->Id()),
                                                               .message_type = said.message_type,
                                                               .message_category = said.message_category,
                                                               .unique_user_id = seat->player.user_id});
    Tell(heard, SeatOf(client));
}

// Ranks

/// Who is done comes first, then who needed fewer strokes (in a rush: who is farther, and was earlier there).
std::vector<const Round::Seat*> Round::Order() const {
    std::vector<const Seat*> order;
    for (const Seat& seat : seats)
        if (!seat.hasLeft || seat.isInShootout || seat.hasResults) order.push_back(&seat);
    std::ranges::stable_sort(order, [&](const Seat* a, const Seat* b) {
        if (tier.isRush) {
            if (a->isDone != b->isDone) return a->isDone;
            if (a->isDone) return a->finishedAt < b->finishedAt;
            if (a->hole != b->hole) return a->hole > b->hole;
            return a->Time() < b->Time();
        }
        if (a->isDone != b->isDone) return a->isDone;
        if (a->Total() != b->Total()) return a->Total() < b->Total();
        return a->Time() < b->Time();
    });
    if (!stakes.empty()) {
        // The shootout decides about its own places only.
        std::ranges::stable_sort(order.begin() + stakes.front() - 1, order.begin() + stakes.back(), {}, &Seat::shootoutPlace);
    }
    return order;
}

std::vector<golf::rank_data> Round::Ranks() const {
    std::vector<golf::rank_data> ranks;
    for (const Seat* seat : Order()) {
        golf::rank_data& row = ranks.emplace_back();
        row.match_id = seat->Id();
        row.position = static_cast<std::int32_t>(ranks.size());
        row.points = seat->Total();
        row.time = Milliseconds(seat->Time());
        if (tier.isRush) {
            // Who is still playing has none: the page shows that. When the time is up nobody is.
            const double unfinished = phase == Phase::Over ? tier.duration : 0;
            row.time = Milliseconds(seat->isDone ? seat->finishedAt - startedAt : unfinished);
        }
        if (!seat->isInShootout) continue;
        row.status = phase == Phase::Over ? golf::rank_data::shootout_done : golf::rank_data::shootout_in_progress;
        row.shootout_placement = seat->shootoutPlace;
        row.distance = seat->distance < 0 ? 1000 : seat->IsUnplayed() ? seat->unplayed.distance : seat->distance;
    }
    return ranks;
}

// Classic

void Round::BeginHole() {
    phase = Phase::Playing;
    phaseSince = holeSince = server.Now();
    suddenDeathSince = -1;
}

/// A bot without shots for this hole doesn't play, and doesn't say so.
bool Round::IsWaitedFor(const Seat& seat) const {
    if (seat.hasLeft) return false;
    if (!seat.IsBot() || server.Now() - holeSince < server.times.waitForRecord) return true;
    return seat.hasRecord && seat.record.hole_id == holes[static_cast<size_t>(seat.hole)];
}

void Round::CompleteClassic(Seat& seat) {
    seat.isDone = true;
    const auto waited = std::ranges::count_if(seats, [&](const Seat& other) { return IsWaitedFor(other); });
    const auto done = std::ranges::count_if(seats, [&](const Seat& other) { return IsWaitedFor(other) && other.isDone; });
    const bool startsSuddenDeath = suddenDeathSince < 0 && done * 2 >= waited && done < waited;
    if (startsSuddenDeath) suddenDeathSince = server.Now();

    req message = golf::Message(req::hole_completed);
    golf::hole_completed& completed = message.hole_completed_data.Make();
    completed.match_id = seat.Id();
    completed.hole_id = static_cast<std::uint32_t>(holes[static_cast<size_t>(seat.hole)]);
    completed.rank = Ranks();
    completed.start_sudden_death = startsSuddenDeath;
    Tell(message);
}

void Round::TickHole() {
    const bool isAnybodyOut = std::ranges::any_of(seats, [&](const Seat& seat) { return IsWaitedFor(seat) && !seat.isDone; });
    const bool isBallOnItsWay =
        std::ranges::any_of(seats, [](const Seat& seat) { return !seat.hasLeft && !seat.isDone && seat.isRolling; });
    if (!isAnybodyOut || IsTimeUp(tier.duration / static_cast<double>(holes.size()), isBallOnItsWay)) EndHole();
}

/// After so many seconds of a hole the clock starts that everybody sees; a ball on its way may roll on when it has run out.
bool Round::IsTimeUp(double beforeClock, bool isBallOnItsWay) {
    const double now = server.Now();
    if (suddenDeathSince < 0) {
        if (now - holeSince < beforeClock) return false;
        suddenDeathSince = now;
        req message = golf::Message(req::start_sudden_death);
        Tell(message);
        return false;
    }
    return now - suddenDeathSince - server.times.suddenDeath >= (isBallOnItsWay ? server.times.lastBall : 0);
}

/// Giving up must not pay: it costs one stroke more than anybody needed.
void Round::EndHole() {
    const auto place = static_cast<size_t>(seats.front().hole);
    int most = ParOfHole(server.sheets, holes[place]);
    for (const Seat& seat : seats) most = std::max(most, seat.strokes[place]);
    for (Seat& seat : seats) {
        if (seat.isDone) continue;
        seat.strokes[place] = most + 1;
        seat.times[place] = server.Now() - holeSince;
        seat.isDone = true;
    }
    phase = Phase::AfterHole;
    phaseSince = server.Now();
}

void Round::GoOn() {
    if (seats.front().hole + 1 == static_cast<int>(holes.size())) {
        if (!BeginShootout()) Finish();
        return;
    }
    const std::vector<golf::rank_data> ranks = Ranks();
    for (Seat& seat : seats) {
        seat.hole++;
        seat.isDone = seat.isRolling = false;
    }
    TellNextHole(holes[static_cast<size_t>(seats.front().hole)], ranks);
    BeginHole();
}

void Round::TellNextHole(int hole, const std::vector<golf::rank_data>& ranks) {
    req message = golf::Message(req::next_hole);
    golf::next_hole& next = message.next_hole_data.Make();
    next.hole_id = hole;
    next.rank = ranks;
    for (Seat* seat : People()) {
        next.match_id = seat->Id();  // one for each client: a second one would move everybody's ball on again
        Send(*seat, message);
    }
}

// Rush

void Round::CompleteRush(Seat& seat) {
    const int finished = holes[static_cast<size_t>(seat.hole)];
    seat.hole++;
    if (seat.hole == static_cast<int>(holes.size())) {
        seat.isDone = true;
        seat.finishedAt = server.Now();
    }
    req message = golf::Message(req::hole_completed);
    golf::hole_completed& completed = message.hole_completed_data.Make();
    completed.match_id = seat.Id();
    completed.hole_id = static_cast<std::uint32_t>(finished);
    completed.rank = Ranks();
    Tell(message);

    if (!seat.isDone) {
        req onwards = golf::Message(req::next_hole);
        golf::next_hole& next = onwards.next_hole_data.Make();
        next.hole_id = holes[static_cast<size_t>(seat.hole)];
        next.match_id = seat.Id();
        next.rank = completed.rank;
        return Tell(onwards);
    }
    if (!seat.IsBot()) SendResults(seat);
    TellLatecomers(&seat);
}

/// Who has results already hears how the others do.
void Round::TellLatecomers(const Seat* butNot) {
    req message = golf::Message(req::user_match_ended);
    message.user_match_ended_data.Make().rank = Ranks();
    for (Seat* seat : People())
        if (seat->hasResults && seat != butNot) Send(*seat, message);
}

void Round::TickRush() {
    const bool isAnybodyOut = std::ranges::any_of(seats, [&](const Seat& seat) { return !seat.hasLeft && !seat.isDone; });
    if (isAnybodyOut && server.Now() - startedAt < tier.duration) return;
    phase = Phase::Over;
    if (!isAnybodyOut) return;
    TellLatecomers(nullptr);
    for (Seat* seat : People())
        if (!seat->hasResults) SendResults(*seat, true);
}
