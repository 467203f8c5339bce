#pragma once

#include "core/scene/Manager.h"

/// Lets the platform count sessions. Only for players who don't mind ads that follow them.
class GolfFirebase final : public Manager<GolfFirebase> {
public:
    void OnSessionStateReceived();

    void OnStart() override;

private:
    void OnConsentChanged();
    void Initialize();

    bool isInitialized = false, appHasBeenJustLaunched = true;
    bool hasSessionToTell = false;  // as soon as the player has agreed
};
