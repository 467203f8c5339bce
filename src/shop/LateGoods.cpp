#include "shop/LateGoods.h"

#include "menu/UIPopupPriorityManager.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"
#include "shop/Store.h"
#include "ui/screens/UIManager.h"

REGISTER(LateGoods) {}

void LateGoods::OnWake() {
    Manager::OnWake();
    Store::Instance()->Delivered.Once(this, &LateGoods::Keep);
}

/// Whoever paid waits there, most likely.
static bool IsInShop() {
    const UIPopup* popup = UIManager::Instance->Popups().CurrentPopup();
    return popup && popup == UIManager::Instance->FindShown("UIShopPopup") && !popup->IsAnimating();
}

void LateGoods::Keep(const std::string&, Prizes& goods) {
    if (IsInShop()) {
        UIManager::Instance->Show<UIMultiplePrizePopup>()->Setup(std::exchange(goods, {}), {}, false);
        return;
    }
    waiting->insert(waiting->end(), goods.begin(), goods.end());  // paid at once: who knows when the page is clear
    UIPopupPriorityManager::GetOrCreate(true)->TurnOf(AutomaticPopup::LateGoods).Once(this, &LateGoods::Show);
}

void LateGoods::Show() {
    if (waiting->empty()) return;
    UIManager::Instance->Show<UIMultiplePrizePopup>()->Setup(std::exchange(*waiting, {}), {}, false);
}
