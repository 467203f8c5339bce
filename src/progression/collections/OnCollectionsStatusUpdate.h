#pragma once

#include "net/link/BaseCallbackHandler.h"

namespace golf {
struct collections_update_rank_response;
}  // namespace golf

/// Some of the player's collections are worth something else.
class OnCollectionsStatusUpdate final : public BaseCallbackHandler {
public:
    OnCollectionsStatusUpdate();

private:
    void Receive(const golf::collections_update_rank_response& told);
};
