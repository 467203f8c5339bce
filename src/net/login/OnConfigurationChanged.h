#pragma once

#include "engine/objects/Event.h"
#include "net/link/BaseCallbackHandler.h"

namespace golf {
struct configuration_changed;
}

/// The server has a newer configuration than the one that this session began with.
class OnConfigurationChanged final : public BaseCallbackHandler {
public:
    OnConfigurationChanged();

    /// For the menus, which load it at a good moment.
    static inline Event<const golf::configuration_changed&> Announced;

private:
    void Receive(const golf::configuration_changed& change);
};
