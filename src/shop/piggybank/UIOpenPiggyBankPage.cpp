#include "shop/piggybank/UIOpenPiggyBankPage.h"

#include <algorithm>

#include "core/text/Translation.h"
#include "menu/CollectCurrency.h"
#include "menu/UIHeader.h"
#include "presentation/stage/Elements3D.h"
#include "rewards/BoxData.h"
#include "rewards/Delivery.h"
#include "shop/piggybank/PiggyBankPopups.h"
#include "ui/screens/UIManager.h"

REGISTER(UIOpenPiggyBankPage, UIOpeningPage) {
    FIELDS(spawnPoint);
}

void UIOpenPiggyBankPage::SetReceivedItems(Prizes items) {
    isFromShop = UIManager::Instance->FindShown("UIShopPage") != nullptr;
    const auto cards = std::ranges::stable_partition(items, [](const std::shared_ptr<BoxItem>& item) {
        return (item->type == BoxItem::softCurr || item->type == BoxItem::hardCurr) && !item->duplicateItem;
    });
    Delivery::CreditAll(money);  // of a page that never showed
    money.assign(items.begin(), cards.begin());
    TakeContents({cards.begin(), cards.end()});
}

void UIOpenPiggyBankPage::EnterScene() {
    Elements3D* scenes = Elements3D::Instance();
    Expect(scenes != nullptr, "the piggy bank needs the stage behind the menus");
    scenes->OnOpenPiggyBankEnter();
    UseScene(*scenes->PiggyBankRoot);
}

void UIOpenPiggyBankPage::InvokeShowStart() {
    UIOpeningPage::InvokeShowStart();
    UIManager::Instance->Get<UIHeader>()->SetPageDescriptionText(Translation::Text("piggy_bank_page_description"));
    BeginBox(false);
}

void UIOpenPiggyBankPage::InvokeShowEnd() {
    UIManager::Instance->Hide<UIPiggyBankPopup>();
    UIOpeningPage::InvokeShowEnd();
}

void UIOpenPiggyBankPage::InvokeHideEnd() {
    Delivery::CreditAll(money);
    money.clear();
    UIOpeningPage::InvokeHideEnd();
    if (Elements3D* scenes = Elements3D::Instance()) scenes->OnOpenPiggyBankExit();
}

void UIOpenPiggyBankPage::SetupBox(Box3d& box) {
    const BoxData* look = Assets::Find<BoxData>("piggyBank");
    Expect(look != nullptr, "the piggy bank has no look");
    box.Setup(*look);
}

void UIOpenPiggyBankPage::OnBurst() {
    int coins = 0, gems = 0;
    for (const auto& sum : money) {
        (sum->earning.IsHardCurrency() ? gems : coins) += sum->earning.Amount();
        CollectCurrency(sum->earning, spawnPoint->Position());
    }
    UIManager::Instance->Get<UIHeader>()->PlaySlidingTextFeedback(coins, gems);
}

void UIOpenPiggyBankPage::ShowWhereItCameFrom() {
    UIManager::Instance->Show(isFromShop ? "UIShopPage" : "UIMain");
}
