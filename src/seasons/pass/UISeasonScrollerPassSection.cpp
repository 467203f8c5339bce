#include "seasons/pass/UISeasonScrollerPassSection.h"

#include "content/downloads/PackRecords.h"
#include "seasons/pass/SeasonManager.h"

REGISTER(UISeasonScrollerPassSection, UIScrollableArea) {
    FIELDS(bg, bgGradient, bgTop, bgRight, freeBg, freeBg2, verticalBarExternal, verticalBarInternal, verticalBarAdditiveCustomSprite,
           tfFree, freeLabelShadow);
}

void UISeasonScrollerPassSection::OnCreate(const std::any&, UISectionScroller&) {
    scrollAnchor = 1;
    const SeasonBundleData* look = SeasonManager::Instance()->GetBundleData();
    if (!look) return;
    freeBg->SetColor(look->freeBgColor);
    freeBg2->SetColor(look->freeBgColor);
    tfFree->SetColor(look->freeLabelColor);
    freeLabelShadow->SetColor(look->freeLabelShadowColor);
    verticalBarExternal->SetColor(look->PrizeRowVerticalBarExternalColor);
    verticalBarInternal->SetColor(look->PrizeRowVerticalBarInternalColor);
    verticalBarAdditiveCustomSprite->SetSprite(look->VerticalLinePassRowSprite.Get());
    bg->SetColor(look->RowBgColor);
    bgGradient->SetColor(look->RowBgGradientColor);
    bgTop->SetColor(look->RowBgTopAndRightColor);
    bgRight->SetColor(look->RowBgTopAndRightColor);
}
