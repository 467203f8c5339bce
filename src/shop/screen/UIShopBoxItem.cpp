#include "shop/screen/UIShopBoxItem.h"

#include "config/ConfigurationHandlers.h"
#include "core/scene/DatabaseHandler.h"
#include "core/text/Translation.h"
#include "engine/data/Log.h"
#include "engine/data/Utf8.h"
#include "rewards/BoxData.h"
#include "rewards/boxes/BoxesManager.h"
#include "shop/screen/UIShopBoxInfoPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(UIShopBoxItem, UIShopPurchaseItem) {
    FIELDS(QuantityPanel, costContainer, openContainer, tfQuantity, tfProductName, tfOpen, price, productIcon, cardBg, back);
    METHODS(Signal_OnBagRelease);
}

void UIShopBoxItem::Setup(const ProductData& purchase) {
    currentData = purchase;
    const BoxConfig* box = ConfigurationHandlers::Current().BoxesConfigs->GetBoxConfig(purchase.ProductId);
    if (!box) {
        Log::Warning("the shop sells {}, whose box {} doesn't exist", purchase.ID, purchase.ProductId);
        return Object().SetActive(false);
    }
    const int owned = BoxesManager::Instance()->GetBoxAmount(box->Category);
    userOwnsThisBag = owned > 0;
    openContainer->SetActive(userOwnsThisBag);
    QuantityPanel->SetActive(userOwnsThisBag);
    costContainer->SetActive(!userOwnsThisBag);
    tfQuantity->SetText(std::to_string(owned));
    tfOpen->SetText(Utf8::Upper(Translation::Text("menu_open")));
    price->SetupAndActivate(purchase.PurchasePrice, purchase.PurchaseCurrency);

    const std::string category(Name(box->Category));
    tfProductName->SetKey("shop_" + category + "_box");
    if (const BoxData* look = DatabaseHandler::GetDatabaseOfType<BoxDatabase>().Get(category)) {
        productIcon->SetSprite(look->icon.Get());
        back->SetColor(look->light);
        cardBg->SetSprite(look->shopUIInfo.BackgroundSprite.Get());
    }
}

void UIShopBoxItem::Signal_OnBagRelease() {
    if (!userOwnsThisBag) {
        UIManager::Instance->Get<UIShopBoxInfoPopup>()->Setup(currentData);
        UIManager::Instance->Show<UIShopBoxInfoPopup>();
        return;
    }
    BoxesManager::Instance()->OpenBox(BoxesManager::GetCategoryFromInt(currentData.ProductId), BoxOpening::NONE, false, true);
}
