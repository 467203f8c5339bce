#include "ui/widgets/UIDropDown.h"

#include "engine/canvas/RectPlace.h"
#include "engine/data/Text.h"

REGISTER(UIDropDownItem) {
    FIELDS(tfLabel, checkGo);
    METHODS(Signal_OnItemClick);
}
REGISTER(UIDropDown) {
    FIELDS(content, bg, tfLabel, itemTemplate, autoFitContentSize, onActualItemIdxChanged, onDropDownOpened);
    METHODS(Signal_OnDropDownClick);
}

namespace {
constexpr std::string_view itemName = "dropDownItem";
}

// The items

void UIDropDownItem::Setup(const std::string& text, const std::string& newValue) {
    if (tfLabel) tfLabel->SetText(text);
    valueStr = newValue;
}
void UIDropDownItem::SetSelected(bool selected) {
    if (checkGo) checkGo->SetActive(selected);
}
void UIDropDownItem::Signal_OnItemClick() {
    if (dropdown) dropdown->Signal_OnItemClick(idx);
}

void UIDropDown::CollectItems() {
    if (std::exchange(initialized, true) || !content) return;
    for (SceneObject* child : content->Children()) {
        if (child->name != Format("{}{}", itemName, dropItemList.size())) continue;
        UIDropDownItem* item = child->Get<UIDropDownItem>();
        if (!item) continue;
        item->dropdown = this;
        item->idx = static_cast<int>(dropItemList.size());
        dropItemList.push_back(item);
    }
}

void UIDropDown::AddItem(const std::string& text, const std::string& valueStr) {
    CollectItems();
    int index = static_cast<int>(dropItemList.size());
    UIDropDownItem& item = SceneObject::Clone(*itemTemplate, content.Get());
    item.Object().name = Format("{}{}", itemName, index);
    item.Object().SetActive(true);
    RectPlace& place = RectPlace::Of(item.Object());
    if (itemHeight < 0) itemHeight = place.Height();
    place.SetAnchoredPosition({0, -static_cast<float>(index + 1) * itemHeight});
    if (bg) bg->SetHeight(static_cast<float>(index + 1) * itemHeight);
    item.dropdown = this;
    item.idx = index;
    item.Setup(text, valueStr);
    item.SetSelected(false);
    dropItemList.push_back(&item);
}

void UIDropDown::ClearItems() {
    CollectItems();
    while (!dropItemList.empty()) {
        Ref<UIDropDownItem> last = dropItemList.back();
        dropItemList.pop_back();
        if (last) last->Object().DestroyNow();
    }
}

UIDropDownItem* UIDropDown::GetItem(int idx) {
    CollectItems();
    return idx >= 0 && idx < static_cast<int>(dropItemList.size()) ? dropItemList[idx].Get() : nullptr;
}

int UIDropDown::GetItemIdxByText(const std::string& text) {
    CollectItems();
    for (size_t i = 0; i < dropItemList.size(); i++)
        if (dropItemList[i] && dropItemList[i]->GetText() == text) return static_cast<int>(i);
    return -1;
}

// The choice

void UIDropDown::SetValue(int idx) {
    value = idx;
    const UIDropDownItem* item = GetItem(idx);
    if (tfLabel) tfLabel->SetText(item ? item->GetText() : "");
}

void UIDropDown::Signal_OnItemClick(int idx) {
    if (!isOpen) return;
    SetValue(idx);
    onActualItemIdxChanged.Invoke(static_cast<double>(value));
    Chosen.Raise(value);
}

void UIDropDown::OnEnable() {
    isOpen = false;
    if (content) content->SetActive(false);
}
void UIDropDown::Close() {
    if (isOpen) Signal_OnDropDownClick();
}

void UIDropDown::Signal_OnDropDownClick() {
    CollectItems();
    isOpen = !isOpen;
    if (content) content->SetActive(isOpen);
    if (isOpen && autoFitContentSize) FitWidths();
    for (int i = 0; isOpen && i < static_cast<int>(dropItemList.size()); i++)
        if (dropItemList[i]) dropItemList[i]->SetSelected(i == value);
    onDropDownOpened.Invoke(isOpen);
    Opened.Raise(isOpen);
}

void UIDropDown::FitWidths() {
    float width = RectPlace::Of(Object()).Width();
    if (bg) bg->SetWidth(width);
    for (const Ref<UIDropDownItem>& item : dropItemList)
        if (item) RectPlace::Of(item->Object()).SetWidth(width);
}
