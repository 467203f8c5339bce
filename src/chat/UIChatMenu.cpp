#include "chat/UIChatMenu.h"

#include "chat/ChatManager.h"
#include "config/texts/LocalizationManager.h"
#include "ui/GameSounds.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIChatPanel) {
    Field("chatScrollerContentTransform", &UIChatPanel::chatScrollerContentTransform);
    Method("Hide", &UIChatPanel::Hide);
}
REGISTER(UIChatMenu) {
    Field("ChatMenuGo", &UIChatMenu::ChatMenuGo);
    Field("btShowChat", &UIChatMenu::btShowChat);
    Method("OnChatShowClick", &UIChatMenu::OnChatShowClick);
}
REGISTER(UIChatBaloon) {
    Field("ChatCategory", &UIChatBaloon::ChatCategory);
    Field("ChatID", &UIChatBaloon::ChatID);
    Field("BalloonText", &UIChatBaloon::BalloonText);
    Method("OnBalloonClick", &UIChatBaloon::OnBalloonClick);
}

// The panel

void UIChatPanel::Init(IChatPage& chatPage) {
    page = &chatPage;
    Object().SetActive(false);
}

void UIChatPanel::Show() {
    const ChatCategories category = page->GetDefaultChatCategory();
    const std::vector<ChatIDs> phrases = ChatManager::GetPhrasesList(category);
    const auto balloons = chatScrollerContentTransform->GetAllInChildren<UIChatBaloon>(true);
    for (size_t i = 0; i < balloons.size(); i++) {
        balloons[i]->Object().SetActive(i < phrases.size());
        if (i < phrases.size()) balloons[i]->Setup(phrases[i], category);
    }
    Object().SetActive(false);  // it comes in anew
    Object().SetActive(true);
    StateManager::AppStateManager::ChangeMinor("ChatPanel");
}

void UIChatPanel::Hide() {
    if (!Object().IsActive()) return;
    Object().SetActive(false);
    page->OnChatPanelClosed();
    if (StateManager::AppStateManager::HasBeenInitalized()) StateManager::AppStateManager::Instance()->Back();
}

void UIChatPanel::SendChat(ChatIDs id, ChatCategories category) {
    page->SendChat(id, category);
    Hide();
}

// Its button

void UIChatMenu::OnChatShowClick() {
    GameSounds::Play("click");
    ChatMenuGo->Show();
    btShowChat->SetActive(false);
}

// What can be said

void UIChatBaloon::Setup(ChatIDs id, ChatCategories category) {
    ChatID = id;
    ChatCategory = category;
    BalloonText->SetText(LocalizationManager::GetLocaleString(Name(id)));
}

void UIChatBaloon::OnBalloonClick() {
    GameSounds::Play("click");
    Object().GetInParents<UIChatPanel>()->SendChat(ChatID, ChatCategory);
}
