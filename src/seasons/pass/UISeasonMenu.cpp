#include "seasons/pass/UISeasonMenu.h"

#include <algorithm>

#include "config/handlers/SeasonConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "core/time/TimeManager.h"
#include "menu/UICurrencyFeedback.h"
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "rewards/prizes/UIGenericPrizePopup.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"
#include "seasons/pass/UISeasonCongratulationsPopup.h"
#include "seasons/pass/UISeasonPassPopup.h"
#include "seasons/pass/UISeasonSkipRankPopup.h"
#include "seasons/pass/UISeasonUnlockPopup.h"
#include "seasons/pass/UISeasonWelcomePopup.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UISeasonMenu, UIPage) {
    FIELDS(scroller, passSection, prizeSection, seasonItemPool, bar, nextInterestingPrize, countDownShower, background, headerImage,
           barSection, footerBackground, rowShadow, rowMainColor, tfTitle, tfBarDescription, tfExtended, activeGroup, extendedGroup,
           timerBadge, btPass, btClaimAll, btnHeaderWelcome);
    METHODS(Signal_OnPassRelease, Signal_OnClaimAllRelease, Signal_OnWelcomeRelease, Signal_OnBackRelease);
}

namespace {

constexpr float rowHeight = 240, rowPassHeight = 160;  // units
constexpr const char *passArea = "Pass", *prizesArea = "Prizes";

SeasonManager& Season() {
    return *SeasonManager::Instance();
}

}  // namespace

// Coming and going

void UISeasonMenu::InvokeShowStart() {
    constexpr int belowPanels = 6;
    Offset = BaseOffset - belowPanels;
    UIPage::InvokeShowStart();
    gemsErrand = {};
    shownSeason = Season().seasonId;
    SetupBars();
    BuildScroller();
    nextInterestingPrize->Init();

    SeasonManager& season = Season();
    season.OnSeasonStatusChanged.WhileActive(this, &UISeasonMenu::OnSeasonStatusChanged);
    season.OnSeasonPrizeClaimed.WhileActive(this, &UISeasonMenu::OnSeasonPrizeClaimed);
    season.OnPlayerBecomePremium.WhileActive(this, &UISeasonMenu::OnPlayerBecomePremium);
    season.OnRankSkipped.WhileActive(this, &UISeasonMenu::OnRankSkipped);
    timerBadge->SetActive(season.IsSeasonTimerBadgeVisible());
    if (timerBadge->IsActiveSelf()) season.SaveSeasonTimerBadge();
    Paint();
    SetHeader();
    SetFooter();
    autoScroll = Start(ScrollByItself());
}

void UISeasonMenu::SetupBars() {
    UIManager& screens = *UIManager::Instance;
    UIHeader& header = *screens.Show<UIHeader>();
    header.SetupLayout(UIHeader::Layout::HideAll);
    header.EnableCurrencyButtons(false);
    hideBalancesAt = -1;
    if (screens.IsActiveInScene<UICurrencyFeedback>())
        hideBalancesAt = TimeManager::time() + 2;
    else
        header.SetHeaderOutOfScreen();
    screens.Hide<UIFooter>();
}

void UISeasonMenu::InvokeHideStart() {
    UIManager::Instance->Get<UIHeader>()->EnableCurrencyButtons(true);
    UIPage::InvokeHideStart();
}

void UISeasonMenu::InvokeHideEnd() {
    scroller->DeleteAll();
    for (RoutineHandle* wait : {&autoScroll, &becomingPremium, &skippingRank}) wait->Stop();
    UIManager::Instance->Get<UIHeader>()->ResetHeaderOutOfScreen();
    UIPage::InvokeHideEnd();
}

void UISeasonMenu::Signal_OnBackRelease() {
    if (AreInputsEnabled()) UIManager::Instance->Show("UIMain");
}

// The track

void UISeasonMenu::BuildScroller() {
    const float saved = std::exchange(savedOffset, -1);
    scroller->Configure({{passArea, passSection, {}}, {prizesArea, prizeSection, Ref<UISeasonItemPool>(seasonItemPool)}}, {},
                        saved >= 0 ? saved : GetScrollerOffsetBasedOnRank(RankToShow()));
}

/// Where the last look ended if there is a new rank to show; else where a prize waits; else where the player is.
int UISeasonMenu::RankToShow() const {
    const SeasonManager& season = Season();
    if (season.RankUp) return season.Rank() - 2;
    for (int rank = 0; rank < season.RankCount(); rank++)
        if (season.HowManyClaimablesPrizesInSpecificRankRow(rank) > 0) return rank;
    return season.Rank() - 1;
}

/// The rank stands in the upper part of the window.
float UISeasonMenu::GetScrollerOffsetBasedOnRank(int rankToShow) const {
    const float window = RectPlace::Of(scroller->Object()).Height();
    const float above = rankToShow < 2 ? 0 : rowPassHeight;
    const float end = rowPassHeight + rowHeight * static_cast<float>(Season().RankCount()) - window;
    return std::clamp(static_cast<float>(rankToShow) * rowHeight + above - 0.25f * window, 0.0f, std::max(end, 0.0f));
}

void UISeasonMenu::SaveScrollPosition() {
    const UISeasonMenu* menu = UIManager::Instance->Get<UISeasonMenu>();
    if (menu->IsShown()) savedOffset = menu->scroller->ScrollPosition();
}

UISeasonScrollerPrizeSection* UISeasonMenu::Prizes() const {
    return dynamic_cast<UISeasonScrollerPrizeSection*>(scroller->GetArea(prizesArea));
}

// Looks

void UISeasonMenu::Paint() {
    const SeasonBundleData* look = Season().GetBundleData();
    if (!look) return;
    headerImage->SetSprite(look->MenuImg.Get());
    btnHeaderWelcome->SetAnchoredPosition(look->menuHeaderWelcomeBtnPos);
    btnHeaderWelcome->SetSize(look->menuHeaderWelcomeBtnSize);
    rowMainColor->SetColors(look->RowStartSeparatorColor, look->RowEndSeparatorColor);
    rowShadow->SetColor(look->RowShadow);
    barSection->SetColor(look->MenuBarSectionBgColor);
    background->SetColor(look->bgSeasonColor);
    footerBackground->SetColor(look->FooterBgColor);
    for (const Ref<Text>& text : {tfBarDescription, tfExtended}) {
        if (auto* shadow = text->Get<Shadow>()) shadow->SetColor(look->MenuBarDescriptionTextShadowColor);
        if (auto* outline = text->Get<Outline>()) outline->SetColor(look->MenuBarDescriptionTextOutlineColor);
    }
    if (auto* outline = countDownShower->Get<Outline>()) outline->SetColor(look->MenuTimerTextShadowColor);
}

void UISeasonMenu::SetHeader() {
    const SeasonManager& season = Season();
    const bool isOver = !season.IsActive() || season.SeasonCompleted();
    if (const SeasonConfigData* config = season.Config()) tfTitle->SetKey(config->TitleTag);
    extendedGroup->SetActive(isOver);
    activeGroup->SetActive(!isOver);
    if (season.IsActive() && season.Config())
        tfExtended->SetKey(season.Config()->CompletedTag);
    else
        tfExtended->SetKey(season.AllPrizesClaimed() ? "battle_pass_season_ends_without_claim" : "battle_pass_season_ends_claim");
    if (!isOver) bar->Init(season.GetBundleData());
    countDownShower->SetRemainigTime(season.GetElapsedTimer());
}

void UISeasonMenu::SetFooter() {
    btPass->SetActive(!Season().IsPremiumUser());
    btClaimAll->SetActive(Season().HowManyClaimablesPrizes() > 1);
}

void UISeasonMenu::ShowBalances(float seconds) {
    UIManager::Instance->Get<UIHeader>()->StartShowingHeader();
    hideBalancesAt = TimeManager::time() + seconds;
}

void UISeasonMenu::OnClaimPrizeStartCollect(const UIObject& popup) {
    UIManager& screens = *UIManager::Instance;
    UIHeader& header = *screens.Get<UIHeader>();
    if (header.Offset < popup.Offset) {
        header.Offset = popup.Offset + 1;
        screens.ForceSortActiveObjects();
    }
    if (IsShown()) ShowBalances(2.5f);
}

// Buttons

void UISeasonMenu::Signal_OnPassRelease() {
    if (AreInputsEnabled()) UISeasonPassPopup::Offer();
}
void UISeasonMenu::Signal_OnClaimAllRelease() {
    if (AreInputsEnabled()) Season().ClaimAllPrizes();
}
void UISeasonMenu::Signal_OnWelcomeRelease() {
    if (AreInputsEnabled()) UIManager::Instance->Show<UISeasonWelcomePopup>();
}

// What happens to the season meanwhile

void UISeasonMenu::OnSeasonStatusChanged() {
    if (IsOver()) return;  // OnFrame leads home as soon as nothing is going on here
    SetHeader();
    SetFooter();
    if (!Season().IsActive()) timerBadge->SetActive(false);
}

void UISeasonMenu::OnSeasonPrizeClaimed(const SeasonManager::ClaimedPrize& prize) {
    Start(ShowClaim(prize));
}

Routine UISeasonMenu::ShowClaim(SeasonManager::ClaimedPrize prize) {
    const auto isShowingPrize = [] {
        const UIManager& screens = *UIManager::Instance;
        return screens.IsActiveInScene<UIGenericPrizePopup>() || screens.IsActiveInScene<UIMultiplePrizePopup>() ||
               screens.IsActiveInScene<UISeasonCongratulationsPopup>();
    };
    co_await Seconds(0.5f);
    while (isShowingPrize()) co_await NextFrame();
    SetHeader();
    SetFooter();
    if (UISeasonScrollerPrizeSection* prizes = Prizes()) prizes->OnSeasonPrizeClaimed(prize);
}

void UISeasonMenu::OnPlayerBecomePremium() {
    SetFooter();
    becomingPremium = Start(ShowPass());
}

Routine UISeasonMenu::ShowPass() {
    UIManager::Instance->Show<UISeasonUnlockPopup>()->Setup(true);
    co_await Seconds(0.1f);
    while (UIManager::Instance->IsActiveInScene<UISeasonUnlockPopup>()) co_await NextFrame();
    if (UISeasonScrollerPrizeSection* prizes = Prizes()) prizes->OnPlayerBecomePremium();
    co_await Seconds(2);
}

void UISeasonMenu::OnRankSkipped() {
    skippingRank = Start(ShowSkippedRank());
}

Routine UISeasonMenu::ShowSkippedRank() {
    scroller->SetCanScroll(false);
    ShowBalances(2.5f);
    co_await Seconds(0.6f);
    autoScroll = Start(ScrollByItself());
    co_await autoScroll;
    SetHeader();
    SetFooter();
}

// What the page shows by itself

Routine UISeasonMenu::ScrollByItself() {
    scroller->SetCanScroll(false);
    while (!Prizes()) co_await NextFrame();
    co_await EndOfFrame();
    if (Season().State != SeasonState::INACTIVE && Season().HaveToShowWelcomePopup) {
        UIManager::Instance->Show<UISeasonWelcomePopup>();
        Season().OnWelcomePopupShown();
        co_await EndOfFrame();
    }
    if (Season().RankUp) co_await ShowRankUp();
    Season().OnSeasonStatusSeen();
    scroller->SetCanScroll(true);
}

Routine UISeasonMenu::ShowRankUp() {
    while (UIManager::Instance->IsActiveInScene<UISeasonWelcomePopup>()) co_await NextFrame();
    // The row of a rank stands one further in the list.
    const int rank = Season().Rank(), before = rank - 1, next = rank + 1;
    const auto at = [this](int index, void (UISeasonScrollerPrizeRow::*step)()) {
        UISeasonScrollerPrizeRow* row = Prizes() ? Prizes()->GetItemByIndex(index) : nullptr;
        if (row) (row->*step)();
    };
    const double patience = TimeManager::time() + 5;
    while (Prizes() && !Prizes()->GetItemByIndex(rank) && TimeManager::time() < patience) co_await NextFrame();
    at(rank, &UISeasonScrollerPrizeRow::Lock);
    co_await Seconds(0.25f);
    at(rank, &UISeasonScrollerPrizeRow::StartHideSkipRank);
    co_await Seconds(0.25f);

    at(before, &UISeasonScrollerPrizeRow::StartHidingCurrentRank);
    GameSounds::Play("season_bar_disappears");
    GameSounds::Play("lucky_circle_vanishes");
    co_await Seconds(1);

    UIManager::Instance->Show<UISeasonUnlockPopup>()->Setup(false);
    co_await Seconds(1.5f);

    constexpr float glide = 0.75f;
    scroller->AnimateTo(prizesArea, glide, GetScrollerOffsetBasedOnRank(rank - 1));
    co_await Seconds(glide);

    at(rank, &UISeasonScrollerPrizeRow::StartShowingCurrentRank);
    GameSounds::Play("season_bar_appears");
    GameSounds::Play("sent_gift");
    co_await Seconds(1);

    GameSounds::Play("menu_stats_upgrade_ready");
    at(rank, &UISeasonScrollerPrizeRow::StartRankGlowAnim);
    at(rank, &UISeasonScrollerPrizeRow::ShowCurrentRankFx);
    at(rank, &UISeasonScrollerPrizeRow::Unlock);
    if (rank < Season().RankCount()) at(next, &UISeasonScrollerPrizeRow::ShowSkipRank);
    Season().RankUp = false;
    if (UISeasonScrollerPrizeSection* prizes = Prizes()) {
        prizes->RefreshRows(Season().LastSeenProgressionData.rank, rank);
        prizes->SetupSiblingIndexes();
    }
    Season().UpdateRowsItemDataStateOnRankUp(rank);
}

void UISeasonMenu::OnFrame() {
    if (hideBalancesAt > 0 && TimeManager::time() > hideBalancesAt) {
        hideBalancesAt = -1;
        UIManager::Instance->Get<UIHeader>()->StartHidingHeader();
    }
    PointToNextPrize();
    if (IsOver() && IsShown() && AreInputsEnabled() && !Season().IsClaimingPrize()) UIManager::Instance->Show("UIMain");
}

void UISeasonMenu::PointToNextPrize() {
    const UISeasonScrollerPrizeSection* prizes = Prizes();
    const SeasonConfigData* season = Season().Config();
    if (!prizes || !season || !AreInputsEnabled()) return nextInterestingPrize->Hide();
    const int below = std::max(prizes->GetLowestItem() + 1, Season().Rank());
    const auto isInteresting = [&](const SeasonProgressionConfigData* row) {
        return row->rank >= below && (row->freePrizeInteresting || row->premiumPrizeInteresting);
    };
    const auto next = std::ranges::find_if(season->progression, isInteresting);
    if (next == season->progression.end()) return nextInterestingPrize->Hide();
    nextInterestingPrize->Setup((*next)->rank);
}

/// The season that this page was opened for.
bool UISeasonMenu::IsOver() const {
    const SeasonState state = Season().State;
    return state == SeasonState::INACTIVE || state == SeasonState::COMINGSOON || Season().seasonId != shownSeason;
}

// Gems for a rank

void UISeasonMenu::OnCannotAffordSkipRank() {
    GameSounds::Play("popup_in");
    UIManager::Instance->Get<UIHeader>()->GoToShopSection("HardCurrency");
    gemsErrand = {.isOn = true, .gemsBefore = PlayerData::Instance()->CurrenciesData->HardCurrency};
}

void UISeasonMenu::OnLateFrame() {
    if (!gemsErrand.isOn) return;
    UIManager& screens = *UIManager::Instance;
    if (!gemsErrand.hasSeenShop) {
        gemsErrand.hasSeenShop = screens.FindShown("UIShopPopup") != nullptr;
        return;
    }
    if (screens.Popups().ActivePopupsCount() > 0) return;
    const bool hasMore = PlayerData::Instance()->CurrenciesData->HardCurrency > gemsErrand.gemsBefore;
    gemsErrand = {};
    UIHeader& header = *screens.Get<UIHeader>();
    header.SetupLayout(UIHeader::Layout::HideAll);
    header.SetHeaderOutOfScreen();
    if (hasMore) screens.Show<UISeasonSkipRankPopup>();
}
