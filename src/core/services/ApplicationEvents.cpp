#include "core/services/ApplicationEvents.h"

using Corvalen::Core::ApplicationEvents;

REGISTER(ApplicationEvents) {}

bool ApplicationEvents::IsQuitting() {
    return World::Exists() && World::Current().IsQuitting();
}
