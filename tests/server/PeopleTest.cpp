// Who there is on the server besides the player, and what friends hear of each other.
#include <gmock/gmock.h>

#include <set>

#include "protocol/Message.h"
#include "protocol/Profile.h"
#include "protocol/Settings.h"
#include "server/PlayedMatch.h"
#include "server/match/Bots.h"
#include "server/people/Boards.h"
#include "server/people/Cast.h"

using golf::req;

namespace {

std::vector<golf::friend_info> FriendsOf(PlayedMatch& game) {
    game.Send(PlayedMatch::Message(req::get_friend_request));
    game.Tick(0);
    return game.Last(req::get_friend_response)->get_friend_response_data;
}

const golf::friend_info* Find(const std::vector<golf::friend_info>& friends, const std::string& id) {
    const auto found = std::ranges::find(friends, id, &golf::friend_info::user_id);
    return found == friends.end() ? nullptr : &*found;
}

golf::user_info_result ProfileOf(PlayedMatch& game, const std::string& id) {
    req question = PlayedMatch::Message(req::user_info_request);
    question.user_info_request_data = id;
    game.Send(question);
    game.Tick(0);
    return *game.Last(req::user_info_response)->user_info_response_data;
}

void PassTime(ServerTable& table, const std::vector<PlayedMatch*>& games, double seconds) {
    PlayUntil(
        table, games, [] { return false; }, seconds);
}

}  // namespace

TEST(People, EverybodyOfTheCastIsSomebody) {
    const ServerTable table;
    const Sheets& sheets = table.server.sheets;
    std::set<std::string> names;
    for (int number = 0; number < Cast::Size(sheets); number++) {
        const Cast::Person person = Cast::Get(sheets, number);
        EXPECT_TRUE(names.insert(person.country + person.name).second) << person.name << " of " << person.country << " is there twice";
        EXPECT_EQ(Cast::LeagueOf(sheets, person.level), person.league);
    }
    const Cast::Person known = *Cast::Find(sheets, "p417");
    EXPECT_EQ(known.name, Cast::Get(sheets, 417).name);
    for (const char* stranger : {"", "p", "p-1", "p2000", "p12x", "0a1b2c"}) EXPECT_FALSE(Cast::Find(sheets, stranger)) << stranger;
}

TEST(People, NeighboursHaveFacesOfTheirOwn) {
    ServerTable table;
    PlayedMatch player(table.server, "17", "Anna Berg");
    golf::leaderboard boards;
    table.server.Run([&] { boards = Boards::Of(table.server, table.server.Find(player.state.user_id)->player); });
    ASSERT_GT(boards.top_world_leaderboard.size(), 50u);
    for (const auto* board : {&boards.top_world_leaderboard, &boards.top_league_leaderboard, &boards.top_country_leaderboard})
        for (size_t i = 1; i < board->size(); i++) EXPECT_NE(Cast::FaceOf((*board)[i].user_id), Cast::FaceOf((*board)[i - 1].user_id)) << i;

    std::mt19937 random(1);
    std::vector<std::string> seated = {player.state.user_id};
    std::set<int> faces = {Cast::FaceOf(player.state.user_id)};
    while (seated.size() < 6) {
        seated.push_back(Bots::Draw(table.server.sheets, 3, seated, random));
        EXPECT_TRUE(faces.insert(Cast::FaceOf(seated.back())).second);
    }
}

TEST(People, FriendsHaveProfilesAndGuestsHaveNone) {
    ServerTable table;
    PlayedMatch player(table.server, "17", "Anna Berg"), guest(table.server);
    EXPECT_EQ(player.state.user_display_name, "Anna Berg");
    const std::vector<golf::friend_info> friends = FriendsOf(player);
    ASSERT_EQ(friends.size(), 12u);
    EXPECT_GE(std::ranges::count(friends, true, [](const golf::friend_info& one) { return one.is_online; }), 2);
    EXPECT_EQ(std::ranges::count(friends, "", &golf::friend_info::user_id), 1);
    for (const golf::friend_info& one : friends) {
        if (one.user_id.empty()) continue;
        const golf::user_info_result profile = ProfileOf(player, one.user_id);
        ASSERT_EQ(profile.result, golf::user_info_result::success);
        EXPECT_EQ(profile.user_data->display_name, one.display_name);
        EXPECT_EQ(profile.user_data->level, one.level);
        EXPECT_EQ(profile.user_data->equipped_items->clubs.size(), profile.user_data->equipped_items_level.size());
    }
    guest.Send(PlayedMatch::Message(req::get_friend_request));
    guest.Tick(0);
    EXPECT_EQ(guest.Count(req::get_friend_response), 0);
    EXPECT_EQ(ProfileOf(guest, "p99999").result, golf::user_info_result::failure);
}

TEST(People, TheCastComesAndGoes) {
    ServerTable table;
    PlayedMatch player(table.server, "17", "Anna Berg");
    std::set<std::string> here;
    for (const golf::friend_info& one : FriendsOf(player))
        if (one.is_online) here.insert(one.user_id);
    player.heard.clear();
    size_t fewest = here.size();
    PlayUntil(
        table, {&player},
        [&] {
            for (const req& message : std::exchange(player.heard, {})) {
                const bool comes = message.type == req::friend_online, goes = message.type == req::friend_offline;
                EXPECT_TRUE(!comes || here.insert(message.friend_online_data->user_id).second);
                EXPECT_TRUE(!goes || here.erase(message.friend_offline_data->user_id) == 1);
                fewest = std::min(fewest, here.size());
            }
            return false;
        },
        41 * 60);  // a visit ends at 40: then they are still leaving
    EXPECT_GE(fewest, 2u);
    std::set<std::string> listed;
    for (const golf::friend_info& one : FriendsOf(player))
        if (one.is_online) listed.insert(one.user_id);
    EXPECT_EQ(here, listed);
}

TEST(People, TwoWhoSignInAreFriendsAtOnce) {
    ServerTable table;
    PlayedMatch anna(table.server, "17", "Anna Berg");
    EXPECT_EQ(FriendsOf(anna).size(), 12u);
    PlayedMatch ben(table.server, "18", "Ben Lake");
    const std::string annasId = anna.state.user_id, bensId = ben.state.user_id;
    anna.Tick(0);
    EXPECT_EQ(anna.Count(req::get_friend_response), 2);
    const golf::friend_info* listed = Find(anna.Last(req::get_friend_response)->get_friend_response_data, bensId);
    ASSERT_TRUE(listed);
    EXPECT_TRUE(listed->is_online);
    EXPECT_EQ(listed->facebook_id, "18");
    EXPECT_TRUE(Find(FriendsOf(ben), annasId));

    const auto goesAway = [&] {
        return anna.Last(req::friend_offline) && anna.Last(req::friend_offline)->friend_offline_data->user_id == bensId;
    };
    ben.Cut();
    PassTime(table, {&anna}, 20);
    ben.Reconnect();
    PassTime(table, {&anna, &ben}, 40);
    EXPECT_FALSE(goesAway()) << "a new link is no news";
    ben.Cut();
    EXPECT_TRUE(PlayUntil(table, {&anna}, goesAway, 40));
    ben.StartAnew();
    EXPECT_EQ(ben.state.user_id, bensId);
    PassTime(table, {&anna, &ben}, 2);
    EXPECT_EQ(anna.Last(req::friend_online)->friend_online_data->user_id, bensId);

    // Nobody sees one who hides.
    req settings = PlayedMatch::Message(req::update_settings);
    settings.update_settings_request_data.Make().settings = {
        {.name = golf::setting::hide_online_status, .value = golf::setting_value{true}}};
    ben.Send(settings);
    EXPECT_TRUE(PlayUntil(table, {&anna, &ben}, goesAway, 2));
    EXPECT_FALSE(Find(FriendsOf(anna), bensId)->is_online);
}

TEST(People, OnePersonPlaysOnOneDevice) {
    ServerTable table;
    PlayedMatch phone(table.server, "17", "Anna Berg"), tablet(table.server, "17", "Anna Berg");
    EXPECT_EQ(phone.state.user_id, tablet.state.user_id);
    EXPECT_TRUE(phone.IsCut());
    // The tablet goes on over a new link, as the one that was connected last.
    tablet.Cut();
    tablet.Reconnect();
    EXPECT_FALSE(tablet.IsCut());
}
