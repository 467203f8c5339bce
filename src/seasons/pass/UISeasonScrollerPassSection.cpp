#include "seasons/pass/UISeasonScrollerPassSection.h"

#include "content/downloads/PackRecords.h"
#include "seasons/pass/SeasonManager.h"

REGISTER(UISeasonScrollerPassSection, UIScrollableArea) {
    Field("bg", &UISeasonScrollerPassSection::bg);
    Field("bgGradient", &UISeasonScrollerPassSection::bgGradient);
    Field("bgTop", &UISeasonScrollerPassSection::bgTop);
    Field("bgRight", &UISeasonScrollerPassSection::bgRight);
    Field("freeBg", &UISeasonScrollerPassSection::freeBg);
    Field("freeBg2", &UISeasonScrollerPassSection::freeBg2);
    Field("verticalBarExternal", &UISeasonScrollerPassSection::verticalBarExternal);
    Field("verticalBarInternal", &UISeasonScrollerPassSection::verticalBarInternal);
    Field("verticalBarAdditiveCustomSprite", &UISeasonScrollerPassSection::verticalBarAdditiveCustomSprite);
    Field("tfFree", &UISeasonScrollerPassSection::tfFree);
    Field("freeLabelShadow", &UISeasonScrollerPassSection::freeLabelShadow);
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
