#pragma once

#include <string>

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "rewards/boxes/Box3d.h"
#include "rewards/cards/UICardsSpawnPage.h"

/// Opens a box, and shows what was in it card by card. The server gives everything at the moment at which it opens the box; here coins and
/// gems are credited with their cards, or when the page closes, whichever comes first.
class UIOpenBoxPage final : public UICardsSpawnPage {
public:
    Ref<SceneObject> tapToOpen, collectAll, btBack, stockRoot, stockBadge;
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

    bool IsBoxOpened() const { return boxOpened; }

    void OnBtBackRelease();
    void OnBtStockRelease();
    void OnCollectAllRelease();

    void InvokeShowStart() override;
    void InvokeShowEnd() override;
    void InvokeHideEnd() override;
    void OnBackButton() override;
    void OnFrame() override;

protected:
    void EnterScene() override;
    int DefineSpawnSetup() const override;
    CustomizationItemRarity GetDefaultRarityType() const override;
    void OnAllTokensShown() override;

private:
    void BeginBox(bool isAnother);
    Routine SetupPage(bool openingAnother);
    void SetupStock();
    void Tap();
    void OpenBox();
    void AskForContents();
    bool MayOpen() const;
    Routine BoxReward();
    Routine SetupAfterSpawn();
    void TakeItems(Prizes items);
    void LetLeave();
    void ShowWhereItCameFrom();

    BoxOpening opening;
    Ref<Box3d> box3d;
    bool isReady = false, boxOpened = false, isAsking = false, itemsReceived = false, inputsEnabled = false;
    bool isHurried = false;  // the player taps faster than things happen
    double openTime = 0;     // on the game's clock
    std::string returnTo;    // the screen above the home page that it came from
    RoutineHandle preparing, spawning, laying, turning;
};
