#include "net/link/BaseCallbackHandler.h"
#include "protocol/Request.h"
#include "social/gifts/GolfGifts.h"

namespace {

/// What friends send while the player is here. Answers to his own gifts go to whoever asked.
class OnGiftAction final : public BaseCallbackHandler {
public:
    OnGiftAction() { RegisterEvent<golf::req::gift_action_request>(&OnGiftAction::Received); }

private:
    void Received(const golf::gift_action& gift) {
        if (GolfGifts* gifts = GolfGifts::Instance()) gifts->OnNewGiftReceived(gift);
    }
};
CALLBACK_HANDLER(OnGiftAction)

}  // namespace
