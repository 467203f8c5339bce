#pragma once

#include <string>
#include <vector>

#include "engine/canvas/ImageView.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

class UILanguagePanel;

/// A language in the list; "system" follows the device.
class UILanguageItem final : public Component {
public:
    Ref<ImageView> flag;
    Ref<Text> tfLabel;
    Ref<SceneObject> selectedGo;

    std::string langId;

    void Setup(const std::string& id, UILanguagePanel& owner);
    void SetSelected(bool on) { selectedGo->SetActive(on); }
    void Signal_OnClick();

private:
    Ref<UILanguagePanel> languagePanel;
};

/// Where the player chooses the language of the game. It changes when that is confirmed.
class UILanguagePanel final : public UIPopup {
public:
    Ref<ScrollView> languages;
    Ref<Text> TfCurrentLanguage;  // the one that the game speaks now

    void OnLanguageClick(const UILanguageItem& item);
    void Signal_OnConfirmRelease();

    void InvokeShowStart() override;

private:
    void ListLanguages();
    void UpdateLanguageItems();
    void BringChosenIntoSight();

    std::vector<Ref<UILanguageItem>> LanguageItems;
    std::string selectedLangId;
};
