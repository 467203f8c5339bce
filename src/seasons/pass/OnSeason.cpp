#include "seasons/pass/OnSeason.h"

#include <algorithm>
#include <limits>

#include "protocol/Message.h"
#include "protocol/SeasonPass.h"
#include "rewards/Delivery.h"
#include "seasons/pass/SeasonManager.h"

CALLBACK_HANDLER(OnSeason)

using Status = SeasonManager::SeasonStatusServerData;

static Status Read(const golf::season_state& state) {
    Status status;
    status.ID = state.id;
    status.state = state.status == golf::season_state::active ? SeasonState::ACTIVE : SeasonState::EXTENDED;
    status.points = static_cast<int>(std::min<std::uint64_t>(state.season_points, std::numeric_limits<int>::max()));
    status.secsToEnd = static_cast<double>(state.seconds_left);
    status.isPremiumUser = state.premium_user;
    status.firstTimeInSeason = state.first_season_pass;
    for (const golf::season_pass_prize& prize : state.claimed_prizes)
        status.claimedPrizes.push_back(
            {static_cast<int>(prize.rank), prize.type == golf::season_pass_prize::free ? PrizeType::FREE : PrizeType::PREMIUM1});
    return status;
}

/// Locked, refused, or nothing that could be shown: no season for this player.
static Status Read(const golf::get_season_pass_response& answer) {
    if (answer.seasons.empty()) return {};
    if (answer.status == golf::get_season_pass_response::success) return Read(answer.seasons.front());
    if (answer.status != golf::get_season_pass_response::coming_soon) return {};
    Status status;
    status.ID = answer.seasons.front().id;
    status.state = SeasonState::COMINGSOON;
    status.secsToStart = static_cast<double>(answer.seconds_to_next);
    return status;
}

OnSeason::OnSeason() {
    RegisterEvent<golf::req::season_state>(&OnSeason::Updated);
}

void OnSeason::Updated(const golf::season_state& state) {
    if (SeasonManager* manager = SeasonManager::Instance()) manager->OnSeasonStatusReceived(Read(state), false);
}

Question OnSeason::RequestSeasonStatus(SeasonManager& manager, bool userHasChanged) {
    using req = golf::req;
    return Question::Ask<req::get_season_pass_response>(
        golf::Message(req::get_season_pass_request), &manager, [&manager, userHasChanged](const auto& answer) {
            if (!answer) return;
            manager.OnSeasonStatusReceived(Read((*answer).get_season_pass_response_data.OrDefault()), userHasChanged);
            if (const auto& owed = (*answer).claim_season_pass_prize_response_data)
                manager.KeepUncollectedPrizes(Delivery(*answer).Take(owed->items_won));
        });
}
