#pragma once

#include "engine/objects/Component.h"
#include "menu/MenuElement.h"

/// The place for a button of the present promotion. Only players without rush matches have room for it.
class UILobbyButton final : public Component, public MenuElement {
public:
    Ref<SceneObject> content;

    /// When the home page opens; what it shows stays while there is a promotion.
    void Setup(MenuMoment moment) override;
};
