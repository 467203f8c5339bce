#include "rewards/match/RewardPrizes.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/BoxesConfigurationHandler.h"
#include "core/gameevents/GolfGameEvents.h"
#include "core/text/Translation.h"
#include "engine/data/Numbers.h"
#include "engine/device/Screen.h"
#include "gameplay/match/Match.h"
#include "menu/CollectCurrency.h"
#include "menu/doors/Notices.h"
#include "menu/doors/Season.h"
#include "rewards/RoomsAbove.h"
#include "rewards/SecondsOrTap.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/match/UILevelUpPopup.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIFader.h"
#include "ui/screens/UIManager.h"

REGISTER(RewardPrizes) {
    FIELDS(YouWin, Paper, seasonPointsFeedbackPosition, WinText, XpText, GoldText, BoxText, Cup, Ribbon, BoxIcon, BoxTagIcon, GoldReward,
           XpReward, BoxReward, BoxFull, BoxAnim, GoldTag, SeasonTag, XpTag, BoxTag);
}

namespace {

const MatchResultsData& Results() {
    return *Match::Instance()->LastMatchResults;
}

void Write(const Ref<SceneObject>& tag, const std::string& what) {
    tag->GetInChildren<Text>(true)->SetText(what);
}

}  // namespace

void RewardPrizes::Begin() {
    constexpr float firstBeat = 1.5f;
    beat = firstBeat;
    Land();
    for (const Ref<SceneObject>& later : {YouWin, Paper, GoldReward, XpReward, BoxReward, BoxFull, GoldTag, SeasonTag, XpTag, BoxTag})
        later->SetActive(false);
    const MatchResultsData& results = Results();
    XpText->SetText("+" + std::to_string(results.XpEarned) + "xp");
    GoldText->SetText("+" + Numbers::Grouped(results.Winnings));
    Write(XpTag, XpText->GetText());
    Write(GoldTag, GoldText->GetText());
    Write(SeasonTag, "+" + std::to_string(results.SeasonPoint));
    SetupBox();
}

void RewardPrizes::SetupBox() {
    const int boxId = Results().BoxEarned;
    const TimedBoxConfig* box = ConfigurationHandlers::Current().BoxesConfigs->GetTimedBoxConfig(boxId);
    if (!box) return;
    const bool isTutorial = box->Category == BoxCategory::tutorial;
    Sprite* picture = isTutorial ? Sprite::Find("sp_BoxTimedCommon") : BoxesManager::GetBoxSpriteFromInt(boxId, false);
    BoxIcon->SetSprite(picture);
    BoxTagIcon->SetSprite(picture);
    BoxText->SetText(isTutorial ? Translation::Text("timed_bag_tutorial") : BoxesManager::GetChestStringNameFromInt(boxId));
}

float RewardPrizes::NextBeat() {
    constexpr float quicker = 0.75f;
    return std::exchange(beat, beat * quicker);
}

// The cup

Routine RewardPrizes::Congratulate() {
    struct Place {
        const char *greeting, *cup, *ribbon;
    };
    constexpr Place places[] = {{"ingame_you_win", "icon_trophy", "ribbon_yellow"},
                                {"ingame_you_win_2", "icon_trophy_silver", "ribbon_blue"},
                                {"ingame_you_win_3", "icon_trophy_bronze", "ribbon_red"}};
    constexpr float dim = 0.3f;
    while (UIManager::Instance->Fader && UIManager::Instance->Fader->Alpha() > dim) co_await NextFrame();  // nobody would see it
    const int rank = Results().PlayerRank;
    if (rank >= 1 && rank <= 3) {
        const Place& place = places[rank - 1];
        WinText->SetKey(place.greeting);
        Cup->SetSpriteNamed(place.cup);
        Ribbon->SetSpriteNamed(place.ribbon);
    }
    YouWin->SetActive(true);
    Paper->SetActive(true);
    GameSounds::Play("reward_you_win_in");
    co_await SecondsOrTap(1.5f, 0.5f);
}

// One prize after another

Routine RewardPrizes::Show() {
    co_await ShowCoins();
    INotices::Pause(INotices::Kind::MissionProgress, false);
    co_await ShowSeasonPoints();
    co_await ShowXp();
    co_await ShowLevels();
    co_await ShowBox();
}

Routine RewardPrizes::TurnInto(Ref<SceneObject> prize, Ref<SceneObject> tag) {
    constexpr float seconds = 0.18f, smallest = 0.25f;  // the tag's clip waits as long
    tag->SetActive(true);
    co_await NextFrame();  // now it has its place
    flying = prize;
    flyingFrom = prize->LocalPosition();
    for (SceneObject* part : prize->Children()) part->SetActive(part->name == "content");  // its light and shade stay behind
    const Vector3 from = prize->Position(), to = tag->Position();
    for (float passed = 0; passed < seconds; passed += FrameTime::Delta()) {
        const float part = passed / seconds;
        prize->SetPosition(Vector3::Lerp(from, to, part * part));
        prize->SetLocalScale(Vector3::one * Scalar::Lerp(1, smallest, part));
        co_await NextFrame();
    }
    Land();
}

/// Also when the page was left on its way.
void RewardPrizes::Land() {
    if (!flying) return;
    flying->SetActive(false);
    for (SceneObject* part : flying->Children()) part->SetActive(true);
    flying->SetLocalPosition(flyingFrom);
    flying->SetLocalScale(Vector3::one);
    flying = nullptr;
}

Routine RewardPrizes::ShowCoins() {
    Earning& prize = *Results().Prize;
    if (!prize.IsOpen()) co_return;
    GoldReward->SetActive(true);
    co_await Seconds(0.35f);
    CollectCurrency(prize, GoldReward->Position());
    co_await SecondsOrTap(NextBeat());
    co_await TurnInto(GoldReward, GoldTag);
}

Routine RewardPrizes::ShowSeasonPoints() {
    const int points = Results().SeasonPoint;
    ISeason* season = RoomAbove<ISeason>();
    if (!season || points <= 0) co_return;
    co_await SecondsOrTap(season->ShowPoints(seasonPointsFeedbackPosition->Position(), points));
    SeasonTag->SetActive(true);
}

Routine RewardPrizes::ShowXp() {
    if (Results().XpEarned < 1) co_return;
    GameSounds::Play("menu_rew_xp");
    XpReward->SetActive(true);
    co_await SecondsOrTap(NextBeat());
    co_await TurnInto(XpReward, XpTag);
}

Routine RewardPrizes::ShowLevels() {
    const MatchResultsData results = Results();
    if (results.LevelAwards.empty()) co_return;
    RewardMoments::LevelUpStarted.Raise();
    const Ref<UILevelUpPopup> popup = UIManager::Instance->Get<UILevelUpPopup>();
    for (size_t i = 0; i < results.LevelAwards.size(); i++) {
        UIManager::Instance->Show(*popup);
        popup->SetupReward(results.PrevLevel + 1 + static_cast<int>(i), results.LevelAwards[i]);
        GameSounds::Play("level_up");
        while (popup && popup->Object().IsActive()) co_await NextFrame();
    }
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<level_up_evt>(
        {{"step", results.NewLevel - results.PrevLevel}, {"level", results.NewLevel}});
}

Routine RewardPrizes::ShowBox() {
    const int box = Results().BoxEarned;
    if (box >= 1) {
        // 4:3 screens have their slots elsewhere.
        const float ratio = static_cast<float>(Screen::Height()) / static_cast<float>(Screen::Width());
        const bool isWide = std::abs(ratio - 4 / 3.0f) <= 0.05f;
        constexpr float falling = 0.5f;
        BoxReward->SetActive(true);
        BoxAnim->Restart("UIReward@BoxReward");
        GameSounds::Play("menu_rew_chest_arr");
        co_await SecondsOrTap(falling + NextBeat(), falling);
        BoxAnim->Restart(isWide ? "UIReward@BoxRewardGoAway43" : "UIReward@BoxRewardGoAway");
        BoxTag->SetActive(true);
        co_await Seconds(0.5f);
        BoxReward->SetActive(false);
    } else if (box <= -2) {
        BoxFull->SetActive(true);
        co_await SecondsOrTap(1.5f);
        BoxFull->SetActive(false);
    }
}
