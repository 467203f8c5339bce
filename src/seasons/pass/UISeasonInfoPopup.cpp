#include "seasons/pass/UISeasonInfoPopup.h"

#include "seasons/pass/SeasonManager.h"
#include "ui/screens/UIManager.h"

REGISTER(UISeasonInfoPopup, UIPopup) {}

void UISeasonInfoPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    SeasonManager::Instance()->OnSeasonStatusChanged.WhileActive(this, &UISeasonInfoPopup::OnSeasonStatusChanged);
}

void UISeasonInfoPopup::OnSeasonStatusChanged() {
    if (SeasonManager::Instance()->State == SeasonState::INACTIVE) UIManager::Instance->Hide(*this);
}
