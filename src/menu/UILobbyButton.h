#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "menu/MenuElement.h"

/// The place for a button of the present promotion. Only players without rush matches have room for it.
class UILobbyButton final : public Component, public MenuElement {
public:
    Ref<SceneObject> content;

    /// When the home page opens, and whenever another promotion has its turn.
    void Setup(MenuMoment moment) override;

private:
    void Refresh();

    std::string shown;  // the layout that stands there
};
