#pragma once

#include "engine/objects/Component.h"
#include "services/consents/GolfConsents.h"

/// What players are asked about their privacy, and what they answer.
class ConsentReports final : public Component {
public:
    void OnStart() override;

private:
    void OnAsked(const GolfConsents::Moment& moment);
};
