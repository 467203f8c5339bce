#include "luckyshot/LuckyShotPrize.h"

#include "luckyshot/LentEquipment.h"
#include "luckyshot/UIBoxPrizePopup.h"
#include "matchview/camera/CameraManager.h"
#include "menu/UIHeader.h"
#include "menu/doors/PrizePopup.h"
#include "rewards/Delivery.h"
#include "rewards/boxes/BoxesManager.h"
#include "ui/screens/UIManager.h"

/// Where the coins fly to. Nothing leads away from there.
static void ShowBalance(bool on) {
    UIHeader& header = *UIManager::Instance->Get<UIHeader>();
    header.EnableCurrencyButtons(!on);
    if (!on) return UIManager::Instance->Hide(header);
    header.SetupLayout(UIHeader::Layout::HideAll);
    UIManager::Instance->Show<UIHeader>();
}

void LuckyShotPrize::Take(const Question::Answer<golf::minigame_response>& answer) {
    const golf::minigame_response* prize = answer.Success();
    if (!prize) return;
    const Delivery delivery(*answer);
    boxId = BoxesManager::IsBox(static_cast<int>(prize->timed_bag_id)) ? static_cast<int>(prize->timed_bag_id) : 0;
    isVideoCardAvailable = prize->video_card_available;
    contents = boxId ? delivery.Take(prize->items_won) : delivery.Take(std::vector{prize->prize.OrDefault()});
}

void LuckyShotPrize::Abandon() {
    if (UIManager::Instance->FindShown("UIGenericPrizePopup")) ShowBalance(false);
    Credit();
}

void LuckyShotPrize::Credit() {
    Delivery::CreditAll(std::exchange(contents, {}));
}

Routine LuckyShotPrize::Show(bool isGolden, const LentEquipment* lent) {
    IPrizePopup* popup = RoomAbove<IPrizePopup>();
    if (boxId) {
        Routine opening = OpenBox(isGolden, lent);
        co_await opening;
    } else if (popup) {
        ShowBalance(true);
        popup->Show({.titleKey = "prize_acquired_panel_title", .item = contents.front()});
        do co_await NextFrame();
        while (UIManager::Instance->FindShown("UIGenericPrizePopup"));
        ShowBalance(false);
    }
    Credit();
}

Routine LuckyShotPrize::OpenBox(bool isGolden, const LentEquipment* lent) {
    UIManager& screens = *UIManager::Instance;
    screens.Get<UIBoxPrizePopup>()->SetupPopup(boxId, isGolden);
    screens.Show<UIBoxPrizePopup>();
    do co_await NextFrame();
    while (screens.FindShown("UIBoxPrizePopup"));

    lent->TakeOff();
    CameraManager::Instance()->SetGameplayCameraEnabled(false);
    BoxesManager::Instance()->OpenBox(BoxesManager::GetCategoryFromInt(boxId), BoxOpening::GoldenShot, isGolden);
    BoxesManager::Instance()->OnProgressiveChestResponse(std::exchange(contents, {}), isVideoCardAvailable);
    do co_await NextFrame();
    while (screens.FindShown("UIOpenBoxPage"));
    CustomizationDataHolder::EquipFromCardItem = false;
    CameraManager::Instance()->SetGameplayCameraEnabled(true);
}
