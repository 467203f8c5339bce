#include "services/options/UILanguagePanel.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/LanguagesConfigurationHandler.h"
#include "config/texts/LocalizationManager.h"
#include "core/text/Translation.h"
#include "engine/objects/Layout.h"
#include "ui/screens/UIManager.h"

REGISTER(UILanguageItem) {
    FIELDS(flag, tfLabel, selectedGo);
    METHODS(Signal_OnClick);
}

REGISTER(UILanguagePanel, UIPopup) {
    FIELDS(languages, TfCurrentLanguage);
    METHODS(Signal_OnConfirmRelease);
}

namespace {

constexpr const char* followsDevice = "system";

const LanguagesConfigurationHandler& Offered() {
    return *ConfigurationHandlers::Current().LanguagesConfigs;
}

std::string NameOf(const std::string& id) {
    return id == followsDevice ? Translation::Text("language_system_language") : Offered().GetLanguageData(id, "languageName");
}

}  // namespace

void UILanguageItem::Setup(const std::string& id, UILanguagePanel& owner) {
    langId = id;
    languagePanel = &owner;
    Object().name = "language_" + id;
    tfLabel->SetText(NameOf(id));
    flag->SetSpriteNamed(id == followsDevice ? "icon_world" : Offered().GetLanguageData(id, "countryCode"));
}

void UILanguageItem::Signal_OnClick() {
    languagePanel->OnLanguageClick(*this);
}

void UILanguagePanel::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    const LocalizationManager& texts = *LocalizationManager::Instance();
    selectedLangId = texts.SavedLangId();
    if (selectedLangId != followsDevice && !texts.LanguageIsDefined(selectedLangId, false)) selectedLangId = "en";
    ListLanguages();
    UpdateLanguageItems();
    BringChosenIntoSight();
    if (TfCurrentLanguage) TfCurrentLanguage->SetText(NameOf(selectedLangId));
}

void UILanguagePanel::ListLanguages() {
    for (const Ref<UILanguageItem>& item : std::exchange(LanguageItems, {})) item->Object().DestroyNow();
    const auto add = [&](const std::string& id) {
        UILanguageItem* item = Layout::Create("languageItem", &languages->content->Object())->Get<UILanguageItem>();
        item->Setup(id, *this);
        LanguageItems.emplace_back(item);
    };
    add(followsDevice);
    for (const LanguageConfig& language : Offered().LanguageDictionary()) add(language.id);
}

void UILanguagePanel::UpdateLanguageItems() {
    for (const Ref<UILanguageItem>& item : LanguageItems) item->SetSelected(item->langId == selectedLangId);
}

void UILanguagePanel::BringChosenIntoSight() {
    const auto chosen = std::ranges::find(LanguageItems, selectedLangId, [](const Ref<UILanguageItem>& item) { return item->langId; });
    const float above = static_cast<float>(chosen - LanguageItems.begin()), all = static_cast<float>(LanguageItems.size());
    languages->SetNormalizedPosition({0, 1 - std::min(above / std::max(all - 1, 1.0f), 1.0f)});
}

void UILanguagePanel::OnLanguageClick(const UILanguageItem& item) {
    selectedLangId = item.langId;
    UpdateLanguageItems();
}

void UILanguagePanel::Signal_OnConfirmRelease() {
    LocalizationManager& texts = *LocalizationManager::Instance();
    if (texts.SavedLangId() != selectedLangId) texts.ChangeLanguage(selectedLangId);
    UIManager::Instance->Hide(*this);
}
