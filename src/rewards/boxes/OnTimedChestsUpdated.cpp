#include "rewards/boxes/OnTimedChestsUpdated.h"

#include "protocol/Boxes.h"
#include "protocol/Request.h"
#include "rewards/boxes/BoxesManager.h"

CALLBACK_HANDLER(OnTimedChestsUpdated)

OnTimedChestsUpdated::OnTimedChestsUpdated() {
    RegisterEvent<golf::req::timed_bag_updated>(&OnTimedChestsUpdated::Updated);
}

void OnTimedChestsUpdated::Updated(const golf::timed_bag_updated& slots) {
    if (BoxesManager* boxes = BoxesManager::Instance())
        boxes->InitTimedBoxes(slots.user_timed_bags, static_cast<int>(slots.boost_chest_remaining));
}
