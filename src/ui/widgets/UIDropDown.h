#pragma once

#include <string>
#include <vector>

#include "core/events/Signal.h"
#include "engine/canvas/Text.h"

class UIDropDown;

/// One choice of a drop-down. Its button calls Signal_OnItemClick.
class UIDropDownItem final : public Component {
public:
    Ref<UIDropDown> dropdown;
    int idx = 0;
    Ref<Text> tfLabel;
    Ref<SceneObject> checkGo;  // marks the one that is chosen
    std::string valueStr;

    void Setup(const std::string& text, const std::string& value);
    void SetSelected(bool selected);
    std::string GetText() const { return tfLabel ? tfLabel->GetText() : ""; }
    const std::string& GetValueStr() const { return valueStr; }
    void Signal_OnItemClick();
};

/// A choice among texts in a list that opens below it. Its button calls Signal_OnDropDownClick.
/// The list stays open after a choice: whoever hears of it closes it.
class UIDropDown final : public Component {
public:
    Ref<SceneObject> content;  // holds the items
    Ref<RectPlace> bg;         // behind them
    Ref<Text> tfLabel;         // shows the choice
    Ref<UIDropDownItem> itemTemplate;
    bool autoFitContentSize = true;            // the list becomes as wide as this
    KDT::Core::Signal onActualItemIdxChanged;  // with the index that the player chose
    KDT::Core::Signal onDropDownOpened;        // with whether it is open
    Event<int> Chosen;                         // the same for code, after them
    Event<bool> Opened;

    void AddItem(const std::string& text, const std::string& valueStr);
    void ClearItems();
    /// Null outside the list.
    UIDropDownItem* GetItem(int idx);
    /// -1 when there is none.
    int GetItemIdxByText(const std::string& text);

    void SetValue(int idx);
    int GetValue() const { return value; }
    bool IsOpen() const { return isOpen; }
    void Close();

    void Signal_OnDropDownClick();
    void Signal_OnItemClick(int idx);

    void OnWake() override { CollectItems(); }
    void OnEnable() override;

private:
    void CollectItems();
    void FitWidths();

    bool initialized = false, isOpen = false;
    int value = 0;
    float itemHeight = -1;
    std::vector<Ref<UIDropDownItem>> dropItemList;
};
