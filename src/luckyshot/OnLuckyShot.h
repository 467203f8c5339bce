#pragma once

#include "net/link/BaseCallbackHandler.h"

/// What the lucky shot and the server tell each other.
class OnLuckyShot final : public BaseCallbackHandler {
public:
    OnLuckyShot();
    static void SendUpdateRequest();
    static void SendShotTaken();
    /// The prize that was won, -1 for none.
    static void SendResult(int prize, int holeId);

private:
    void ReceiveStatus(const golf::req& message);
    void ReceivePrize(const golf::req& message);
};
