#include "seasons/pass/UISeasonWelcomePopup.h"

#include "config/handlers/SeasonConfigurationHandler.h"
#include "content/downloads/PackRecords.h"
#include "core/text/Translation.h"
#include "seasons/pass/SeasonManager.h"
#include "ui/screens/UIManager.h"

REGISTER(UISeasonWelcomePopup, UIPopup) {
    FIELDS(tfTitle, lines, prizesIcon, speedUp);
}

void UISeasonWelcomePopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    SeasonManager& season = *SeasonManager::Instance();
    season.OnSeasonStatusChanged.WhileActive(this, &UISeasonWelcomePopup::OnSeasonStatusChanged);
    if (const SeasonConfigData* config = season.Config()) tfTitle->SetKey(config->TitleTag);
    for (size_t i = 0; i < lines.size(); i++) {
        const std::string text = Translation::Text("battle_pass_welcome_popup_" + std::to_string(i + 1));
        lines[i]->SetText(text);
        lines[i]->Object().SetActive(!text.empty());
    }
    if (const SeasonBundleData* look = season.GetBundleData()) prizesIcon->SetSprite(look->PassPopupImg.Get());
    speedUp->Show();
}

void UISeasonWelcomePopup::OnSeasonStatusChanged() {
    if (SeasonManager::Instance()->State == SeasonState::INACTIVE) UIManager::Instance->Hide(*this);
}
