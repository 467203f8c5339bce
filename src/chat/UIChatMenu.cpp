#include "chat/UIChatMenu.h"

#include "chat/ChatManager.h"
#include "core/text/Translation.h"
#include "ui/GameSounds.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIChatPanel) {
    FIELDS(chatScrollerContentTransform);
    METHODS(Hide);
}
REGISTER(UIChatMenu) {
    FIELDS(ChatMenuGo, btShowChat);
    METHODS(OnChatShowClick);
}
REGISTER(UIChatBaloon) {
    FIELDS(ChatCategory, ChatID, BalloonText);
    METHODS(OnBalloonClick);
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
    StateManager::AppStateManager::StepBack();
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
    BalloonText->SetText(Translation::Text(Name(id)));
}

void UIChatBaloon::OnBalloonClick() {
    GameSounds::Play("click");
    Object().GetInParents<UIChatPanel>()->SendChat(ChatID, ChatCategory);
}
