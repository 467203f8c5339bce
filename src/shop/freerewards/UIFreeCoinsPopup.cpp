#include "shop/freerewards/UIFreeCoinsPopup.h"

#include <map>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "engine/data/Numbers.h"
#include "engine/objects/Layout.h"
#include "menu/Menu.h"
#include "menu/doors/Notices.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "protocol/Boxes.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/prizes/ProductPicture.h"
#include "shop/freerewards/FreeCoinsDataHandler.h"
#include "shop/freerewards/LadderPrizes.h"
#include "shop/freerewards/ProgressiveRewardAdContent.h"
#include "ui/GameSounds.h"
#include "ui/popups/ShopParticles.h"
#include "ui/screens/UIManager.h"

REGISTER(FreeBonusView) {
    FIELDS(ready, waiting, countdown);
}
REGISTER(UIFreeCoinsPopup, UIPopup) {
    FIELDS(coins, chest, loginRoot, loginChoiceRoot, ladderRoot, noVideosRoot, freeRewardsContent, tfFreeCoins, tfLoginPrize,
           tfLoginChoicePrize, freeRewardsTimerTime, step);
    METHODS(Signal_OnCollectFreeCoins, Signal_OnCollectFreeBox, Signal_OnLoginWithFacebookRelease, Signal_OnLoginWithAppleRelease);
}

void FreeBonusView::Show(bool isReady, float secondsLeft) {
    ready->SetActive(isReady);
    waiting->SetActive(!isReady);
    if (!isReady) countdown->SetText(secondsLeft < 0 ? "--:--:--" : UIUtils::SecondsToTimeString(secondsLeft, "0"));
}

// Coming and going

void UIFreeCoinsPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShopParticles::Stop();
    const FreeCoinsDataHandler& bonus = *FreeCoinsDataHandler::Instance();
    tfFreeCoins->SetText("+" + Numbers::Grouped(bonus.FreeCoinsBonusAmount()));
    chest->Object().SetActive(bonus.IsFreeChestActive());
    ShowLoginPrize();
    SetCollecting(false);
    if (IVideoLadder* videos = RoomAbove<IVideoLadder>()) {
        videos->Won.WhileActive(this, &UIFreeCoinsPopup::ProgressiveRewardSuccess);
        videos->Failed.WhileActive(this, &UIFreeCoinsPopup::ProgressiveRewardFail);
        videos->Renewed.WhileActive(this, &UIFreeCoinsPopup::RefreshProgressiveRewards);
    }
    InstantiateProgressiveRewards();
}

void UIFreeCoinsPopup::InvokeHideEnd() {
    SetCollecting(false);
    ShopParticles::Play();
    UIPopup::InvokeHideEnd();
}

void UIFreeCoinsPopup::OnBackButton() {
    if (!IsAnimating()) Left.Raise();
    UIPopup::OnBackButton();
}

void UIFreeCoinsPopup::OnFrame() {
    const FreeCoinsDataHandler& bonus = *FreeCoinsDataHandler::Instance();
    coins->Show(bonus.IsFreeCoinsBonusReady(), bonus.TimeToNextFreeCoinsBonus());
    chest->Show(bonus.IsFreeChestBonusReady(), bonus.TimeToNextFreeChestBonus());
    const IVideoLadder* videos = RoomAbove<IVideoLadder>();
    const int seconds = videos ? videos->GetResetTime() : -1;
    freeRewardsTimerTime->Object().SetActive(seconds > 0);
    if (seconds > 0) freeRewardsTimerTime->SetText(Translation::Text("reset_in") + UIUtils::SecondsToTimeString(seconds, "0"));
}

void UIFreeCoinsPopup::ShowLoginPrize() {
    const GeneralConfigHandler& general = *ConfigurationHandlers::Current().GeneralConfigs;
    const FacebookLoginPrizeInfo prize = general.GetLoginPrizeInfo();
    const bool canWin = !Menu::IsSignedInWithFacebook() && prize.amount > 0;
    const bool hasApple = GolfLoginFlow::Instance()->CanSeeAppleLogin();
    loginRoot->SetActive(canWin && !hasApple);
    loginChoiceRoot->SetActive(canWin && hasApple && general.GetBoolValue("appleLoginFbBtnVisible", false));
    if (!canWin) return;
    const std::string text = Translation::Text("menu_login_fb_prize", {{"$q", ProductPicture::Of(prize.productID).Describe(prize.amount)}});
    for (const Ref<Text>& each : {tfLoginPrize, tfLoginChoicePrize}) each->SetText(text);
}

// Every few hours

void UIFreeCoinsPopup::Signal_OnCollectFreeCoins() {
    if (IsAnimating()) return;
    CoinsTapped.Raise();
    UIManager::Instance->Hide(*this);
    FreeCoinsDataHandler& bonus = *FreeCoinsDataHandler::Instance();
    if (bonus.AsksToSignInFirst()) return;
    bonus.CollectCoinsInPopup([] {  // the box still waits here
        if (FreeCoinsDataHandler::Instance()->IsFreeChestBonusReady()) UIManager::Instance->Show<UIFreeCoinsPopup>();
    });
}

void UIFreeCoinsPopup::Signal_OnCollectFreeBox() {
    if (IsAnimating()) return;
    BoxTapped.Raise();
    UIManager::Instance->Hide(*this);
    BoxesManager::Instance()->OpenBox(BoxCategory::free, BoxOpening::NONE, false);
}

bool UIFreeCoinsPopup::CanSignIn() const {
    return !IsAnimating() && GolfNetworkManager::Instance()->IsConnected();
}
void UIFreeCoinsPopup::Signal_OnLoginWithFacebookRelease() {
    if (!CanSignIn()) return;
    UIManager::Instance->Hide(*this);
    GolfLoginFlow::Instance()->LoginWithFacebook();
}
void UIFreeCoinsPopup::Signal_OnLoginWithAppleRelease() {
    if (!CanSignIn()) return;
    UIManager::Instance->Hide(*this);
    GolfLoginFlow::Instance()->LoginWithApple();
}

// The ladder

static ProgressiveRewardAdContent::State StateOf(int position, const golf::video_progressive& ladder) {
    using Step = ProgressiveRewardAdContent;
    return position + 1 == ladder.prize_index ? Step::Idle : position + 1 < ladder.prize_index ? Step::Collected : Step::Disabled;
}

void UIFreeCoinsPopup::InstantiateProgressiveRewards() {
    for (const auto& each : allProgressiveRewardAdContent)
        if (each) each->Object().DestroyNow();
    allProgressiveRewardAdContent.clear();
    const IVideoLadder* videos = RoomAbove<IVideoLadder>();
    const golf::video_progressive* ladder = videos ? videos->Ladder() : nullptr;
    const bool hasSteps = ladder && !ladder->prize_list.empty();
    ladderRoot->SetActive(hasSteps);
    noVideosRoot->SetActive(!hasSteps);
    if (!hasSteps) return;
    std::map<int, int> sizes;  // by product: the next prize of a kind looks larger
    for (const golf::item_won& prize : ladder->prize_list) {
        const int position = static_cast<int>(allProgressiveRewardAdContent.size());
        auto* made = Layout::Create(step, freeRewardsContent.Get())->Get<ProgressiveRewardAdContent>();
        made->Setup(position, prize, ++sizes[prize.items_id], StateOf(position, *ladder));
        made->Tapped.Once(this, &UIFreeCoinsPopup::CollectProgressiveReward);
        allProgressiveRewardAdContent.emplace_back(made);
    }
}

void UIFreeCoinsPopup::RefreshProgressiveRewards() {
    constexpr float betweenSteps = 0.1f;  // seconds
    const auto isBegun = [this] {
        return !allProgressiveRewardAdContent.empty() &&
               allProgressiveRewardAdContent.front()->GetCurrentState() == ProgressiveRewardAdContent::Collected;
    };
    const bool wasBegun = isBegun();
    InstantiateProgressiveRewards();
    if (!wasBegun || isBegun() || allProgressiveRewardAdContent.empty()) return;
    GameSounds::Play("popup_in", 0.5f);
    float delay = 0;
    for (const auto& each : allProgressiveRewardAdContent) each->ComeAgain(std::exchange(delay, delay + betweenSteps));
}

void UIFreeCoinsPopup::CollectProgressiveReward() {
    if (isCollectingReward) return;
    SetCollecting(true);
    RoomAbove<IVideoLadder>()->Watch();
}

void UIFreeCoinsPopup::SetCollecting(bool isCollecting) {
    if (std::exchange(isCollectingReward, isCollecting) != isCollecting) INotices::SetFriendsPaused(isCollecting);
}

Routine UIFreeCoinsPopup::OnProgressiveRewardCollectAnimationEnded() {
    co_await Seconds(1);  // coins and gems fly
    SetCollecting(false);
}

void UIFreeCoinsPopup::ProgressiveRewardSuccess(IVideoLadder::Prize& prize) {
    const golf::video_progressive* ladder = RoomAbove<IVideoLadder>()->Ladder();
    Vector3 from = Object().Position();
    for (size_t i = 0; i < allProgressiveRewardAdContent.size() && ladder; i++) {
        if (allProgressiveRewardAdContent[i]->GetCurrentState() == ProgressiveRewardAdContent::Idle)
            from = allProgressiveRewardAdContent[i]->PrizePosition();
        allProgressiveRewardAdContent[i]->SetState(StateOf(static_cast<int>(i), *ladder));
    }
    if (prize.boxId) {
        SetCollecting(false);  // the page of the box holds friends back itself
        UIManager::Instance->Hide(*this);
    } else {
        Start(OnProgressiveRewardCollectAnimationEnded());
    }
    LadderPrizes::Collect(prize, from, UIManager::Instance->FindShown("UIShopPage") != nullptr);
}
