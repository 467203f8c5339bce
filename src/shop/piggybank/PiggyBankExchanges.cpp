#include "net/link/BaseCallbackHandler.h"
#include "protocol/Message.h"
#include "protocol/PiggyBank.h"
#include "shop/piggybank/GolfPiggyBankManager.h"

namespace {

/// Both come when the server has a reason, and not only as answers.
class OnPiggyBankMessage final : public BaseCallbackHandler {
public:
    OnPiggyBankMessage() {
        RegisterEvent<golf::req::update_piggy_status>(&OnPiggyBankMessage::Updated);
        RegisterEvent<golf::req::claim_piggy_response>(&OnPiggyBankMessage::Claimed);
    }

private:
    void Updated(const golf::update_piggy_status& told) {
        if (GolfPiggyBankManager* manager = GolfPiggyBankManager::Instance())
            manager->ReceivePiggyBankProgressionUpdateResponse(static_cast<int>(told.current_progression));
    }
    void Claimed(const golf::req& message) {
        if (GolfPiggyBankManager* manager = GolfPiggyBankManager::Instance()) manager->ReceiveClaimPiggyBankResponse(message);
    }
};

CALLBACK_HANDLER(OnPiggyBankMessage)

}  // namespace
