#include "progression/collections/UICollectionsPage.h"

#include "config/handlers/ProductsDataHandler.h"
#include "core/text/Translation.h"
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "menu/doors/Purchases.h"
#include "progression/collections/GolfCollectionsManager.h"
#include "rewards/boxes/BoxesManager.h"
#include "ui/screens/UIManager.h"

REGISTER(UICollectionsPage, UIPage) {
    FIELDS(scroller);
    METHODS(OnBtBackRelease);
}

void UICollectionsPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    UIManager& screens = *UIManager::Instance;
    screens.Show<UISharedBackground>();
    screens.Hide<UIFooter>();
    UIHeader& header = *screens.Show<UIHeader>();
    header.SetupLayout(UIHeader::Layout::ShowPageName);
    header.SetPageDescriptionText(Translation::Text("collection_title"));
    GolfCollectionsManager::Instance()->OnCollectionsStatusChangedAction.WhileActive(this, &UICollectionsPage::ShowCollections);
    ShowCollections();
}

void UICollectionsPage::InvokeHideEnd() {
    UIManager::Instance->Hide<UISharedBackground>();
    UIPage::InvokeHideEnd();
}

void UICollectionsPage::ShowCollections() {
    scroller->Initialize(GolfCollectionsManager::Instance()->GetGolfCollectionsList());
}

void UICollectionsPage::OnBackButton() {
    if (!isAnimating) UIPage::OnBackButton();
}

void UICollectionsPage::SetUpgradeItem(bool isUpgrading) {
    if (std::exchange(isAnimating, isUpgrading) == isUpgrading) return;
    upgrading = isUpgrading ? InputBlock::Hold() : InputBlock();
}

void UICollectionsPage::BuyBox(const ProductData& box) {
    if (IPurchases* shop = RoomAbove<IPurchases>())
        shop->Checkout(box.ID, [boxId = box.ProductId](Prizes&) { BoxesManager::Instance()->OpenBoughtBox(boxId, "UICollectionsPage"); });
}
