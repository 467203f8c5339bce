#pragma once

#include <string>
#include <vector>

#include "engine/picture/ParticleSystem.h"

/// Stops the particle effects below its object while something else is in front, and starts them again.
class UIDisableFxForPanelOrPopup final : public Component {
public:
    int siblingIdx = 0;
    std::vector<std::string> allowPanels, allowPopups;  // for those who decide when effects may play

    void ForceUpdate(bool canPlay);

    void OnWake() override;

private:
    std::vector<Ref<ParticleSystem>> fxList;
};
