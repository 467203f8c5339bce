#include "seasons/leaderboards/UILeaderboardItem.h"

#include "config/player/PlayerData.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Numbers.h"
#include "menu/doors/CollectionFrame.h"

REGISTER(UILeaderboardItem) {
    Field("medal", &UILeaderboardItem::medal);
    Field("flagImage", &UILeaderboardItem::flagImage);
    Field("tfRank", &UILeaderboardItem::tfRank);
    Field("tfName", &UILeaderboardItem::tfName);
    Field("tfTitle", &UILeaderboardItem::tfTitle);
    Field("tfLevel", &UILeaderboardItem::tfLevel);
    Field("tfWinnings", &UILeaderboardItem::tfWinnings);
    Field("content", &UILeaderboardItem::content);
    Field("own", &UILeaderboardItem::own);
    Field("winnings", &UILeaderboardItem::winnings);
    Field("userImage", &UILeaderboardItem::userImage);
    Method("Signal_OnButtonClick", &UILeaderboardItem::Signal_OnButtonClick);
}

void UILeaderboardItem::SetData(const golf::leaderboard_entry& entry, LeaderboardCategories, bool) {
    leaderboardEntry = entry;
    content->SetActive(!entry.user_id.empty());
    if (entry.user_id.empty()) return;
    const PlayerData& player = *PlayerData::Instance();
    isPlayer = entry.user_id == player.Id();
    own->SetActive(isPlayer);
    const int level = isPlayer ? player.ActivityDetails->Level() : entry.level;
    tfName->SetText(isPlayer ? player.CoreDetails->DisplayName : CoreUserDetails::BuildDisplayName(entry.display_name));
    tfTitle->SetText(PlayerData::BuildUserRank(level));
    tfLevel->SetText(std::to_string(level));
    tfWinnings->SetText(Numbers::Grouped(entry.winnings));
    winnings->SetActive(entry.rank > 0);
    Sprite* flag = Sprite::Find(entry.country_code);
    flagImage->SetSprite(flag ? flag : Sprite::Find("DEFAULT"));
    userImage->Show(entry.user_id);
    if (auto* frame = Object().GetInChildren<ICollectionFrame>()) {
        if (isPlayer)
            frame->SetupForPlayer();
        else
            frame->SetupWithMultiplier(static_cast<float>(entry.collections_multiplier), entry.level);
    }
    SetupRank();
}

void UILeaderboardItem::SetupRank() {
    constexpr const char* medals[] = {"sp_IconLeadGold", "sp_IconLeadSilver", "sp_IconLeadBronze"};
    const auto rank = leaderboardEntry.rank;
    const bool hasMedal = rank >= 1 && rank <= 3;
    medal->Object().SetActive(hasMedal);
    if (hasMedal) medal->SetSpriteNamed(medals[rank - 1]);
    tfRank->SetText(hasMedal || rank == 0 ? "" : std::to_string(rank));
}

void UILeaderboardItem::Signal_OnButtonClick() {}
