#pragma once

#include <any>

#include "config/handlers/ProductsDataHandler.h"
#include "engine/canvas/Canvas.h"
#include "menu/UIHeader.h"
#include "menu/doors/Shop.h"
#include "shop/screen/UIShopPurchaseItem.h"
#include "ui/screens/UIObject.h"
#include "ui/scrolling/UISectionScroller.h"

struct ShopSectionConfig;

/// The shop: a long list of sections from the sheet "shopSections". Shown as a page, by UIShopPage, or as a popup over any other screen.
///
/// A section of the sheet is a layout of the name that stands there, whose root is a UIScrollableArea; it gets the section's id as data.
/// One without a layout is left out, and so is one whose ShouldExist() says no.
class UIShopPopup final : public UIPopup {
public:
    Ref<UISectionScroller> ShopScroller;
    Ref<CanvasGroup> cachedCanvasGroup;
    Ref<SceneObject> AddedFooter;     // shown only when it's a popup
    Ref<SceneObject> PromoDisplayGo;  // where promotions show, when it's a page
    Ref<SceneObject> OwnOffersGo;     // whose offers open by themselves over the shop

    static inline std::string AreaToBeShownAtStartup;  // of the next showing
    static inline std::string SectionShownAtStartup;   // of this one: where the visit began
    static inline bool IsFromMainButton = false;       // of the home page, for free rewards

    bool IsShownAsPopup() const { return AddedFooter->IsActiveSelf(); }
    void ToggleAddedFooter(bool enabled) { AddedFooter->SetActive(enabled); }
    void AnimateToSection(const std::string& sectionName);
    /// Makes the sections anew that have come or gone, and fills in the others.
    void RefreshItems();

    // For its sections
    static const ShopSectionConfig* FindSection(const std::any& id);
    /// Never null.
    static UIShopPurchaseItem* GetPurchaseItemTemplate(const std::string& name);

    // Purchases that lead to another page
    void OnBoxBought(const ProductData& product);
    void OnOfferBoxBought(const ProductData& product, const std::string& offer);

    void Signal_OnBtBackRelease();

    void OnWake() override;
    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnLateFrame() override;
    void OnBackButton() override;
    void PlayShowSound() override {}
    void PlayHideSound() override;

private:
    std::vector<ScrollableAreaConfiguration> Sections() const;
    /// How a visit is told of that began nowhere in particular.
    static std::string UsualStart();
    void OnBagBought(const ProductData& box, const std::string& backTo);

    UIHeader::Look headerBefore;  // when it's a popup
    float previousPosition = 0;
};

/// The shop as one of the footer's pages.
class UIShopPage final : public UIPage {
public:
    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void PlayHideSound() override {}
};

/// Leads rooms below to the shop, also before its screen is made.
class ShopDoor final : public Component, public IShop {
public:
    void SetStart(const std::string& section, bool isFromMainButton) override;
    void AnimateToSection(const std::string& section) override;
    void ToggleAddedFooter(bool on) override;
    bool HasTimedCallPending() const override;
    void RefreshItems() override;

    void OnWake() override { ServeRoomsBelow<IShop>(this); }
};
