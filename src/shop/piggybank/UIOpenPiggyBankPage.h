#pragma once

#include "rewards/cards/UIOpeningPage.h"

/// Breaks the piggy bank that the player has bought. Coins and gems fly out at once, everything else comes on cards; the last one is the
/// next bank.
class UIOpenPiggyBankPage final : public UIOpeningPage {
public:
    Ref<SceneObject> spawnPoint;  // from where the coins fly

    void SetReceivedItems(Prizes items);

    void InvokeShowStart() override;
    void InvokeShowEnd() override;
    void InvokeHideEnd() override;

protected:
    void EnterScene() override;
    void SetupBox(Box3d& box) override;
    int DefineSpawnSetup() const override { return static_cast<int>(m_kReceivedItems.size()); }
    void OnBurst() override;
    void ShowWhereItCameFrom() override;

private:
    Prizes money;
    bool isFromShop = false;
};
