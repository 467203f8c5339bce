#include "ads/ProgressiveReward.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "ads/GolfVideoAds.h"
#include "engine/data/Log.h"
#include "engine/time/Clocks.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "protocol/Request.h"
#include "rewards/Delivery.h"
#include "rewards/boxes/BoxesManager.h"

REGISTER(ProgressiveReward) {}

void ProgressiveReward::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IVideoLadder>(this);
}

void ProgressiveReward::StartSession(const golf::Optional<golf::video_progressive>& newLadder) {
    ladder = newLadder;
    toldAt = NativeTime::Now();
    nextReset = 0;
    Renewed.Raise();
}

void ProgressiveReward::Renew(const golf::video_progressive& newLadder) {
    ladder = newLadder;
    toldAt = NativeTime::Now();
    nextReset = 0;
}

int ProgressiveReward::GetResetTime() const {
    if (!ladder || ladder->cooldown < 0) return -1;
    return std::max(0, ladder->cooldown - static_cast<int>(std::nearbyint(NativeTime::Now() - toldAt)));
}

void ProgressiveReward::Watch() {
    GolfVideoAds::GetOrCreate(true)->RequestVideoAds(GolfVideoAds::progressiveRewardAdId, [self = Ref<ProgressiveReward>(this)](bool won) {
        if (self && !won) self->Failed.Raise();
    });
}

/// The answer's own ladder tells what the video was for: the step before the next one.
void ProgressiveReward::Take(const golf::req& answer) {
    const golf::video_ads& status = answer.video_ads_response_data->video_ads_data.OrDefault();
    if (!status.video_progressive_reward_data) return;
    const golf::video_progressive& next = *status.video_progressive_reward_data;
    Renew(next);
    const size_t step = static_cast<size_t>(next.prize_index) - 2;
    if (step >= next.prize_list.size())
        return Log::Warning("A video was paid, but the ladder of prizes has no step {}", next.prize_index - 1);
    const golf::item_won& won = next.prize_list[step];
    Prize prize;
    if (BoxesManager::IsBox(won.items_id)) {
        prize.boxId = won.items_id;
        prize.goods = Delivery(answer).Take(next.given_items);
    } else {
        prize.goods = Delivery(answer).Take({won});
    }
    Won.Raise(prize);
    Delivery::CreditAll(prize.goods);
}

void ProgressiveReward::OnFrame() {
    const GolfNetworkManager* connection = GolfNetworkManager::Instance();
    if (GetResetTime() == 0 && NativeTime::Now() >= nextReset && connection && connection->IsConnected()) AskForNewLadder();
}

/// The server's clock may be a little behind: then once more.
void ProgressiveReward::AskForNewLadder() {
    constexpr double pause = 5;  // seconds
    if (reset.IsAwaited()) return;
    nextReset = NativeTime::Now() + pause;
    using req = golf::req;
    req request = golf::Message<req::video_ads_reset_progressive_request>({golf::video_ads_reset_progressive_request::progressiveReward});
    reset = Question::Ask<req::video_ads_reset_progressive_response>(std::move(request), this, [this](const auto& answer) {
        const auto* fresh = answer.Success();
        if (!fresh || !fresh->video_ads_data.OrDefault().video_progressive_reward_data) return;
        Renew(*fresh->video_ads_data->video_progressive_reward_data);
        if (ladder->cooldown == 0) nextReset = std::numeric_limits<double>::infinity();  // it's new, and has nothing to wait for
        Renewed.Raise();
    });
}
