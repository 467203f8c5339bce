#include "matchview/page/Flyers.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "core/text/Translation.h"
#include "gameplay/match/Match.h"
#include "net/GameStatus.h"
#include "ui/screens/UIManager.h"

REGISTER(UIFlyerScoreClassic, UIFlyer) {
    FIELDS(pointsText, holeInCountText);
}
REGISTER(UIFlyerScoreRush, UIFlyer) {}
REGISTER(UIFlyerHoleInOne, UIFlyer) {
    FIELDS(showInClassic, showInRush);
}
REGISTER(UIFlyerShootoutMiss, UIFlyer) {}
REGISTER(UIFlyerLostBall, UIFlyer) {}
REGISTER(UIFlyerSuddenDeath, UIFlyer) {}
REGISTER(UIFlyerHoleCompleted, UIFlyer) {
    FIELDS(text, baseColor, playerNameColor, holeNameColor);
}
REGISTER(UIFlyerPowerActivated, UIFlyer) {
    FIELDS(text, powerNameColor);
}

void MatchFlyer::InvokeShowEnd() {
    UIFlyer::InvokeShowEnd();
    UIManager::Instance->Hide(*this);
}

void MatchFlyer::OnBackButton() {
    if (UIObject* page = UIManager::Instance->FindShown("UIIngame")) page->OnBackButton();
}

void UIFlyerHoleInOne::SetMessage() {
    const GameStatus* game = GameStatus::Instance();
    ShowAnimationClip = game && game->SelectedGameplayType == GameplayTypes::rush ? showInRush : showInClassic;
}

/// One stroke has a flyer of its own.
void UIFlyerScoreClassic::SetMessage() {
    const int shots = Match::Instance()->ThePlayer->ShotsCount();
    const int points = ConfigurationHandlers::Current().GeneralConfigs->GetPointsByShotsCount(shots);
    holeInCountText->SetText(shots > 1 ? Translation::Text("hole_in_count", {{"$", std::to_string(shots)}}) : "");
    pointsText->SetText(points >= 1 ? "+" + std::to_string(points) + "!" : "");
}

static std::string Coloured(const Color& color, const std::string& text) {
    return "<color=#" + color.ToHexWithAlpha() + ">" + text + "</color>";
}

void UIFlyerHoleCompleted::SetMessage(const std::string& playerName, const std::string& holeName) {
    text->SetRichText(Coloured(playerNameColor, Text::Literal(playerName)) +
                      Coloured(baseColor, " " + Translation::Text("ui_flyer_hole_completed")) +
                      Coloured(holeNameColor, " " + Text::Literal(holeName)));
}

void UIFlyerPowerActivated::SetMessage(const std::string& powerName) {
    const std::string activated = Translation::IsReady() ? Translation::Text("ui_flyer_power_activated") : "activated";
    text->SetRichText(Coloured(powerNameColor, Text::Literal(powerName)) + " " + activated);
}
