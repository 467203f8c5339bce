#pragma once

#include "config/RoomsAbove.h"
#include "engine/objects/Component.h"

/// Lets the rooms below clear the content packs on this device. There from the start: later packs may be in use.
class ContentPackCache final : public Component, public IContentPackCache {
public:
    void OnWake() override { ServeRoomsBelow<IContentPackCache>(this); }
    bool Clear() override;
};
