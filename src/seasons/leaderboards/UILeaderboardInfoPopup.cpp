#include "seasons/leaderboards/UILeaderboardInfoPopup.h"

#include "config/ConfigurationHandlers.h"
#include "core/text/Translation.h"
#include "engine/data/Numbers.h"
#include "seasons/leaderboards/UILeaderboardPage.h"
#include "ui/GameSounds.h"
#include "ui/states/AppStateManager.h"

REGISTER(UILeaderboardInfoPopup, UIPopup) {
    FIELDS(TfTitle, TfDescr);
}
REGISTER(UILeaderboardInfoLeagueBox) {
    FIELDS(index, emblem, currencyIcon, tfLeagueName, tfPrizeAmount, tfLevel, border, anim);
}
REGISTER(UILeaderboardInfoLeaguePopup, UIPopup) {
    FIELDS(InfoContentGo, RulesContentGo, infoOn, rulesOn, tfPromotion);
    METHODS(Signal_OnInfoTabRelease, Signal_OnRulesTabRelease);
}

static std::string NameOfLeague(int league) {
    const std::string number = std::to_string(league);
    return "ranking_league_cat_" + (number.size() < 2 ? "0" + number : number);
}

// One board

void UILeaderboardInfoPopup::Setup(LeaderboardCategories category) {
    TfTitle->SetKey(Board::Of(category).infoTitle);
    const bool areTrophies =
        LeaderboardsManager::Instance()->GetScoreTypeByLeaderboardCategory(category) == golf::leaderboard_score_configuration::trophies;
    TfDescr->SetKey(std::string(Board::Of(category).infoText) + (areTrophies ? "_trophies" : ""));
}

void UILeaderboardInfoPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    AppStateManager::ChangeMinor("LeaderboardInfoPopup");
}

void UILeaderboardInfoPopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    AppStateManager::StepBack();
}

// The leagues

void UILeaderboardInfoLeagueBox::OnEnable() {
    const LeaderboardsConfigurationHandler& configs = *ConfigurationHandlers::Current().LeaderboardsConfigs;
    tfLeagueName->SetKey(NameOfLeague(index));
    tfLevel->SetText(Translation::Text("ranking_level_min_max", {{"$1", std::to_string(configs.GetLeagueLevelRangeMin(index))},
                                                                 {"$2", std::to_string(configs.GetLeagueLevelRangeMax(index))}}));
    emblem->Show(LeaderboardCategories::League, index, {});
    if (const LeaderboardPrize* first = configs.GetLeaderboardLeaguePrize(index, 1)) {
        tfPrizeAmount->SetText(Numbers::Grouped(first->prizeValue));
        currencyIcon->SetSprite(UILeaderboardInfoPrize::PictureOf(*first));
    }
    const bool isPlayers = index == UILeaderboardPage::UserLeagueIdx;
    border->SetActive(isPlayers);
    if (isPlayers) anim->Restart();
}

void UILeaderboardInfoLeaguePopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShowTab(true);
    tfPromotion->Object().SetActive(false);
    AppStateManager::ChangeMinor("InfoLeaguePopup");
}

void UILeaderboardInfoLeaguePopup::ShowPromotion(int league) {
    tfPromotion->Object().SetActive(true);
    tfPromotion->SetText(Translation::Text("ranking_league_promotion", {{"$", Translation::Text(NameOfLeague(league))}}));
    GameSounds::Play("level_up");
}

void UILeaderboardInfoLeaguePopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    AppStateManager::StepBack();
}

void UILeaderboardInfoLeaguePopup::ShowTab(bool isInfo) {
    InfoContentGo->SetActive(isInfo);
    infoOn->SetActive(isInfo);
    RulesContentGo->SetActive(!isInfo);
    rulesOn->SetActive(!isInfo);
}
