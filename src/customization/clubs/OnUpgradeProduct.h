#pragma once

#include "net/link/BaseCallbackHandler.h"

/// Raises clubs by one level.
class OnUpgradeProduct final : public BaseCallbackHandler {
public:
    OnUpgradeProduct();
    static void Request(int productId, int quantity);

private:
    void Receive(const golf::req& message);
};
