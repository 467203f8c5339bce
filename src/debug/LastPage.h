#pragma once

#include <string>

#include "engine/objects/Component.h"

/// Opens the page that was up when the game ended a moment ago: a restart after each change then leads back to what is being worked on.
class LastPage final : public Component {
public:
    void OnStart() override;
    void OnFrame() override;

private:
    std::string wanted, known;
};
