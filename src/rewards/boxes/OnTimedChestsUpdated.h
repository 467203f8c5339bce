#pragma once

#include "net/link/BaseCallbackHandler.h"

namespace golf {
struct timed_bag_updated;
}  // namespace golf

/// The server has changed the four slots of timed boxes by itself.
class OnTimedChestsUpdated final : public BaseCallbackHandler {
public:
    OnTimedChestsUpdated();

private:
    void Updated(const golf::timed_bag_updated& slots);
};
