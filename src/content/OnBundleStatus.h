#pragma once

#include <vector>

#include "net/link/BaseCallbackHandler.h"

/// Tells the server what this device holds.
class OnBundleStatus final : public BaseCallbackHandler {
public:
    /// The numbers of the customization packs, all of them each time. There is no answer.
    static void Send(const std::vector<int>& downloaded);
};
