#pragma once

#include <string>

#include "engine/canvas/Text.h"
#include "engine/objects/SceneObject.h"

class GolfPlayer;

/// The label above a ball: whose it is, and in a shootout how far it lies from the flag.
class PlayerUiObject final : public Component {
public:
    Ref<SceneObject> nameHandler, distanceHandler;
    Ref<::Text> nameText, distanceText;

    void SetName(const std::string& name);
    /// -1 measures the distance now.
    void EnableDistanceText(bool show, double distance);
    void ResetFlagDistance() { SetName({}); }

    void OnWake() override;
    void OnStart() override;

private:
    Ref<GolfPlayer> player;
};
