#pragma once

#include "customization/screens/UIClubItem.h"

/// On the card of a club in a match: what an upgrade since the last one is good for. Its bars grow once more, with a word on each.
class ClubInMatch final : public Component {
public:
    Ref<SceneObject> gainPlate;
    Ref<Text> tfGain;

    void OnEnable() override;

private:
    void Tell(const std::string& stat);
    Routine ShowGains();
};
