#include "seasons/pass/UISeasonScrollerNextInterestingPrize.h"

#include <algorithm>

#include "config/handlers/SeasonConfigurationHandler.h"
#include "engine/time/Clocks.h"
#include "seasons/pass/SeasonItemData.h"

REGISTER(UISeasonScrollerNextInterestingPrize) {
    FIELDS(root, anim, tfRank, picture);
}

void UISeasonScrollerNextInterestingPrize::Init() {
    isVisible = false;
    root->SetActive(false);
    currentPrizeRank = nextPrizeRankToShow = -1;
}

void UISeasonScrollerNextInterestingPrize::Setup(int prizeRank) {
    if (prizeRank == currentPrizeRank) {
        isVisible = true;
        return;
    }
    if (root->IsActiveSelf()) {
        isVisible = false;
        nextPrizeRankToShow = prizeRank;
        return;
    }
    currentPrizeRank = prizeRank;
    nextPrizeRankToShow = -1;
    isVisible = true;
    root->SetActive(true);
    SetupGfx(prizeRank);
    anim->Restart();
    anim->State()->speed = 0;  // OnFrame moves it, in both directions
}

void UISeasonScrollerNextInterestingPrize::SetupGfx(int prizeRank) {
    const SeasonProgressionConfigData& rank = *SeasonManager::Instance()->RankRow(prizeRank);
    tfRank->SetText(std::to_string(prizeRank));
    Sprite* prize = SeasonItemDataFactory::PictureOf(rank.premiumPrizeInteresting ? rank.premiumPrizeId : rank.freePrizeId);
    picture->SetSprite(prize ? prize : Sprite::Find("icon_gift"));  // it may still be on its way
}

void UISeasonScrollerNextInterestingPrize::OnFrame() {
    if (!root->IsActiveSelf()) return;
    constexpr float comes = 1, goes = -1.75f;  // seconds of the clip in a second
    ClipState& clip = *anim->State();
    const float part = std::clamp(clip.NormalizedTime() + (isVisible ? comes : goes) * FrameTime::Delta() / clip.Length(), 0.0f, 1.0f);
    clip.SetNormalizedTime(part);
    if (part > 0 || isVisible) return;
    root->SetActive(false);
    currentPrizeRank = -1;
    if (nextPrizeRankToShow >= 0) Setup(nextPrizeRankToShow);
}
