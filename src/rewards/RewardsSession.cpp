#include "rewards/RewardsSession.h"

#include "protocol/Request.h"
#include "rewards/boxes/BoxesManager.h"

void RewardsSession::TakeTimedBoxes(const golf::session_state& state) {
    if (BoxesManager* boxes = BoxesManager::Instance())
        boxes->InitTimedBoxes(state.user_timed_bags, static_cast<int>(state.boost_chest_remaining));
}
