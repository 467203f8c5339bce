#include "content/downloads/PackRecords.h"

#include "engine/objects/TypeInfo.h"

REGISTER(BadgeData) {
    Field("Id", &BadgeData::Id);
    Field("sprite", &BadgeData::sprite);
    Field("scrollerScaleCoeff", &BadgeData::scrollerScaleCoeff);
}
REGISTER(BadgeBundleData) {
    Field("bagdes", &BadgeBundleData::bagdes);
}
REGISTER(FrameBundleData) {
    Field("Id", &FrameBundleData::Id);
    Field("sprite", &FrameBundleData::sprite);
}
REGISTER(FramesBundle) {
    Field("frames", &FramesBundle::frames);
}
REGISTER(MissionBundleData) {
    Field("Id", &MissionBundleData::Id);
    Field("sprite", &MissionBundleData::sprite);
}
REGISTER(MissionsBundle) {
    Field("missions", &MissionsBundle::missions);
}
REGISTER(FreeTicketData) {
    Field("freeTicketId", &FreeTicketData::freeTicketId);
    Field("sprite", &FreeTicketData::sprite);
}
REGISTER(TierFreeTicketBundleData) {
    Field("freeTickets", &TierFreeTicketBundleData::freeTickets);
}
REGISTER(TierImagesBundleData) {
    Field("Logo", &TierImagesBundleData::Logo);
    Field("Snap", &TierImagesBundleData::Snap);
}
REGISTER(TierStarterKitBundleData) {
    Field("PopupImg", &TierStarterKitBundleData::PopupImg);
    Field("ButtonImgBg", &TierStarterKitBundleData::ButtonImgBg);
    Field("txName", &TierStarterKitBundleData::txName);
    Field("txPopupTitle", &TierStarterKitBundleData::txPopupTitle);
    Field("txPopupDescr", &TierStarterKitBundleData::txPopupDescr);
    Field("shwColor", &TierStarterKitBundleData::shwColor);
}
REGISTER(SeasonBundleData) {
    Field("PassPopupImg", &SeasonBundleData::PassPopupImg);
    Field("MenuImg", &SeasonBundleData::MenuImg);
    Field("MainBtnBgImage", &SeasonBundleData::MainBtnBgImage);
    Field("menuHeaderWelcomeBtnPos", &SeasonBundleData::menuHeaderWelcomeBtnPos);
    Field("menuHeaderWelcomeBtnSize", &SeasonBundleData::menuHeaderWelcomeBtnSize);
    Field("menuComingSoonShadowColor", &SeasonBundleData::menuComingSoonShadowColor);
    Field("ComingSoonTextColor", &SeasonBundleData::ComingSoonTextColor);
    Field("EndedTextColor", &SeasonBundleData::EndedTextColor);
    Field("ProgressBarBgColor", &SeasonBundleData::ProgressBarBgColor);
    Field("ProgressBarValueTextColor", &SeasonBundleData::ProgressBarValueTextColor);
    Field("ProgressBarValueTextOutlineColor", &SeasonBundleData::ProgressBarValueTextOutlineColor);
    Field("ProgressBarRankTextColor", &SeasonBundleData::ProgressBarRankTextColor);
    Field("ProgressBarProgressionSprite", &SeasonBundleData::ProgressBarProgressionSprite);
    Field("ProgressBarCompletedSprite", &SeasonBundleData::ProgressBarCompletedSprite);
    Field("RankIconMaterial", &SeasonBundleData::RankIconMaterial);
    Field("bgSeasonColor", &SeasonBundleData::bgSeasonColor);
    Field("FooterBgColor", &SeasonBundleData::FooterBgColor);
    Field("MenuTimerTextShadowColor", &SeasonBundleData::MenuTimerTextShadowColor);
    Field("MenuBarDescriptionTextShadowColor", &SeasonBundleData::MenuBarDescriptionTextShadowColor);
    Field("MenuBarDescriptionTextOutlineColor", &SeasonBundleData::MenuBarDescriptionTextOutlineColor);
    Field("MenuBarSectionBgColor", &SeasonBundleData::MenuBarSectionBgColor);
    Field("RowStartSeparatorColor", &SeasonBundleData::RowStartSeparatorColor);
    Field("RowEndSeparatorColor", &SeasonBundleData::RowEndSeparatorColor);
    Field("RowShadow", &SeasonBundleData::RowShadow);
    Field("freeBgColor", &SeasonBundleData::freeBgColor);
    Field("freeLabelColor", &SeasonBundleData::freeLabelColor);
    Field("freeLabelShadowColor", &SeasonBundleData::freeLabelShadowColor);
    Field("RowBgColor", &SeasonBundleData::RowBgColor);
    Field("RowBgGradientColor", &SeasonBundleData::RowBgGradientColor);
    Field("RowBgTopAndRightColor", &SeasonBundleData::RowBgTopAndRightColor);
    Field("PrizeRowRankGlowColor", &SeasonBundleData::PrizeRowRankGlowColor);
    Field("PrizeRowRankFxGlowColor", &SeasonBundleData::PrizeRowRankFxGlowColor);
    Field("PrizeRowRankFlagColor", &SeasonBundleData::PrizeRowRankFlagColor);
    Field("PrizeRowVerticalBarExternalColor", &SeasonBundleData::PrizeRowVerticalBarExternalColor);
    Field("PrizeRowVerticalBarInternalColor", &SeasonBundleData::PrizeRowVerticalBarInternalColor);
    Field("VerticalLinePassRowSprite", &SeasonBundleData::VerticalLinePassRowSprite);
    Field("VerticalLinePrizeRowSprite", &SeasonBundleData::VerticalLinePrizeRowSprite);
    Field("SkipRankBgSprite", &SeasonBundleData::SkipRankBgSprite);
    Field("SkipRankFxMaskSprite", &SeasonBundleData::SkipRankFxMaskSprite);
    Field("SkipRankFxMaskPos", &SeasonBundleData::SkipRankFxMaskPos);
    Field("SkipRankFxMaskSize", &SeasonBundleData::SkipRankFxMaskSize);
    Field("SeasonItemBGColor", &SeasonBundleData::SeasonItemBGColor);
    Field("SeasonItemGlowColor", &SeasonBundleData::SeasonItemGlowColor);
    Field("SeasonItemBallRaysColor", &SeasonBundleData::SeasonItemBallRaysColor);
    Field("SeasonItemBallGlowColor", &SeasonBundleData::SeasonItemBallGlowColor);
    Field("SeasonItemLowerFrameColor", &SeasonBundleData::SeasonItemLowerFrameColor);
    Field("nextRewardBackground", &SeasonBundleData::nextRewardBackground);
    Field("nextRewardBallIcon", &SeasonBundleData::nextRewardBallIcon);
    Field("nextRewardTrailIcon", &SeasonBundleData::nextRewardTrailIcon);
    Field("nextRewardHoleEffectIcon", &SeasonBundleData::nextRewardHoleEffectIcon);
}
