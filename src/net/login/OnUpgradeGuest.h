#pragma once

#include <functional>
#include <string>

#include "net/link/BaseCallbackHandler.h"
#include "net/login/LoginFlowStep.h"
#include "protocol/Session.h"

/// Links a guest's account with a Facebook or Apple identity.
class OnUpgradeGuest final : public BaseCallbackHandler {
public:
    using Callback = std::function<void(const golf::upgrade_guest_result&)>;
    struct UpgradeGuestData {
        Corvalen::ZOLoginFlow::IdSource idSource;
        std::string token;
        std::string firstName;
    };

    OnUpgradeGuest();

    /// There is one callback at a time, for one answer.
    static void Send(const UpgradeGuestData& upgradeData, Callback callback);
    /// An answer that is still on its way reaches nobody.
    static void InvalidateUpgradeGuestRequest() { receiveCallback = {}; }

    /// Whether an account was linked, with every answer.
    static inline Event<bool> Answered;

private:
    void Received(const golf::upgrade_guest_result& answer);

    static inline Callback receiveCallback;
};
