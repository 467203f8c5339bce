#pragma once

#include <string>

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "rewards/cards/UIOpeningPage.h"

/// Opens a box, and shows what was in it card by card. The server gives everything at the moment at which it opens the box; here coins and
/// gems are credited with their cards, or when the page closes, whichever comes first.
class UIOpenBoxPage final : public UIOpeningPage {
public:
    Ref<SceneObject> stockRoot, stockBadge;
    Ref<Text> tfStockBadgeLabel;
    Ref<ImageView> stockImage;

    /// What it opens when it's shown next. BoxesManager calls this.
    void Prepare(const BoxOpening& next);
    /// The server was asked what is in the box, and hasn't told.
    bool AwaitsContents() const { return isAsking && Object().IsActive(); }
    void ReceivedItems(Prizes items);
    /// Contents that are known before the box is opened.
    void ReceiveItemsEarlier(Prizes items);
    /// The prize of the card that waited for a video.
    void OnVideoAdResponseSuccess(const Prizes& items);

    void OnBtStockRelease();

    void InvokeShowStart() override;
    void InvokeShowEnd() override;
    void InvokeHideEnd() override;

protected:
    void EnterScene() override;
    void SetupBox(Box3d& box) override;
    bool MayOpen() const override;
    void OnOpened() override;
    void ShowWhereItCameFrom() override;
    int DefineSpawnSetup() const override;
    CustomizationItemRarity GetDefaultRarityType() const override;
    void OnAllTokensShown() override;

private:
    void BeginBox(bool isAnother);
    void SetupStock();
    void AskForContents();

    BoxOpening opening;
    bool isAsking = false;
    bool isAnotherBox = false;  // without leaving the page
    std::string returnTo;       // the screen above the home page that it came from
};
