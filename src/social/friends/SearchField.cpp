#include "social/friends/SearchField.h"

#include "config/GeneralValues.h"
#include "engine/data/Utf8.h"
#include "ui/GameSounds.h"

REGISTER(SearchField) {
    FIELDS(searchInputField, clearSearchGo, lensGO);
    METHODS(Signal_OnInputFieldChangeText, Signal_OnClearInputSearch);
}

void SearchField::OnWake() {
    searchInputField->allowed = GeneralValues::GetRegexNameFriendSearch();
    ShowButtons();
}

void SearchField::Reset() {
    wanted.clear();
    searchInputField->SetText({});
    ShowButtons();
}

void SearchField::Signal_OnInputFieldChangeText() {
    const std::string typed(Utf8::Trimmed(searchInputField->GetText()));
    if (std::exchange(wanted, typed) == typed) return;
    ShowButtons();
    Changed.Raise();
}

void SearchField::Signal_OnClearInputSearch() {
    GameSounds::Play("click");
    Reset();
    Changed.Raise();
}

void SearchField::ShowButtons() {
    clearSearchGo->SetActive(!wanted.empty());
    lensGO->SetActive(wanted.empty());
}
