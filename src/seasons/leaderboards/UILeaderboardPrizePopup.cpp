#include "seasons/leaderboards/UILeaderboardPrizePopup.h"

#include "config/player/PlayerData.h"
#include "engine/data/Numbers.h"
#include "engine/objects/Layout.h"
#include "menu/CollectCurrency.h"
#include "menu/Medal.h"
#include "menu/UIHeader.h"
#include "menu/UserPicture.h"
#include "menu/doors/CollectionFrame.h"
#include "rewards/SecondsOrTap.h"
#include "rewards/boxes/BoxesManager.h"
#include "seasons/leaderboards/UILeaderboardLastWeekResultsPopup.h"
#include "ui/GameSounds.h"
#include "ui/popups/ShopParticles.h"
#include "ui/screens/UIManager.h"

REGISTER(UILeaderboardPrizeItem) {
    FIELDS(emblem, positionImage, prizeImage, tfPositionRank, tfLeaderboardType, tfPrize);
    METHODS(Signal_LastWeekResultsRelease);
}
REGISTER(UILeaderboardPrizePopup, UIPopup) {
    FIELDS(prizesContainer, collectBtn, collectFxPlaceholder, item);
    METHODS(Signal_OnContinueRelease);
}

using golf::leaderboard_award;

// A place

void UILeaderboardPrizeItem::Setup(const LeaderboardsManager::Award& award) {
    const auto& [result, prize] = award;
    const Board& board = Board::Of(result.type);
    category = board.category;
    emblem->Show(category, static_cast<int>(result.league), result.country);
    tfLeaderboardType->SetKey(board.tab);
    const char* medal = MedalOf(static_cast<int>(result.rank));
    positionImage->SetSpriteNamed(medal ? medal : "sp_RewardRank");
    tfPositionRank->SetText(medal ? "" : std::to_string(result.rank));
    tfPrize->SetText(Numbers::Grouped(static_cast<int>(prize.amount)));
    prizeImage->SetSprite(prize.type == leaderboard_award::coins  ? Sprite::Find("sp_SoftCurrency_1")
                          : prize.type == leaderboard_award::cash ? Sprite::Find("sp_HardCurrency_1")
                                                                  : BoxesManager::GetBoxSpriteFromInt(prize.product_id, false));
}

void UILeaderboardPrizeItem::Signal_LastWeekResultsRelease() {
    UILeaderboardLastWeekResultsPopup::Open(category);
}

// The popup

void UILeaderboardPrizePopup::PlayShowSound() {
    GameSounds::Play("menu_congratulation_panel");
}

void UILeaderboardPrizePopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    ShopParticles::Stop();
    collected = false;
    collectBtn->SetActive(true);
    ShowFace(Object(), *PlayerData::Instance()->CoreDetails);
    if (auto* frame = Object().GetInChildren<ICollectionFrame>(true)) frame->SetupForPlayer();
    for (const LeaderboardsManager::Award& award : LeaderboardsManager::Instance()->CompetitionAwardResultList) {
        SceneObject& next = *Layout::Create(item, prizesContainer.Get());
        next.Get<UILeaderboardPrizeItem>()->Setup(award);
        items.emplace_back(&next);
    }
}

void UILeaderboardPrizePopup::Signal_OnContinueRelease() {
    if (IsHiding() || std::exchange(collected, true)) return;
    collectBtn->SetActive(false);
    Start(Collect());
}

Routine UILeaderboardPrizePopup::Collect() {
    LeaderboardsManager& boards = *LeaderboardsManager::Instance();
    const bool hasMoney = boards.awardedCoins->IsOpen() || boards.awardedGems->IsOpen();
    const Vector3 from = collectFxPlaceholder->Position();
    CollectCurrency(*boards.awardedGems, from);
    CollectCurrency(*boards.awardedCoins, from);
    co_await SecondsOrTap(hasMoney ? 2 : 0.5f);
    std::vector<BoxCategory> boxes;
    for (const auto& [result, prize] : LeaderboardsManager::Instance()->CompetitionAwardResultList)
        if (prize.type == leaderboard_award::product && BoxesManager::IsBox(prize.product_id))
            boxes.insert(boxes.end(), prize.amount, BoxesManager::GetCategoryFromInt(prize.product_id));
    UIManager::Instance->Hide(*this);
    if (boxes.empty()) co_return;
    BoxesManager::Instance()->AddBoxBought(std::move(boxes));
    BoxesManager::Instance()->OpenMultipleBox(false);
}

void UILeaderboardPrizePopup::InvokeHideEnd() {
    UIPopup::InvokeHideEnd();
    ShopParticles::Play();
    LeaderboardsManager& boards = *LeaderboardsManager::Instance();
    boards.awardedCoins->Credit();  // closed by something else
    boards.awardedGems->Credit();
    UIManager::Instance->Get<UIHeader>()->UpdateCurrency();
    for (const Ref<SceneObject>& old : std::exchange(items, {}))
        if (old) old->Destroy();
}
