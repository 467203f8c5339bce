#pragma once

#include "progression/collections/UICollectionItem.h"
#include "ui/popups/InputBlock.h"
#include "ui/screens/UIObject.h"

/// What the player's collections are worth together, and below that each one with its pieces: they are upgraded and bought right here.
class UICollectionsPage final : public UIPage {
public:
    Ref<CollectionsListAdapter> scroller;

    /// A collection shows how much more it is worth; the player waits for it.
    bool IsUpgradeItem() const { return isAnimating; }
    void SetUpgradeItem(bool isUpgrading);
    /// One of the boxes that hold such pieces. It is opened at once and leads back here.
    void BuyBox(const ProductData& box);

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override;
    void OnBtBackRelease() { OnBackButton(); }

private:
    void ShowCollections();

    bool isAnimating = false;
    InputBlock upgrading;
};
