#pragma once

#include "net/link/BaseCallbackHandler.h"

/// The four slots of timed boxes. Slots count from 1 here.
class OnTimedBagRequest final : public BaseCallbackHandler {
public:
    OnTimedBagRequest();
    static void SendStartTimer(int slotIndex);
    static void SendOpenBag(int slotIndex);
    static void SendOpenBagForCash(int slotIndex);

private:
    void Started(const golf::req& message);
    void Opened(const golf::req& message);
    void Paid(const golf::req& message);
    void Updated(const golf::req& message);
};
