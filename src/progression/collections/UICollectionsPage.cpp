#include "progression/collections/UICollectionsPage.h"

#include "config/handlers/ProductsDataHandler.h"
#include "core/text/Translation.h"
#include "menu/Menu.h"
#include "menu/doors/Purchases.h"
#include "progression/collections/GolfCollectionsManager.h"
#include "rewards/boxes/BoxesManager.h"
#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(UICollectionsPage, UIPage) {
    Field("scroller", &UICollectionsPage::scroller);
    Method("OnBtBackRelease", &UICollectionsPage::OnBtBackRelease);
}

void UICollectionsPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    Menu::FramePage(Translation::Text("collection_title"));
    UIManager::Instance->Show<UISharedBackground>();
    GolfCollectionsManager::Instance()->OnCollectionsStatusChangedAction.Once(this, &UICollectionsPage::ShowCollections);
    ShowCollections();
}

void UICollectionsPage::InvokeHideEnd() {
    GolfCollectionsManager::Instance()->OnCollectionsStatusChangedAction.RemoveAll(this);
    UIManager::Instance->Hide<UISharedBackground>();
    Menu::UnframePage();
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
    if (isUpgrading)
        UIManager::Instance->Show<UIInputBlockingPopup>();
    else
        UIManager::Instance->Hide<UIInputBlockingPopup>();
}

void UICollectionsPage::BuyBox(const ProductData& box) {
    if (IPurchases* shop = RoomAbove<IPurchases>())
        shop->Checkout(box.ID, [boxId = box.ProductId](Prizes&) { BoxesManager::Instance()->OpenBoughtBox(boxId, "UICollectionsPage"); });
}
