#include "menu/UIFooterButton.h"

#include "core/text/Translation.h"
#include "menu/Menu.h"

REGISTER(UIFooterButton) {
    Field("key", &UIFooterButton::LocalizationTextCode);
    FIELDS(page, opensLater, bt, Anim);
    Field("Text", &UIFooterButton::TfButtonText);
    Field("Bg", &UIFooterButton::GoBg);
    FIELDS(textStartScale, textEndScale);
    Field("textUnselectedColor", &UIFooterButton::TextUnselectedColor);
    Field("textSelectedColor", &UIFooterButton::TextSelectedColor);
}

void UIFooterButton::OnWake() {
    opensLater->SetActive(!Menu::Has(page));
    NormalState();
}

void UIFooterButton::SetupText() {
    TfButtonText->SetText(Translation::Text(LocalizationTextCode));
}

void UIFooterButton::Select() {
    if (currentState != States::Selected) SelectedState();
    selected = true;
    bt->SetInteractable(false);
    TfButtonText->SetColor(TextSelectedColor);
}

void UIFooterButton::DeSelect() {
    selected = false;
    NormalState();
    bt->SetInteractable(true);
    TfButtonText->SetColor(TextUnselectedColor);
}

void UIFooterButton::NormalState() {
    ShowState(States::Normal);
    Anim->Play("UIFooter@ButtonDeSelect");
}

void UIFooterButton::SelectedState() {
    ShowState(States::Selected);
    Anim->Play("UIFooter@ButtonSelect");
}

void UIFooterButton::ShowState(States state) {
    currentState = state;
    bool isSelected = state == States::Selected;
    TfButtonText->Object().SetLocalScale(Vector3::one * (isSelected ? textEndScale : textStartScale));
    GoBg->SetActive(isSelected);
}

void UIFooterButton::Wobble() {
    constexpr int clipsWithBounce = 3;
    if (!selected && Anim->ClipCount() == clipsWithBounce) Anim->Play("UIFooter@ButtonBounce");
}
