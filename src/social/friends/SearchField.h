#pragma once

#include <string>

#include "engine/canvas/Button.h"
#include "engine/canvas/TextField.h"

/// Looks for friends by name while the player types: <searchField name="search"/>. The text is always trimmed.
class SearchField final : public Component {
public:
    Ref<TextField> searchInputField;
    Ref<SceneObject> clearSearchGo, lensGO;

    /// Another text is looked for.
    Event<> Changed;

    const std::string& Wanted() const { return wanted; }
    /// Empty, and nobody is told.
    void Reset();

    void Signal_OnInputFieldChangeText();
    void Signal_OnClearInputSearch();
    void OnWake() override;

private:
    void ShowButtons();
    std::string wanted;
};
