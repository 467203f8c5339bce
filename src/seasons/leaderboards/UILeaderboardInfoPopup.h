#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Text.h"
#include "seasons/leaderboards/UIBoardEmblem.h"
#include "ui/screens/UIObject.h"

/// How a board works.
class UILeaderboardInfoPopup final : public UIPopup {
public:
    Ref<Text> TfTitle, TfDescr;

    /// After it was shown.
    void Setup(LeaderboardCategories category);

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
};

/// A league: who plays in it, and what its first place wins.
class UILeaderboardInfoLeagueBox final : public Component {
public:
    int index = 0;  // the league
    Ref<UIBoardEmblem> emblem;
    Ref<ImageView> currencyIcon;
    Ref<Text> tfLeagueName, tfPrizeAmount, tfLevel;
    Ref<SceneObject> border;  // of the player's league
    Ref<ClipPlayer> anim;

    void OnEnable() override;
};

/// All leagues, and the rules.
class UILeaderboardInfoLeaguePopup final : public UIPopup {
public:
    Ref<SceneObject> InfoContentGo, RulesContentGo, infoOn, rulesOn;
    Ref<Text> tfPromotion;

    /// After it was shown: the player has risen into this league.
    void ShowPromotion(int league);
    void Signal_OnInfoTabRelease() { ShowTab(true); }
    void Signal_OnRulesTabRelease() { ShowTab(false); }

    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    void ShowTab(bool isInfo);
};
