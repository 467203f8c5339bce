#pragma once

#include <string>

#include "net/link/BaseCallbackHandler.h"

/// A purchase and its answer.
class OnPurchaseProduct final : public BaseCallbackHandler {
public:
    OnPurchaseProduct();
    static void Request(const std::string& product, int quantity);

private:
    void Receive(const golf::req& message);
};
