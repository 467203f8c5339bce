#include "content/downloads/PackRecords.h"

#include "engine/objects/TypeInfo.h"

REGISTER(BadgeData) {
    FIELDS(Id, sprite, scrollerScaleCoeff);
}
REGISTER(BadgeBundleData) {
    FIELDS(bagdes);
}
REGISTER(FrameBundleData) {
    FIELDS(Id, sprite);
}
REGISTER(FramesBundle) {
    FIELDS(frames);
}
REGISTER(MissionBundleData) {
    FIELDS(Id, sprite);
}
REGISTER(MissionsBundle) {
    FIELDS(missions);
}
REGISTER(FreeTicketData) {
    FIELDS(freeTicketId, sprite);
}
REGISTER(TierFreeTicketBundleData) {
    FIELDS(freeTickets);
}
REGISTER(TierImagesBundleData) {
    FIELDS(Logo, Snap);
}
REGISTER(TierStarterKitBundleData) {
    FIELDS(PopupImg, ButtonImgBg, txName, txPopupTitle, txPopupDescr, shwColor);
}
REGISTER(SeasonBundleData) {
    FIELDS(PassPopupImg, MenuImg, MainBtnBgImage, menuHeaderWelcomeBtnPos, menuHeaderWelcomeBtnSize, menuComingSoonShadowColor,
           ComingSoonTextColor, EndedTextColor, ProgressBarBgColor, ProgressBarValueTextColor, ProgressBarValueTextOutlineColor,
           ProgressBarRankTextColor, ProgressBarProgressionSprite, ProgressBarCompletedSprite, RankIconMaterial, bgSeasonColor,
           FooterBgColor, MenuTimerTextShadowColor, MenuBarDescriptionTextShadowColor, MenuBarDescriptionTextOutlineColor,
           MenuBarSectionBgColor, RowStartSeparatorColor, RowEndSeparatorColor, RowShadow, freeBgColor, freeLabelColor,
           freeLabelShadowColor, RowBgColor, RowBgGradientColor, RowBgTopAndRightColor, PrizeRowRankGlowColor, PrizeRowRankFxGlowColor,
           PrizeRowRankFlagColor, PrizeRowVerticalBarExternalColor, PrizeRowVerticalBarInternalColor, VerticalLinePassRowSprite,
           VerticalLinePrizeRowSprite, SkipRankBgSprite, SkipRankFxMaskSprite, SkipRankFxMaskPos, SkipRankFxMaskSize, SeasonItemBGColor,
           SeasonItemGlowColor, SeasonItemBallRaysColor, SeasonItemBallGlowColor, SeasonItemLowerFrameColor, nextRewardBackground,
           nextRewardBallIcon, nextRewardTrailIcon, nextRewardHoleEffectIcon);
}
