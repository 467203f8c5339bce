#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/storage/TemporaryPlayerFolder.h"
#include "protocol/MatchResults.h"
#include "protocol/Rooms.h"
#include "server/Link.h"
#include "server/PracticeServer.h"

/// The server on a clock that the test moves, without a network between it and its players.
class ServerTable {
public:
    explicit ServerTable(std::uint32_t seed = 1) : server({.folder = folder.Path() + "/server", .seed = seed, .isClockMoved = true}) {}

    TemporaryPlayerFolder folder;
    PracticeServer server;
};

/// A game at the other end of the wire: plays its own ball and the bots that it is given, each stroke taking some seconds, and keeps what
/// it hears.
class PlayedMatch {
public:
    struct Ball {
        int hole = 0, strokesLeft = 0;
        double next = 0;  // when it does something
        bool isRolling = false, isDone = false;
    };

    explicit PlayedMatch(PracticeServer& server, std::string token = "") : server(server) { Connect(token, false); }
    /// Somebody whom the social network knows by this id and name.
    PlayedMatch(PracticeServer& server, const std::string& networkId, const std::string& name)
        : server(server), identity("practice:" + networkId + ":secret:" + name) {
        Connect("", false);
    }

    // The player's doings
    void Queue(int tier, bool withShootout = false) {
        golf::req wish = Message(golf::req::enter_game_queue_request);
        golf::enter_game_queue_request& data = wish.enter_game_queue_request_data.Make();
        data.tier_id = tier;
        data.with_shootout = withShootout;
        data.player_customization.Make();
        Send(wish);
    }
    void Send(golf::req message) {
        message.client_message_number = ++sent;
        kept.push_back(message);
        if (!link->isCut) server.Run([&] { server.Answer(*client, message); });
    }
    static golf::req Message(golf::req::type_enum type) {
        golf::req message;
        message.type = type;
        return message;
    }
    /// The link breaks in the moment when a message of this type would come.
    void BreakBefore(golf::req::type_enum type) { link->BreakBefore(type); }
    bool IsCut() const { return link->isCut; }
    void Cut() {
        link->isCut = true;
        server.Run([&] { server.LinkLost(*client, *link); });
    }
    void Reconnect() { Connect(token, true); }
    void StartAnew() { Connect(token, false); }

    /// Everything that is due at this moment.
    void Tick(double now) {
        if (!link->isCut && now >= nextPing) {
            nextPing = now + 1;
            golf::req ping = Message(golf::req::ping);
            ping.ping_data.Make().last_server_msg = static_cast<std::int32_t>(lastServerMessage);
            Send(ping);
        }
        for (const golf::req& message : link->Take()) Hear(message, now);
        if (!isPlaying || now < playsFrom) return;
        for (auto& [id, ball] : balls) Play(id, ball, now);
    }

    // What it heard
    int Count(golf::req::type_enum type) const { return static_cast<int>(std::ranges::count(heard, type, &golf::req::type)); }
    const golf::req* Last(golf::req::type_enum type) const {
        const golf::req* last = nullptr;
        for (const golf::req& message : heard)
            if (message.type == type) last = &message;
        return last;
    }
    const Player& Stored() const { return client->player; }
    std::uint32_t Id() const { return id; }

    bool playsBots = true;  // false: takes them and never announces a record
    std::function<int(std::uint32_t id, int hole)> Strokes = [](std::uint32_t id, int hole) {
        return 2 + static_cast<int>(id + static_cast<std::uint32_t>(hole)) % 3;
    };
    double strokeSeconds = 4;
    golf::session_state state;
    std::vector<golf::req> heard;
    golf::game_starting match;
    std::map<std::uint32_t, Ball> balls;  // those that it drives
    bool isPlaying = false;

    bool isRush = false;

private:
    /// The server may send on a thread of its own.
    struct Wire final : Link {
        void Send(const golf::req& message) override {
            const std::lock_guard guard(lock);
            if (message.type == last) isCut = true;
            if (!isCut) heard.push_back(message);
        }
        void Disconnect(golf::disconnect::reason_enum) override { isCut = true; }
        void Cut() override { isCut = true; }
        void BreakBefore(golf::req::type_enum type) {
            const std::lock_guard guard(lock);
            last = type;
        }
        std::optional<golf::req> First() {
            const std::lock_guard guard(lock);
            return heard.empty() ? std::nullopt : std::optional(heard.front());
        }
        std::vector<golf::req> Take() {
            const std::lock_guard guard(lock);
            return std::exchange(heard, {});
        }
        std::atomic<bool> isCut = false;

    private:
        std::mutex lock;
        std::vector<golf::req> heard;
        std::optional<golf::req::type_enum> last;
    };

    void Connect(const std::string& known, bool isReconnection) {
        link = std::make_shared<Wire>();
        golf::create_session login;
        login.realm = identity.empty() ? golf::create_session::guest : golf::create_session::facebook;
        login.authentication_token = identity.empty() ? known : identity;
        if (!identity.empty()) login.alternate_token = known;
        login.is_reconnection = isReconnection;
        login.last_server_msg = static_cast<std::int32_t>(lastServerMessage);
        server.Run([&] { client = server.LogIn(link, login); });
        ASSERT_NE(client, nullptr);
        const std::optional<golf::req> greeting = link->First();
        ASSERT_TRUE(greeting);
        state = *greeting->session_state_data;
        token = identity.empty() ? state.authentication_token : state.alternate_token;
        if (!isReconnection) {
            isPlaying = false;
            lastServerMessage = 0;
            sent = 0;
            kept.clear();
        }
        // What the server has not seen goes out again.
        for (const golf::req& message : kept)
            if (static_cast<std::int32_t>(message.client_message_number) > state.last_client_msg)
                server.Run([&] { server.Answer(*client, message); });
    }

    void Hear(const golf::req& message, double now) {
        lastServerMessage = std::max(lastServerMessage, message.server_message_number);
        if (message.type == golf::req::session_state) {
            for (const golf::replay_buffer& missed : message.session_state_data->replay_buffer) Hear(*missed.payload, now);
            return;
        }
        heard.push_back(message);
        switch (message.type) {
            case golf::req::game_starting:
                match = *message.game_starting_data;
                id = match.player_match_id;
                balls = {{id, {}}};
                Send(Message(golf::req::field_ready));
                break;
            case golf::req::change_ownership: {
                const auto bot = static_cast<std::uint32_t>(message.change_ownership_data->match_id);
                if (!balls.contains(bot)) balls[bot].hole = isPlaying ? balls[id].hole : 0;
                if (playsBots)
                    Announce(bot);
                else
                    balls.erase(bot);
                break;
            }
            case golf::req::game_started:
                isPlaying = true;
                playsFrom = now + message.game_started_data->countdown / 1000.0;
                for (auto& [who, ball] : balls) Begin(who, ball, playsFrom);
                break;
            case golf::req::next_hole: {
                if (message.next_hole_data->hole_id == static_cast<int>(match.shootout_hole)) break;  // it only brings the totals
                const std::uint32_t about = message.next_hole_data->match_id;
                for (auto& [who, ball] : balls) {
                    if (who != about && (isRush || about != id)) continue;
                    ball.hole++;
                    Begin(who, ball, now + 2);
                    if (who != id) Announce(who);
                }
                break;
            }
            case golf::req::update_user_stats:
            case golf::req::game_ended:
                if (!isRush) isPlaying = false;
                break;
            default: break;
        }
    }
    void Begin(std::uint32_t who, Ball& ball, double from) {
        ball.strokesLeft = Strokes(who, ball.hole);
        ball.isDone = ball.isRolling = false;
        ball.next = from + 1 + 0.1 * who;
    }
    void Announce(std::uint32_t bot) {
        golf::req record = Message(golf::req::change_ownership);
        record.update_ownership_data = golf::ownership_data{.match_id = static_cast<std::int32_t>(bot),
                                                            .hole_id = HoleOf(balls[bot]),
                                                            .record_id = 7,
                                                            .dbType = golf::ownership_data::easy};
        Send(record);
    }
    int HoleOf(const Ball& ball) const {
        return match.holes_sequence[std::min(static_cast<size_t>(ball.hole), match.holes_sequence.size() - 1)];
    }

    void Play(std::uint32_t who, Ball& ball, double now) {
        if (ball.isDone || now < ball.next) return;
        ball.next = now + strokeSeconds / 2;
        if (!ball.isRolling) {
            ball.isRolling = true;
            ball.strokesLeft--;
            golf::req shot = Message(golf::req::shot_taken);
            shot.shot_taken_data = golf::shot_taken{.match_id = who,
                                                    .hole_id = static_cast<std::uint32_t>(ball.hole),
                                                    .velocity = golf::vector{1, 0, 1},
                                                    .position = golf::vector{0, 0, 0}};
            return Send(shot);
        }
        ball.isRolling = false;
        if (ball.strokesLeft > 0) {
            golf::req stop = Message(golf::req::stop_moving);
            stop.stop_moving_data = golf::stop_moving{.match_id = who, .position = "1.00_0.00_2.00"};
            return Send(stop);
        }
        ball.isDone = true;
        golf::req done = Message(golf::req::hole_completed);
        done.hole_completed_data = golf::hole_completed{.match_id = who, .hole_id = static_cast<std::uint32_t>(HoleOf(ball))};
        Send(done);
    }

    PracticeServer& server;
    Client* client = nullptr;
    std::shared_ptr<Wire> link;
    std::string token, identity;
    std::vector<golf::req> kept;
    std::uint32_t sent = 0, lastServerMessage = 0, id = 0;
    double nextPing = 0, playsFrom = 0;
};

/// Runs all of them side by side until this holds; false when it doesn't within so many seconds.
inline bool PlayUntil(ServerTable& table, const std::vector<PlayedMatch*>& games, const std::function<bool()>& condition,
                      double seconds = 600) {
    constexpr double step = 0.1;
    for (double passed = 0; passed < seconds; passed += step) {
        if (condition()) return true;
        table.server.Advance(step);
        for (PlayedMatch* game : games) game->Tick(table.server.Now());
    }
    return condition();
}
