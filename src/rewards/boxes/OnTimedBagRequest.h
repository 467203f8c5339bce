#pragma once

#include "net/link/BaseCallbackHandler.h"

/// The server has changed the four slots of timed boxes by itself.
class OnTimedBagRequest final : public BaseCallbackHandler {
public:
    OnTimedBagRequest();

private:
    void Updated(const golf::req& message);
};
