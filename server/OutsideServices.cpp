// What a session brings for services outside the game: who the player is to the consent service, and whether the store may be mentioned.
#include <random>

#include "engine/data/Text.h"
#include "server/SessionPart.h"

static constexpr const char* consentToken = "consent_token";

BEFORE_SESSION(outside_services) {
    std::random_device random;
    player.records.try_emplace(consentToken, Format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random()));
}

IN_SESSION_STATE(outside_services) {
    state.subsystem_auth_token_data = {{.type = golf::subsystem_auth_token::bramble, .token = player.records[consentToken]}};
    state.rate_it_enabled = true;
}
