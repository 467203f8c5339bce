#include "menu/UIFreeCoinsButton.h"

#include <limits>

#include "config/ConfigurationManager.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "menu/Menu.h"
#include "menu/UIFooter.h"
#include "menu/doors/Boxes.h"
#include "menu/doors/FreeCoins.h"
#include "menu/doors/Shop.h"
#include "menu/doors/VideoLadder.h"
#include "net/GolfNetworkManager.h"
#include "ui/screens/UIManager.h"

REGISTER(UIFreeCoinsButton) {
    FIELDS(TfButtonTitle, TfButtonSubtitle, TfButtonTitleAlone, TfFreeCoinsCounter, FreeCoinsCounter, countDownShower, FreeChestIcon,
           FreeCoinsIcon, FreeRewardsIcon);
    METHODS(Signal_OnFreeCoinsRelease);
}

void UIFreeCoinsButton::SetupFreeCoins() {
    GolfNetworkManager* network = GolfNetworkManager::Instance();
    IFreeCoins* bonus = RoomAbove<IFreeCoins>();
    if (!network || !network->IsConnected()) return;
    countDownShower->OnTimeEnd.Remove(this, &UIFreeCoinsButton::SetupFreeCoins);
    if (bonus) bonus->OnRewardReadyListeners.Once(this, &UIFreeCoinsButton::SetupFreeCoins);
    IBoxes* boxes = RoomAbove<IBoxes>();
    if (Sprite* icon = boxes ? boxes->IconOf("free") : nullptr) FreeChestIcon->SetSprite(icon);

    const int ready = bonus ? bonus->IsFreeChestBonusReady() + bonus->IsFreeCoinsBonusReady() : 0;
    FreeCoinsCounter->SetActive(ready > 0);
    TfFreeCoinsCounter->SetText(std::to_string(ready));

    const float secondsLeft = Choose();
    FreeChestIcon->Object().SetActive(currentReward == RewardStatus::Chest);
    FreeCoinsIcon->Object().SetActive(currentReward == RewardStatus::Coins);
    FreeRewardsIcon->Object().SetActive(currentReward == RewardStatus::Ads);
    ShowTitles(secondsLeft);
}

float UIFreeCoinsButton::Choose() {
    const IFreeCoins* bonus = RoomAbove<IFreeCoins>();
    const IVideoLadder* videos = RoomAbove<IVideoLadder>();
    const bool hasVideos = videos && videos->Ladder();
    const auto readyNow = [this](RewardStatus reward) { return currentReward = reward, 0.0f; };
    if (bonus && bonus->IsFreeChestBonusReady()) return readyNow(RewardStatus::Chest);
    if (bonus && bonus->IsFreeCoinsBonusReady()) return readyNow(RewardStatus::Coins);
    if (hasVideos && !videos->IsFinished()) return readyNow(RewardStatus::Ads);

    const float coinsIn = bonus ? bonus->TimeToNextFreeCoinsBonus() : -1;
    const float videosIn = hasVideos ? static_cast<float>(videos->GetResetTime()) : std::numeric_limits<float>::max();
    const bool areBothLater = coinsIn > 0 && videosIn > 0;
    currentReward = coinsIn < videosIn || areBothLater ? RewardStatus::Coins : RewardStatus::Ads;
    return currentReward == RewardStatus::Coins ? coinsIn : videosIn;
}

void UIFreeCoinsButton::ShowTitles(float secondsLeft) {
    const bool isChest = currentReward == RewardStatus::Chest, isCoins = currentReward == RewardStatus::Coins;
    const char* title = isChest ? "menu_free_chest" : isCoins ? "menu_free_coins" : "menu_free_rewards";
    const bool counts = secondsLeft > 0;
    TfButtonTitle->SetText(Translation::Text(title));
    TfButtonTitleAlone->SetText(Translation::Text(title));
    TfButtonTitle->Object().SetActive(!counts);
    TfButtonTitleAlone->Object().SetActive(counts);
    TfButtonSubtitle->Object().SetActive(counts);
    if (!counts) {
        countDownShower->Reset();
        TfButtonSubtitle->SetText(Translation::Text("menu_collect_now"));
        return;
    }
    countDownShower->SetRemainigTime(secondsLeft);
    countDownShower->OnTimeEnd.Add(this, &UIFreeCoinsButton::SetupFreeCoins);
}

void UIFreeCoinsButton::Signal_OnFreeCoinsRelease() {
    const GeneralConfigHandler& general = *ConfigurationHandlers::Current().GeneralConfigs;
    GroupShopRevampTypes group = general.GetGroupShopRevampTypes();
    PlayerData* player = PlayerData::Instance();
    bool isBeginner = player && player->ActivityDetails->Level() < GeneralValues::GetMinLevelGroupShopRevampType();
    const bool isPopupOnly = currentReward == RewardStatus::Chest;  // the shop has no free box
    if (isPopupOnly || (isBeginner && group != GroupShopRevampTypes::Animations)) {
        Menu::Open("UIFreeCoinsPopup");
        return;
    }
    Menu::ShopVisited.Raise(Menu::ShopDoor::FreeCoinsButton);
    if (IShop* shop = RoomAbove<IShop>()) shop->SetStart("DailyOffers", true);
    Menu::Open("UIShopPage");
    UIManager::Instance->Get<UIFooter>()->OnRefreshBadgeState();
}
