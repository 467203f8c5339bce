#pragma once

#include <string>
#include <vector>

#include "engine/canvas/Sprite.h"
#include "engine/objects/Asset.h"
#include "engine/picture/Material.h"

// What designers write into the packs of pictures. Each kind is read by one of the SpriteManagers.

/// A badge of the profile.
struct BadgeData {
    int Id = 0;
    Ref<Sprite> sprite;
    float scrollerScaleCoeff = 1;  // of the picture in the strip of badges
};
class BadgeBundleData final : public Asset {
public:
    std::vector<BadgeData> bagdes;
};

/// The frame around a player's picture.
struct FrameBundleData {
    std::string Id;
    Ref<Sprite> sprite;
};
class FramesBundle final : public Asset {
public:
    std::vector<FrameBundleData> frames;
};

/// What a mission asks for.
struct MissionBundleData {
    std::string Id;
    Ref<Sprite> sprite;
};
class MissionsBundle final : public Asset {
public:
    std::vector<MissionBundleData> missions;
};

struct FreeTicketData {
    int freeTicketId = 0;  // its product
    Ref<Sprite> sprite;
};
class TierFreeTicketBundleData final : public Asset {
public:
    std::vector<FreeTicketData> freeTickets;
};

class TierImagesBundleData final : public Asset {
public:
    Ref<Sprite> Logo, Snap;
};

/// How a starter kit looks and what it is called.
class TierStarterKitBundleData final : public Asset {
public:
    Ref<Sprite> PopupImg, ButtonImgBg;
    std::string txName, txPopupTitle, txPopupDescr;  // keys
    Color shwColor;
};

/// The look of a season on all its screens.
class SeasonBundleData final : public Asset {
public:
    Ref<Sprite> PassPopupImg, MenuImg, MainBtnBgImage;
    Vector2 menuHeaderWelcomeBtnPos, menuHeaderWelcomeBtnSize;
    // The home button and its bar
    Color menuComingSoonShadowColor, ComingSoonTextColor, EndedTextColor;
    Color ProgressBarBgColor, ProgressBarValueTextColor, ProgressBarValueTextOutlineColor, ProgressBarRankTextColor;
    Ref<Sprite> ProgressBarProgressionSprite, ProgressBarCompletedSprite;
    std::shared_ptr<Material> RankIconMaterial;
    // The menu
    Color bgSeasonColor, FooterBgColor, MenuTimerTextShadowColor;
    Color MenuBarDescriptionTextShadowColor, MenuBarDescriptionTextOutlineColor, MenuBarSectionBgColor;
    Color RowStartSeparatorColor, RowEndSeparatorColor, RowShadow;
    // Its rows of prizes
    Color freeBgColor, freeLabelColor, freeLabelShadowColor;
    Color RowBgColor, RowBgGradientColor, RowBgTopAndRightColor;
    Color PrizeRowRankGlowColor, PrizeRowRankFxGlowColor, PrizeRowRankFlagColor;
    Color PrizeRowVerticalBarExternalColor, PrizeRowVerticalBarInternalColor;
    Ref<Sprite> VerticalLinePassRowSprite, VerticalLinePrizeRowSprite, SkipRankBgSprite, SkipRankFxMaskSprite;
    Vector2 SkipRankFxMaskPos, SkipRankFxMaskSize;
    // Prizes
    Color SeasonItemBGColor, SeasonItemGlowColor, SeasonItemBallRaysColor, SeasonItemBallGlowColor, SeasonItemLowerFrameColor;
    Ref<Sprite> nextRewardBackground, nextRewardBallIcon, nextRewardTrailIcon, nextRewardHoleEffectIcon;
};
