#include "menu/UILobbyButton.h"

#include "config/FeatureSwitches.h"
#include "core/utils/GameUtils.h"
#include "engine/objects/Layout.h"
#include "menu/doors/Promotions.h"

REGISTER(UILobbyButton) {
    Field("lobbyContent", &UILobbyButton::content);
}

void UILobbyButton::Setup(MenuMoment moment) {
    if (moment != MenuMoment::Shown) return;
    const bool isRushEnabled = RushGameplayTypeConfig::IsRushEnabled();
    IPromotions* promotions = RoomAbove<IPromotions>();
    const std::string widget = promotions && !isRushEnabled ? promotions->LobbyButton() : "";
    Object().SetActive(!widget.empty());
    if (isRushEnabled) return;
    if (widget.empty())
        GameUtils::DestroyChildren(*content, true);
    else if (content->ChildCount() == 0)
        Layout::Create(widget, content.Get());
}
