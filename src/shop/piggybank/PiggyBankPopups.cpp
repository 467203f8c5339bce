#include "shop/piggybank/PiggyBankPopups.h"

#include "core/text/Translation.h"
#include "core/utils/GameUtils.h"
#include "engine/objects/Layout.h"
#include "rewards/boxes/BoxesManager.h"
#include "shop/piggybank/GolfPiggyBankManager.h"
#include "ui/screens/UIManager.h"

REGISTER(UIPiggyBankPopup, UIPopup) {
    FIELDS(tfTitle, piggyBankItem);
}
REGISTER(UIPiggyBankEarnedPopup, UIPopup) {
    METHODS(Signal_OnInfoButtonClick);
}
REGISTER(UIPiggyBankInfoBagPopup, UIPopup) {
    FIELDS(trParent, row);
}

void UIPiggyBankPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    GolfPiggyBankManager& manager = *GolfPiggyBankManager::Instance();
    if (!manager.GetStatus()) return;
    const std::string& level = manager.GetStatus()->id;
    tfTitle->SetText(manager.IsPiggyBankCompleted() ? Translation::Text("piggy_bank_full_title_popup")
                                                    : Translation::Text("piggy_bank_progress_title_popup", {{"$", level}}));
    piggyBankItem->Setup();
    manager.SetPiggyBankPopupShown();
    manager.PopupAppeared.Raise(level);
}

void UIPiggyBankEarnedPopup::InvokeHideEnd() {
    GolfPiggyBankManager::Instance()->SetPiggyBankEarnedPopupShown();
    UIPopup::InvokeHideEnd();
}

void UIPiggyBankEarnedPopup::Signal_OnInfoButtonClick() {
    UIManager::Instance->Show<UIPiggyBankInfoBagPopup>();
}

void UIPiggyBankInfoBagPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    for (const PiggyBank::PiggyBankPointsConfigData& box :
         GolfPiggyBankManager::Instance()->GetPiggyBankBagIdsListContainedOrderedByPoints()) {
        const SceneObject& made = *Layout::Create(row, trParent.Get());
        made.FindDeep("icon")->Get<ImageView>()->SetSprite(BoxesManager::GetBoxSpriteFromInt(box.boxId, false));
        made.GetInChildren<Text>()->SetText(Translation::Text("piggy_bank_info_bag_row_description", {{"$", std::to_string(box.points)}}));
    }
}

void UIPiggyBankInfoBagPopup::InvokeHideEnd() {
    GameUtils::DestroyChildren(*trParent, true);
    UIPopup::InvokeHideEnd();
}
