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

void LateGoods::Keep(const std::string&, Prizes& goods) {
    waiting->insert(waiting->end(), goods.begin(), goods.end());  // paid at once: who knows when the page is clear
    UIPopupPriorityManager::GetOrCreate(true)->TurnOf(AutomaticPopup::LateGoods).Once(this, &LateGoods::Show);
}

void LateGoods::Show() {
    if (waiting->empty()) return;
    UIManager::Instance->Show<UIMultiplePrizePopup>()->Setup(std::exchange(*waiting, {}), {}, false);
}
