#include "shop/screen/UIShopDefaultSection.h"

#include <cmath>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ShopConfigurationHandler.h"
#include "menu/doors/Promotions.h"
#include "menu/doors/Purchases.h"
#include "rewards/boxes/BoxInfo.h"
#include "shop/screen/UIShopPopup.h"

REGISTER(UIShopDefaultSection, UIScrollableArea) {
    FIELDS(titleTransform, descriptionTransform, footerTransform, childContainer, tfSectionName, tfSectionDescription, oddsEntry, spacing,
           maxCols);
}

static bool HasDescription(const ShopSectionConfig& section) {
    const std::string& key = section.SectionDescription;
    if (key.empty() || key == "none") return false;
    const IPurchases* purchases = RoomAbove<IPurchases>();
    return key != "no_interstitial_for_purchaser" || !(purchases && purchases->HasPaid());
}

/// The product, or what an offer sells in its place now.
static const ProductData& OnSale(const ProductData& product) {
    const IPromotions* promotions = RoomAbove<IPromotions>();
    const std::optional<std::string> other = promotions ? promotions->TryGetReplacementProduct(product.ID) : std::nullopt;
    const ProductData* found = other ? ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(*other) : nullptr;
    return found ? *found : product;
}

void UIShopDefaultSection::OnCreate(const std::any& data, UISectionScroller&) {
    const ShopSectionConfig* section = UIShopPopup::FindSection(data);
    if (!section) return;
    const auto* odds = oddsEntry->Get<OddsEntry>();
    oddsEntry->SetActive(section->SectionID == "Boxes" && ConfigurationHandlers::Current().OddsConfigs->IsIDEnabled(odds->EntryID));
    descriptionTransform->Object().SetActive(HasDescription(*section));
    WriteTexts(*section);
    for (const ProductData* product : section->Purchases) products.push_back(OnSale(*product));

    myTemplate = UIShopPopup::GetPurchaseItemTemplate(section->ItemTemplateName);
    elementSize = RectPlace::Of(myTemplate->Object()).Size();
    const float head = titleTransform->Height() + (HasDescription(*section) ? descriptionTransform->Height() : 0);
    const int rows = (static_cast<int>(products.size()) + maxCols - 1) / maxCols;
    const float grid = rows > 0 ? static_cast<float>(rows) * (elementSize.y + spacing.y) - spacing.y : 0;
    RectPlace::Of(Object()).SetHeight(head + grid + footerTransform->Height());
    childContainer->SetAnchoredPosition({childContainer->AnchoredPosition().x, -head});
}

void UIShopDefaultSection::WriteTexts(const ShopSectionConfig& section) {
    tfSectionName->SetKey(section.SectionName);
    if (HasDescription(section)) tfSectionDescription->SetKey(section.SectionDescription);
}

void UIShopDefaultSection::OnRefreshData(const std::any& data) {
    const ShopSectionConfig* section = UIShopPopup::FindSection(data);
    if (!section) return;
    WriteTexts(*section);
    for (size_t i = 0; i < std::min(itemList.size(), section->Purchases.size()); i++) {
        products[i] = OnSale(*section->Purchases[i]);
        if (itemList[i]) itemList[i]->Setup(products[i]);
    }
}

bool UIShopDefaultSection::OnInstantiate(int phase) {
    const int count = static_cast<int>(products.size());
    if (phase < count) {
        UIShopPurchaseItem& item = SceneObject::Clone(*myTemplate, &childContainer->Object());
        item.Object().SetActive(true);
        item.Setup(products[static_cast<size_t>(phase)]);
        Place(item, phase);
        item.Object().SetActive(false);
        itemList.emplace_back(&item);
    }
    return phase >= count - 1;
}

void UIShopDefaultSection::Place(UIShopPurchaseItem& item, int index) const {
    const auto row = static_cast<float>(index / maxCols), column = static_cast<float>(index % maxCols);
    const float middle = static_cast<float>(maxCols - 1) / 2;
    RectPlace& place = RectPlace::Of(item.Object());
    place.SetAnchorMin({0.5f, 1});
    place.SetAnchorMax({0.5f, 1});
    place.SetPivot({0.5f, 0.5f});
    place.SetAnchoredPosition({(column - middle) * std::trunc(elementSize.x + spacing.x),
                               -std::trunc(elementSize.y / 2) - row * std::trunc(elementSize.y + spacing.y)});
}

bool UIShopDefaultSection::OnShow(int phase, bool) {
    const int count = static_cast<int>(itemList.size());
    if (phase < count && itemList[static_cast<size_t>(phase)]) itemList[static_cast<size_t>(phase)]->Object().SetActive(true);
    return phase + 1 >= count;
}

void UIShopDefaultSection::OnHide() {
    for (const auto& item : itemList)
        if (item) item->Object().SetActive(false);
}

void UIShopDefaultSection::OnDestroying() {
    for (const auto& item : itemList)
        if (item) item->Object().DestroyNow();
    itemList.clear();
}
