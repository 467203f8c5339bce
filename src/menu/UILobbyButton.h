#pragma once

#include "menu/MenuElement.h"
#include "engine/objects/Component.h"

/// The place for a button of the present promotion. Only players without rush matches have room for it.
class UILobbyButton final : public Component, public MenuElement {
public:
    Ref<SceneObject> content;

    /// When the home page opens; what it shows stays while there is a promotion.
    void Setup(MenuMoment moment) override;
};
