#include "menu/UILobbyButton.h"

#include "config/FeatureSwitches.h"
#include "core/utils/GameUtils.h"
#include "engine/objects/Layout.h"
#include "menu/doors/Promotions.h"

REGISTER(UILobbyButton) {
    Field("lobbyContent", &UILobbyButton::content);
}

void UILobbyButton::Setup(MenuMoment moment) {
    if (moment == MenuMoment::LanguageChanged) return;
    if (IPromotions* promotions = RoomAbove<IPromotions>()) promotions->LobbyButtonChanged.Once(this, &UILobbyButton::Refresh);
    Refresh();
}

void UILobbyButton::Refresh() {
    const IPromotions* promotions = RoomAbove<IPromotions>();
    const std::string widget = promotions && !RushGameplayTypeConfig::IsRushEnabled() ? promotions->LobbyButtonLayout() : "";
    if (std::exchange(shown, widget) != widget) {
        GameUtils::DestroyChildren(*content, true);
        if (!widget.empty()) Layout::Create(widget, content.Get());
    }
    Object().SetActive(!widget.empty());
}
