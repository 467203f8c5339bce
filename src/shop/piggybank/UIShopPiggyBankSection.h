#pragma once

#include "shop/piggybank/UIPiggyBankItem.h"
#include "ui/scrolling/UIScrollableArea.h"

class UIShopPiggyBankSection final : public UIScrollableArea {
public:
    Ref<UIPiggyBankItem> piggyItem;

    bool ShouldExist() override;
    void OnCreate(const std::any&, UISectionScroller&) override { piggyItem->Setup(); }
    void OnRefreshData(const std::any&) override { piggyItem->Setup(); }
    bool OnInstantiate(int) override { return true; }
};
