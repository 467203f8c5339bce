#pragma once

#include <string>

#include "engine/objects/Component.h"

/// On a button that leads to a screen: it isn't there while that screen is no part of the game. <UIWayTo screen="UIShopPage"/>
class UIWayTo final : public Component {
public:
    std::string screen;  // its class

    void OnWake() override;
};
