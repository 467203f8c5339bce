#include "seasons/leaderboards/UILeaderboardItem.h"

#include "config/player/PlayerData.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Numbers.h"
#include "menu/Medal.h"
#include "menu/Menu.h"
#include "menu/UserPicture.h"

REGISTER(UILeaderboardItem) {
    FIELDS(posMarker, flagImage, scoreIcon, friendScoreIcon, tfRank, nameText, RankLeagueText, levelText, winningsText, tfFriendWinnings,
           content, own, winnings, friendWinnings, onlineStatusObj, buttons);
    METHODS(Signal_OnButtonClick);
}

void UILeaderboardItem::Setup(const BoardRow& row) {
    shown = row;
    const golf::leaderboard_entry& entry = shown.entry;
    content->SetActive(!entry.user_id.empty());
    if (entry.user_id.empty()) return;
    const PlayerData& player = *PlayerData::Instance();
    const bool isPlayer = entry.user_id == player.Id();
    own->SetActive(isPlayer);
    const int level = isPlayer ? player.ActivityDetails->Level() : entry.level;
    const CoreUserDetails who = isPlayer
                                    ? *player.CoreDetails
                                    : CoreUserDetails(entry.user_id, entry.display_name, static_cast<float>(entry.collections_multiplier));
    nameText->SetText(who.DisplayName);
    RankLeagueText->SetText(PlayerData::BuildUserRank(level));
    levelText->SetText(std::to_string(level));
    for (const Ref<Text>& sum : {winningsText, tfFriendWinnings}) sum->SetText(Numbers::Grouped(entry.winnings));
    const bool areTrophies = shown.score == BoardRow::ScoreType::trophies;
    for (const Ref<ImageView>& icon : {scoreIcon, friendScoreIcon}) icon->SetSpriteNamed(areTrophies ? "icon_trophy" : "icon_coin");
    Sprite* flag = Sprite::Find(entry.country_code);
    flagImage->SetSprite(flag ? flag : Sprite::Find("DEFAULT"));
    ShowFace(Object(), who);
    SetupRank();
    ShowFriend();
}

void UILeaderboardItem::SetupRank() {
    const auto rank = shown.entry.rank;
    const char* medal = MedalOf(static_cast<int>(rank));
    posMarker->Object().SetActive(medal != nullptr);
    if (medal) posMarker->SetSpriteNamed(medal);
    tfRank->SetText(medal || rank == 0 ? "" : std::to_string(rank));
}

/// What a friend has won makes room for what can be done with him.
void UILeaderboardItem::ShowFriend() {
    const bool isFriend = shown.someone != nullptr;
    winnings->SetActive(!isFriend && shown.entry.rank > 0);
    friendWinnings->SetActive(isFriend && shown.entry.rank > 0);
    RankLeagueText->Object().SetActive(!friendWinnings->IsActiveSelf());
    buttons->Object().SetActive(isFriend);
    onlineStatusObj->SetActive(isFriend && shown.someone->StatusDetails.IsOnline);
    if (!isFriend) return;
    buttons->Setup(shown.someone);
    if (const std::string& name = shown.someone->CoreDetails.DisplayFirstName; !name.empty()) nameText->SetText(name);
}

void UILeaderboardItem::Signal_OnButtonClick() {
    Menu::OpenProfile(shown.entry.user_id);
}
