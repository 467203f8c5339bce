#include "server/rewards/Videos.h"

#include <algorithm>
#include <random>

#include "engine/data/Base64.h"
#include "engine/data/Json.h"
#include "engine/data/Numbers.h"
#include "engine/data/Text.h"
#include "server/SessionPart.h"
#include "server/rewards/Drops.h"
#include "server/rewards/Moments.h"
#include "server/rewards/TimedBoxes.h"

namespace {

constexpr const char *progressiveReward = "progressiveReward", *commonCard = "bagcommoncard", *reduceTime = "timedBagReduceTime";
constexpr int ladderSeconds = 30 * 60, tokenSeconds = 10 * 60, day = 24 * 60 * 60;
constexpr int mostSkipsADay = 3;

// What is kept of a player
constexpr const char *videosSeen = "videos_seen", *firstVideo = "video_first";  // of this ladder
constexpr const char *skipDay = "video_skip_day", *skips = "video_skips";
constexpr const char* cardOffer = "video_card_box";
std::string TokenOf(const std::string& placement) {
    return "video_token_" + placement;
}

std::string Raw(const std::string& token) {
    return Base64::Encode(Json::Object({{"c", Json::Object({{"admob_token_data", token}})}}).Write());
}

/// Nobody can guess it.
std::string NewToken() {
    std::random_device random;
    return Format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

}  // namespace

// What the player may watch

int Videos::SecondsToNextLadder() const {
    return static_cast<int>(std::max<std::int64_t>(0, Moments::Of(player, firstVideo) + ladderSeconds - server.WallClock()));
}

void Videos::StartSession() {
    if (SecondsToNextLadder() == 0) Moments::Set(player, videosSeen, 0);
}

golf::video_progressive Videos::Ladder() const {
    const auto seen = static_cast<int>(Moments::Of(player, videosSeen));
    golf::video_progressive ladder{.cooldown = seen == 0 ? -1 : std::max(1, SecondsToNextLadder()), .prize_index = seen + 1};
    for (const Sheets::Row& step : server.sheets.Rows("videoPrizes"))
        ladder.prize_list.push_back({.items_id = step.Number("itemId"), .quantity = step.Number("quantity", 1)});
    return ladder;
}

int Videos::SkipsToday() const {
    return Moments::Of(player, skipDay) == server.WallClock() / day ? static_cast<int>(Moments::Of(player, skips)) : 0;
}

golf::video_ads Videos::Status() const {
    golf::video_ads status;
    status.video_progressive_reward_data = Ladder();
    status.video_indexed_timed_bag_reduce_time_data.Make().counter = SkipsToday();
    if (SkipsToday() < mostSkipsADay) status.video_indexed_timed_bag_reduce_time_data->indexes = {1};
    if (!player.state.is_paying_customer)
        status.video_interstitial_data = golf::video_interstitial{.num_sessions_to_skip = 1, .max_per_session = 2, .match_rate = 3};
    return status;
}

bool Videos::MayWatch(const std::string& placement) const {
    if (placement == progressiveReward) return Moments::Of(player, videosSeen) < static_cast<int>(server.sheets.Rows("videoPrizes").size());
    if (placement == commonCard) return Moments::Of(player, cardOffer) != 0;
    return placement == reduceTime && SkipsToday() < mostSkipsADay;
}

// Tokens

std::string Videos::IssueToken(const std::string& sid) {
    // The id may hold the sign that parts the rest.
    const std::string start = player.Id() + "_";
    if (!sid.starts_with(start)) return Raw("");
    const std::string wish = sid.substr(start.size());
    const std::string placement = wish.substr(0, wish.find('_'));
    if (!MayWatch(placement)) return Raw("");
    // What it is for: a slot, or a step of the ladder, which may begin anew during the video.
    const std::string prize = placement == reduceTime ? wish.substr(wish.rfind('_') + 1) : std::to_string(Moments::Of(player, videosSeen));
    const std::string token = NewToken();
    player.records[TokenOf(placement)] = token + " " + std::to_string(server.WallClock() + tokenSeconds) + " " + prize;
    return Raw(token);
}

golf::video_ads_response Videos::Pay(const std::string& rawToken) {
    using Answer = golf::video_ads_response;
    const std::string token = Json::Parse(Base64::Decode(rawToken).value_or("")).value_or(Json())["c"]["admob_token_data"].AsText();
    for (const auto& [placement, id] : {std::pair{progressiveReward, Answer::progressiveReward},
                                        {commonCard, Answer::bagcommoncard},
                                        {reduceTime, Answer::timedBagReduceTime}}) {
        const auto kept = player.records.find(TokenOf(placement));
        if (token.empty() || kept == player.records.end() || !kept->second.starts_with(token + " ")) continue;
        const std::string rest = kept->second.substr(token.size() + 1);
        player.records.erase(kept);
        Answer answer{.result = Answer::not_eligible, .placement = id};
        const bool isInTime = Numbers::ParseWhole(rest.substr(0, rest.find(' '))).value_or(0) >= server.WallClock();
        if (!isInTime || !MayWatch(placement)) return answer;
        answer.result = Answer::success;
        const int prize = Numbers::ParseInt(rest.substr(rest.find(' ') + 1)).value_or(-1);
        if (id == Answer::progressiveReward) PayStep(answer, prize);
        if (id == Answer::bagcommoncard) PayCard(answer);
        if (id == Answer::timedBagReduceTime) PayHour(answer, prize + 1);
        return answer;
    }
    return {.result = Answer::not_eligible, .placement = Answer::unknown};
}

// Prizes

void Videos::PayStep(golf::video_ads_response& answer, int seen) {
    const Sheets::Row& step = server.sheets.Rows("videoPrizes").at(static_cast<size_t>(seen));
    if (seen == 0) Moments::Set(player, firstVideo, server.WallClock());
    Moments::Set(player, videosSeen, seen + 1);

    golf::video_progressive ladder = Ladder();
    const int item = step.Number("itemId"), quantity = step.Number("quantity", 1);
    if (server.sheets.Find("timedBagsList", "id", std::to_string(item))) {
        constexpr int mostGiven = 3;  // as many as the ladder has prizes would mean that no video follows
        ladder.given_items = Drops::OfTimedBox(server.sheets, item, player, server.random, mostGiven);
        Drops::Give(player, ladder.given_items, server.sheets);
    } else {
        Drops::GiveProduct(player, item, quantity, server.sheets);
    }
    answer.video_ads_data.Make().video_progressive_reward_data = std::move(ladder);
}

void Videos::PayCard(golf::video_ads_response& answer) {
    const auto box = static_cast<int>(Moments::Of(player, cardOffer));
    player.records.erase(cardOffer);
    answer.indexed_prizes_result = Drops::OneMoreOf(server.sheets, box, player, server.random);
    Drops::Give(player, answer.indexed_prizes_result, server.sheets);
}

void Videos::PayHour(golf::video_ads_response& answer, int slot) {
    const int hours = server.sheets.First("generalList").Number("SkipHoursToOpenChestWithVideoAds", 1);
    TimedBoxes boxes(player, server.sheets, server.WallClock());
    if (!boxes.Hasten(slot, hours * 60 * 60)) {
        answer.result = golf::video_ads_response::not_eligible;
        return;
    }
    Moments::Set(player, skips, SkipsToday() + 1);
    Moments::Set(player, skipDay, server.WallClock() / day);
    answer.user_timed_bags_result = boxes.Slots();
    answer.video_ads_data = Status();
}

golf::video_ads_reset_progressive_response Videos::Reset() {
    using Answer = golf::video_ads_reset_progressive_response;
    Answer answer{.result = Answer::cooldown_not_expired, .placement = Answer::progressiveReward};
    if (SecondsToNextLadder() > 0) return answer;
    Moments::Set(player, videosSeen, 0);
    answer.result = Answer::success;
    answer.video_ads_data.Make().video_progressive_reward_data = Ladder();
    return answer;
}

// The card that a box leaves room for

bool Videos::HasCardFor(int timedBox, const Sheets& sheets) {
    const Sheets::Row* row = sheets.Find("timedBagsList", "id", std::to_string(timedBox));
    return row && row->Text("category") == "common";
}

void Videos::OfferCard(int timedBox) {
    Moments::Set(player, cardOffer, timedBox);
}

BEFORE_SESSION(videos) {
    Videos(server, player).StartSession();
}
IN_SESSION_STATE(videos) {
    state.video_ads_status = Videos(server, player).Status();
}
