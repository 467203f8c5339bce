#pragma once

#include <vector>

#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Text.h"
#include "shop/screen/UIShopPurchaseItem.h"
#include "ui/scrolling/UIScrollableArea.h"

struct ShopSectionConfig;

/// Products of the sheet in rows of three, under the name of their section. Its data is the section's id.
class UIShopDefaultSection final : public UIScrollableArea {
public:
    Ref<RectPlace> titleTransform, descriptionTransform, footerTransform, childContainer;
    Ref<Text> tfSectionName, tfSectionDescription;
    Ref<SceneObject> oddsEntry;  // of the section with the boxes
    Vector2 spacing{20, 70};
    int maxCols = 3;

    void OnCreate(const std::any& data, UISectionScroller& scroller) override;
    void OnRefreshData(const std::any& data) override;
    bool OnInstantiate(int phase) override;
    bool OnShow(int phase, bool fromAbove) override;
    void OnHide() override;
    void OnDestroying() override;

private:
    void WriteTexts(const ShopSectionConfig& section);
    void Place(UIShopPurchaseItem& item, int index) const;

    std::vector<ProductData> products;  // a new configuration may replace those of the sheet meanwhile
    Ref<UIShopPurchaseItem> myTemplate;
    Vector2 elementSize;
    std::vector<Ref<UIShopPurchaseItem>> itemList;
};
