#pragma once

#include "net/link/BaseCallbackHandler.h"

/// Tells the server which language the player has chosen, whenever that changes.
class OnChangeLocale final : public BaseCallbackHandler {
public:
    OnChangeLocale();
    static void Send();
};
