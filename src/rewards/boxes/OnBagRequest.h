#pragma once

#include "net/link/BaseCallbackHandler.h"
#include "protocol/Boxes.h"

/// Boxes that open at once.
class OnBagRequest final : public BaseCallbackHandler {
public:
    OnBagRequest();
    static void Send(golf::bag_request::bag_type type);

private:
    void Received(const golf::req& message);
};
